#pragma once

#include <functional>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Engine {
class Animation;
}

// The screen of a base: its progress, a button to leave, a button for the other floors, and the cards.
namespace Zendrik::Game {

struct BuilderProgressUIComponent;
class BuilderProgressUIPresenter;
class BuildingCardUIPresenter;
class BuildingCardsUIPresenter;
struct ClientData;
class PopupManager;

struct BuilderScreenUIView : UIView {
  Ref<UIView> BuilderProgressUIView, BuilderCardsUIView;
  Ref<Engine::Button> CloseButton, ChangeBuilderElevationButton;
  Ref<BuilderProgressUIComponent> BuilderProgress;
  Ref<Engine::Animation> DamagedBuilderBackground;  // marks a damaged base; the animation fades it out
  // The portraits of raiders are copies of the template, and are added to RaidedWidgets.
  Ref<Engine::Object> RaidedWidgets, RaidedWidgetTemplate;

  static void DeclareFields(Framework::Fields<BuilderScreenUIView> fields);
};

class BuilderScreenUIPresenterBase : public SingletonUIPresenter<BuilderScreenUIView>, public IAvailableForPopupView {
 public:
  BuilderScreenUIPresenterBase(PopupManager& popups, Shared::IUser& user);

  // Raised when the player leaves the base. The screen is already being hidden by then.
  Framework::Event<> OnCloseClick;
  Framework::Event<> OnChangeElevation;       // the player wants to see another floor
  Shared::OrFlag CloseButtonLockFlag{false};  // while this is true, the close button does nothing

  // Shows the progress of this base.
  void InitBuilderViewDescription(const Shared::BuilderDescription& builder);
  void ShowView(bool useAnimation = true, Completion completion = {}) override;
  void ShowCloseButton() { SetCloseButtonActive(true); }
  void HideCloseButton() { SetCloseButtonActive(false); }
  // Locks or unlocks the buttons to leave and to change the floor. They are locked while the scene plays an animation
  // that nobody should interrupt.
  void ChangeButtonLockState(bool needWait);
  void HandleBackButton() override;

 protected:
  void OnSetView() override;
  void Subscribe() override;

 private:
  void SetCloseButtonActive(bool isActive);
  void OnClose();

  PopupManager& _popups;
  BuilderProgressUIPresenter& _progress;
};

// The screen of a finished base, which has no cards.
class CompletedBuilderScreenUIPresenter final : public BuilderScreenUIPresenterBase {
 public:
  CompletedBuilderScreenUIPresenter(PopupManager& popups, Shared::IUser& user)
      : BuilderScreenUIPresenterBase(popups, user) {}
};

enum class CardCommandPriority { Normal, High };

// The screen of the base that the player builds or repairs.
//
// Several parts of the game show and hide the cards, often in the same frame. Only the request with the highest
// priority is then carried out, or the last one of several with this priority. But the callbacks of all requests are
// called.
class BuilderScreenUIPresenter final : public BuilderScreenUIPresenterBase {
 public:
  using Priority = CardCommandPriority;

  BuilderScreenUIPresenter(PopupManager& popups, Shared::IUser& user, ClientData& clientData, Engine::Scope& scope);

  BuildingCardsUIPresenter& BuildingCards;
  // Raised by ForceShowCards and ForceHideCards, and when the screen is hidden. Whoever still waits to show or hide
  // cards must not do so any more.
  Framework::Event<> OnForceChangeCardsState;

  // ShowCards, HideCards and HideCard make a request to show or hide cards. The callback is called when this is done,
  // or if the request is dropped.
  void ShowCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  void HideCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  void HideCard(BuildingCardUIPresenter& card, bool useAnimation, Completion finishCallback = {},
                Priority priority = Priority::Normal);
  // Like ShowCards and HideCards, but everybody else who is waiting to show or hide cards has to give this up. For
  // example, a lesson needs this.
  void ForceShowCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  void ForceHideCards(bool useAnimation, Completion finishCallback = {}, Priority priority = Priority::Normal);
  // Returns true if no request is waiting, and no card is being shown or hidden.
  bool AreCardsAtRest() const;

  void SetDamagedBuilderBackgroundState(bool isShown);
  void HideView(bool useAnimation = true, Completion completion = {}) override;

 private:
  // A request to show or hide cards.
  struct CardCommand {
    CardCommandPriority Priority;
    std::function<void(Completion)> Action;
    Completion FinishCallback;
  };
  enum class Motion { None, Showing, Hiding };

  void OnSetView() override;
  void Subscribe() override;
  void Enqueue(CardCommand command);
  void DropCommands();
  static const CardCommand& MostImportant(const std::vector<CardCommand>& commands);
  Awaiter<> ResolveCommands();
  void CarryOutMostImportant();
  void ShowCardsInternal(bool useAnimation, Completion finishCallback);
  void HideCardsInternal(std::vector<BuildingCardUIPresenter*> cards, bool useAnimation, Completion finishCallback);
  void StopMotion();
  void EndMotion();
  Awaiter<> HideDamagedBackground();

  ClientData& _clientData;
  std::vector<CardCommand> _commands;
  int _framesToWait = 0;  // until the requests are carried out
  Motion _motion = Motion::None;
  Completion _afterMotion;  // called when the cards have been shown or hidden
  Framework::Tasks _backgroundHide;
};

}  // namespace Zendrik::Game
