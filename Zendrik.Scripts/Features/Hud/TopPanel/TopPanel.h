#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Interface/Values/FormattedText.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Engine {
class Animation;
}
namespace DataBinding {
class TweenAnimation;
}
namespace Zendrik::Shared {
struct IAwardResult;
}

namespace Zendrik::Game {

class AudioManager;
class BoardRewards;
class ButtonsInteractableController;
class CountersFeedbackContext;
class FlaggedButton;
class GameStateMachineModel;
class IHudBoard;
class UIManager;
class VibrationFeedbackComponent;

// An animation can only call the object that it moves. So the animations of the player's traps (`Mine`) call this
// component, which tells the panel.
struct MinePanelAnimationReceiver : Engine::Component {
  Engine::Signal<> OnMineChangeEvent, OnMineAnimationCompleteEvent;

  void TriggerOnChangeMineAmount() { OnMineChangeEvent.Raise(); }
  void TriggerOnMineAnimationComplete() { OnMineAnimationCompleteEvent.Raise(); }
  static void DeclareMethods(Engine::Methods<MinePanelAnimationReceiver> methods);
};

// The clip of SupplyAnimation calls TriggerOnSupplyIncrease, so this animation must be on the same object as the view.
struct TopPanelUIView : UIView {
  // TopWidgetAnimation moves the whole panel.
  Ref<Engine::Animation> TopWidgetAnimation, SupplyAnimation, MineAnimation, TrophyRoadAnimation;
  std::string ShowAnimationName = "Show", HideAnimationName = "Hide";
  std::string MineAddAnimationName = "Add", MineMaxAnimationName = "Max";
  std::string TrophyRoadSinglePointAnimation = "Point", TrophyRoadMultiplePointAnimation = "Points";
  std::string TrophyRoadCounterOnlyAnimation = "Counter";
  Ref<DataBinding::TweenAnimation> TrophyRoadTweenAnimation;  // makes the icon of the power pulse
  Ref<VibrationFeedbackComponent> TrophyRoadVibrationFeedback;
  ParameterReference<LongAmount> Supply, Mine, MineMax, TrophyRoad;
  Ref<Game::MinePanelAnimationReceiver> MinePanelAnimationReceiver;
  Ref<FlaggedButton> ResourcesClickableGraphic, TrophyRoadClickableGraphic;

  // Clips can raise these at the moment when the number on the screen is to change.
  Engine::Signal<> OnSupplyIncrease, OnBuilderTrophyRoadIncrease;
  void TriggerOnSupplyIncrease() { OnSupplyIncrease.Raise(); }
  void TriggerOnBuilderTrophyRoadIncrease() { OnBuilderTrophyRoadIncrease.Raise(); }

  static void DeclareFields(Framework::Fields<TopPanelUIView> fields);
  static void DeclareMethods(Engine::Methods<TopPanelUIView> methods);
};

// The panel shows the player's supplies, the traps that protect their base from raiders (`Mine`), and the player's
// power (TrophyRoad). When an amount falls, the new number is shown at once. When it rises, a clip is played, and the
// number usually changes during this clip.
class TopPanelUIPresenter : public SingletonUIPresenter<TopPanelUIView>,
                            public IAvailableForPopupView,
                            public IStateActivatable<BuilderState> {
 public:
  TopPanelUIPresenter(Shared::IUser& user, AudioManager& audioManager, IHudBoard& board,
                      CountersFeedbackContext& counters, GameStateMachineModel& states, UIManager& uiManager,
                      ButtonsInteractableController& buttons);
  ~TopPanelUIPresenter() override;

  // The store and the power goals listen to these.
  Framework::Event<> OnResourcesClick, OnTrophyRoadClick;
  // Set by the inventory while it is open. When the player's power rises there, the panel calls this function, which
  // lets particles fly to the power. `onHit` is called as each particle arrives.
  std::function<void(std::int64_t count, std::function<void()> onHit)> InventoryResourcesEmitter;

  Awaiter<> PlayShowAnimation();
  Awaiter<> PlayHideAnimation();

  // Call these two when a trophy begins to fly from a building in the base to the panel, and when it arrives. The
  // trophies that arrive raise the power on the screen.
  void TrophyRoadAnimationStarted();
  void TrophyRoadAnimationEnded();

  Awaiter<> StateActivateAsync(CancellationToken) override { return Framework::ToAsync(); }
  void StateDeactivate() override;

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Unsubscribe() override;
  void OnDispose() override;

  void ConnectClips(TopPanelUIView& view);
  void ConnectButtons(TopPanelUIView& view);
  void FollowAmounts(TopPanelUIView& view);
  void OnRewardApply(const Shared::IAwardResult& result);
  void UpdateSupply();
  void AddSupply(std::int64_t gain, std::int64_t valueNew);
  void ShowSupply(std::int64_t target);
  Awaiter<> AnimateSupply();
  void ShowAwaitedSupply();
  void UpdateMineAmount(std::int64_t amount);
  void ShowMine();
  void OnCompleteMineAnimation();
  void OnChangeTrophyRoad();
  void UpdateTrophyRoadForce();
  void OnPowerGain(std::int64_t gain);
  Awaiter<> PlayCounterAnimation();
  void ForgetTrophies();

  Shared::IUser& _user;
  AudioManager& _audioManager;
  IHudBoard& _board;
  CountersFeedbackContext& _counters;
  GameStateMachineModel& _states;
  ButtonsInteractableController& _buttons;
  Shared::StatData& _trophyRoadStat;
  Bindings _viewEvents, _supplyAnimation;
  std::unique_ptr<BoardRewards> _rewards;
  std::optional<std::int64_t> _supplyTarget;  // the new amount, while the clip of a gain is playing
  // True if the player has got energy, and the icon of the mines (traps against raiders) has to shake. It shakes at the
  // end of the next clip about mines.
  bool _needPlayMineToEnergyAnimation = false;
  std::int64_t _lastKnownPower = 0;   // the power on the screen, or that will be there when everything has arrived
  std::int64_t _lastTargetPower = 0;  // the power at the last change, to notice the next
  std::deque<std::int64_t> _pendingPowerIncrements;  // for each trophy on its way, the power that it brings
  int _startedAnimationsCounter = 0;                 // how many trophies are on their way
};

}  // namespace Zendrik::Game
