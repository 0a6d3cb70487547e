#pragma once

#include <functional>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Engine {
class Animator;
}
namespace DataBinding {
class StateGroup;
}

namespace Zendrik::Game {

class DiceRollButton;
class IDiceRollProvider;
class LongClickButton;
class PopupManager;
struct ClientData;
struct ClipEventSO;
enum class RollButtonState;

struct DiceRollUIView : UIView {
  Ref<LongClickButton> ButtonGo;
  // One state and one animator for each look of the button.
  Ref<DataBinding::StateGroup> StateGroup;
  std::vector<Ref<Engine::Animator>> Animators;
  Ref<Engine::Image> AutoRollBg;    // empties during the countdown
  Ref<Engine::Image> HoldProgress;  // fills while the button is held for auto roll
  float AutoRollTimer = 3;          // its seconds

  Engine::Signal<ClipEventSO*> OnPressedAnimationEnd;
  void PressedAnimationEnd(ClipEventSO* clipEvent) { OnPressedAnimationEnd.Raise(clipEvent); }

  static void DeclareFields(Framework::Fields<DiceRollUIView> fields);
  static void DeclareMethods(Engine::Methods<DiceRollUIView> methods);
};

// Where the player's roll enters the game: turns the states of the dice button into calls on the board's dice. Its view
// lies in the bottom panel, which hands it over.
class DiceRollUIPresenter : public SingletonUIPresenter<DiceRollUIView>, public IAvailableForPopupView {
 public:
  DiceRollUIPresenter(Shared::IUser& user, ClientData& clientData, PopupManager& popupManager);
  ~DiceRollUIPresenter() override;

  // Null without a view.
  Game::DiceRollButton* DiceRollButton() const { return _button.get(); }

  // The provider may go before the presenter does. Without one, a tap rolls nothing.
  void Initialize(IDiceRollProvider& diceRollProvider);
  // A button that is not enabled hears no finger at all.
  void SetGoButtonEnabled(bool isEnabled);
  void DisableDiceAutoRoll();
  // The held button flashes.
  void ReactToDiceRoll();
  void RestoreDiceRollButtonAnimator();

  void SetState(RollButtonState state);
  void SetStateWithNotification(RollButtonState state);
  // The button reads "Next" until it is tapped.
  Awaiter<> AwaitNext();
  // Counts down, then collects and goes on to auto roll; a tap does so at once.
  void OnAutoRoll(std::function<void()> collect);
  void OnSkipTimerAutoRollCanceled() { _autoCollectCancellation.Cancel(); }

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Subscribe() override;
  void OnDispose() override;

  // Null once it has gone with its board.
  IDiceRollProvider* Provider() const { return _rollEnded.IsSubscribed() ? _provider : nullptr; }
  void OnStateChanged(RollButtonState state);
  void EndCountdown();

  Shared::IUser& _user;
  ClientData& _clientData;
  PopupManager& _popupManager;
  std::unique_ptr<Game::DiceRollButton> _button;
  IDiceRollProvider* _provider = nullptr;
  Bindings _buttonEvents, _providerEvents;
  Subscription _rollEnded;
  RollButtonState _previousState{};
  Framework::CancellationSource _autoCollectCancellation;
  std::function<void()> _autoRollAction;
};

}  // namespace Zendrik::Game
