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

// The clips of the mine call it.
struct MinePanelAnimationReceiver : Engine::Component {
  Engine::Signal<> OnMineChangeEvent, OnMineAnimationCompleteEvent;

  void TriggerOnChangeMineAmount() { OnMineChangeEvent.Raise(); }
  void TriggerOnMineAnimationComplete() { OnMineAnimationCompleteEvent.Raise(); }
  static void DeclareMethods(Engine::Methods<MinePanelAnimationReceiver> methods);
};

// The supply's clip calls this view, and so plays on its object; the other animations have objects of their own.
struct TopPanelUIView : UIView {
  Ref<Engine::Animation> TopWidgetAnimation, SupplyAnimation, MineAnimation, TrophyRoadAnimation;
  std::string ShowAnimationName = "Show", HideAnimationName = "Hide";
  std::string MineAddAnimationName = "Add", MineMaxAnimationName = "Max";
  std::string TrophyRoadSinglePointAnimation = "Point", TrophyRoadMultiplePointAnimation = "Points";
  std::string TrophyRoadCounterOnlyAnimation = "Counter";
  // The pulse of the power's icon, which is also where the trophies of the base fly to.
  Ref<DataBinding::TweenAnimation> TrophyRoadTweenAnimation;
  Ref<VibrationFeedbackComponent> TrophyRoadVibrationFeedback;
  ParameterReference<LongAmount> Supply, Mine, MineMax, TrophyRoad;
  Ref<Game::MinePanelAnimationReceiver> MinePanelAnimationReceiver;
  Ref<FlaggedButton> ResourcesClickableGraphic, TrophyRoadClickableGraphic;

  // The moments of the clips at which a number changes.
  Engine::Signal<> OnSupplyIncrease, OnBuilderTrophyRoadIncrease;
  void TriggerOnSupplyIncrease() { OnSupplyIncrease.Raise(); }
  void TriggerOnBuilderTrophyRoadIncrease() { OnBuilderTrophyRoadIncrease.Raise(); }

  static void DeclareFields(Framework::Fields<TopPanelUIView> fields);
  static void DeclareMethods(Engine::Methods<TopPanelUIView> methods);
};

// The strip at the top: supply, the mine and the player's power. A loss shows at once, a gain when its clip says so.
class TopPanelUIPresenter : public SingletonUIPresenter<TopPanelUIView>,
                            public IAvailableForPopupView,
                            public IStateActivatable<BuilderState> {
 public:
  TopPanelUIPresenter(Shared::IUser& user, AudioManager& audioManager, IHudBoard& board,
                      CountersFeedbackContext& counters, GameStateMachineModel& states, UIManager& uiManager,
                      ButtonsInteractableController& buttons);
  ~TopPanelUIPresenter() override;

  // For the store and the trophy road to open.
  Framework::Event<> OnResourcesClick, OnTrophyRoadClick;
  // The inventory's, while it is there: sends so many particles to the panel, and calls back as each one arrives.
  std::function<void(std::int64_t count, std::function<void()> onHit)> InventoryResourcesEmitter;

  Awaiter<> PlayShowAnimation();
  Awaiter<> PlayHideAnimation();

  // A trophy leaves a building of the base, and arrives.
  void TrophyRoadAnimationStarted();
  void TrophyRoadAnimationEnded();

  Awaiter<> StateActivateAsync(CancellationToken) override { return Framework::ToAsync(); }
  void StateDeactivate() override;

 private:
  bool HideOnBackButton() const override { return false; }
  void OnSetView() override;
  void Unsubscribe() override;
  void OnDispose() override;

  void OnRewardApply(const Shared::IAwardResult& result);
  void UpdateSupply();
  void AddSupply(std::int64_t gain, std::int64_t valueNew);
  void ShowSupply(std::int64_t target);
  Awaiter<> AnimateSupply();
  void EndSupplyAnimation();
  void UpdateMineAmount(std::int64_t amount);
  void ShowMine();
  void OnCompleteMineAnimation();
  void OnChangeTrophyRoad();
  void UpdateTrophyRoadForce();
  Awaiter<> PlayCounterAnimation();

  Shared::IUser& _user;
  AudioManager& _audioManager;
  IHudBoard& _board;
  CountersFeedbackContext& _counters;
  GameStateMachineModel& _states;
  ButtonsInteractableController& _buttons;
  Shared::StatData& _trophyRoadStat;
  Bindings _viewEvents, _supplyAnimation;
  std::unique_ptr<BoardRewards> _rewards;
  std::optional<std::int64_t> _supplyTarget;  // while it is on its way
  bool _needPlayMineToEnergyAnimation = false;
  std::int64_t _lastKnownPower = 0;  // shown, or in the queue
  std::int64_t _lastTargetPower = 0;
  std::deque<std::int64_t> _pendingPowerIncrements;
  int _startedAnimationsCounter = 0;
};

}  // namespace Zendrik::Game
