#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/Hud/BoardRewards.h"
#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

namespace Clips = DataBinding::AnimationExtension;

const Register<TopPanelUIView, MinePanelAnimationReceiver> classes;
const Services<TopPanelUIPresenter> services;

}  // namespace

void MinePanelAnimationReceiver::DeclareMethods(Engine::Methods<MinePanelAnimationReceiver> methods) {
  methods("TriggerOnChangeMineAmount", &MinePanelAnimationReceiver::TriggerOnChangeMineAmount);
  methods("TriggerOnMineAnimationComplete", &MinePanelAnimationReceiver::TriggerOnMineAnimationComplete);
}

void TopPanelUIView::DeclareFields(Framework::Fields<TopPanelUIView> fields) {
  using Self = TopPanelUIView;
  UIView::DeclareFields(fields);
  Members<&Self::TopWidgetAnimation, &Self::SupplyAnimation, &Self::MineAnimation, &Self::TrophyRoadAnimation,
          &Self::ShowAnimationName, &Self::HideAnimationName, &Self::MineAddAnimationName, &Self::MineMaxAnimationName,
          &Self::TrophyRoadSinglePointAnimation, &Self::TrophyRoadMultiplePointAnimation,
          &Self::TrophyRoadCounterOnlyAnimation, &Self::TrophyRoadTweenAnimation, &Self::TrophyRoadVibrationFeedback,
          &Self::Supply, &Self::Mine, &Self::MineMax, &Self::TrophyRoad, &Self::MinePanelAnimationReceiver,
          &Self::ResourcesClickableGraphic, &Self::TrophyRoadClickableGraphic>()(fields);
}

void TopPanelUIView::DeclareMethods(Engine::Methods<TopPanelUIView> methods) {
  methods("TriggerOnSupplyIncrease", &TopPanelUIView::TriggerOnSupplyIncrease);
  methods("TriggerOnBuilderTrophyRoadIncrease", &TopPanelUIView::TriggerOnBuilderTrophyRoadIncrease);
}

TopPanelUIPresenter::TopPanelUIPresenter(Shared::IUser& user, AudioManager& audioManager, IHudBoard& board,
                                         CountersFeedbackContext& counters, GameStateMachineModel& states,
                                         UIManager& uiManager, ButtonsInteractableController& buttons)
    : _user(user),
      _audioManager(audioManager),
      _board(board),
      _counters(counters),
      _states(states),
      _buttons(buttons),
      _trophyRoadStat(user.GetStat("power")) {
  uiManager.Add(Views::TopPanel, *this);
}

TopPanelUIPresenter::~TopPanelUIPresenter() = default;

void TopPanelUIPresenter::OnSetView() {
  TopPanelUIView& view = *View();
  _viewEvents.ClearBindings();
  _viewEvents.Listen(view.OnSupplyIncrease, [this] { EndSupplyAnimation(); });
  _viewEvents.Listen(view.OnBuilderTrophyRoadIncrease, [this] { UpdateTrophyRoadForce(); });
  _viewEvents.Listen(view.MinePanelAnimationReceiver->OnMineChangeEvent, [this] { ShowMine(); });
  _viewEvents.Listen(view.MinePanelAnimationReceiver->OnMineAnimationCompleteEvent,
                     [this] { OnCompleteMineAnimation(); });
  _viewEvents.OnClick(view.ResourcesClickableGraphic->Button, [this] { OnResourcesClick.Raise(); });
  _viewEvents.OnClick(view.TrophyRoadClickableGraphic->Button, [this] { OnTrophyRoadClick.Raise(); });
  _buttons.Add(ButtonGroup::PathTopPanel, view.ResourcesClickableGraphic->Interactable);
  _buttons.Add(ButtonGroup::PathTopPanel, view.TrophyRoadClickableGraphic->Interactable);

  view.Supply.Get().SetValue(_counters.Supply.Value().Value());
  _lastTargetPower = _trophyRoadStat.GetAmount();
  UpdateTrophyRoadForce();
  _viewEvents.Listen(_counters.Supply.Value().Changed, [this](auto&&...) { UpdateSupply(); });
  _viewEvents.Listen(_counters.Supply.Flag.ValueChanged, [this] { UpdateSupply(); });
  _viewEvents.Follow(_counters.Mine.Value(), [this](std::int64_t mine) { UpdateMineAmount(mine); });
  _viewEvents.Follow(_counters.MineMax.Value(), [this](std::int64_t most) {
    if (View()) View()->MineMax.Get().SetValue(most);
  });
  _viewEvents.Listen(_trophyRoadStat.OnDirty, [this](Shared::StatData&) { OnChangeTrophyRoad(); });
  _rewards = std::make_unique<BoardRewards>(_board, [this](const auto& result) { OnRewardApply(result); });
  Forget(_audioManager.Preload(_audioManager.References.UniversalRewardAudioDescription.TrophyLvlUpScore));
}

// A clip that is hidden stops where it is, and raises no more events.
void TopPanelUIPresenter::Unsubscribe() {
  EndSupplyAnimation();
  if (View()->MineAnimation->IsPlaying()) ShowMine();
  for (const auto& animation : {View()->SupplyAnimation, View()->MineAnimation, View()->TrophyRoadAnimation}) {
    if (const Engine::ClipState* const clip = animation->Playing()) Clips::SetLastFrame(*animation, clip->Name);
  }
}

void TopPanelUIPresenter::OnDispose() {
  _viewEvents.ClearBindings();
  _supplyAnimation.ClearBindings();
  _supplyTarget.reset();
  _rewards.reset();
  if (View()) _audioManager.Free(_audioManager.References.UniversalRewardAudioDescription.TrophyLvlUpScore);
  SingletonUIPresenter::OnDispose();
}

Awaiter<> TopPanelUIPresenter::PlayShowAnimation() {
  if (View()) co_await Clips::PlayFromStartAsync(View()->TopWidgetAnimation, View()->ShowAnimationName);
}

Awaiter<> TopPanelUIPresenter::PlayHideAnimation() {
  if (View()) co_await Clips::PlayFromStartAsync(View()->TopWidgetAnimation, View()->HideAnimationName);
}

void TopPanelUIPresenter::OnRewardApply(const Shared::IAwardResult& result) {
  if (!View()) return;
  Shared::ForEach<Shared::ICounterAwardResult>(result, [this](const Shared::ICounterAwardResult& change) {
    const std::string_view counter = change.Counter.Id();
    if (counter == "supply") AddSupply(change.GetLongDiff(), change.GetLongValueNew());
    if (counter == "mine") UpdateMineAmount(change.GetLongValueNew());
    if (counter == "energy") _needPlayMineToEnergyAnimation = true;
    if (counter == "mine_max") View()->MineMax.Get().SetValue(change.GetLongValueNew());
  });
}

// Supply

void TopPanelUIPresenter::UpdateSupply() {
  if (View() && !_counters.Supply.Flag.Value()) ShowSupply(_counters.Supply.Value().Value());
}

void TopPanelUIPresenter::AddSupply(std::int64_t gain, std::int64_t valueNew) {
  const std::int64_t counted = _supplyTarget.value_or(View()->Supply.Get().Value());
  // Unless the counter was held, the panel has heard of this already.
  if (!_counters.Supply.Flag.Value() || counted == valueNew) return;
  ShowSupply(gain > 0 ? std::min(counted + gain, std::max(counted, valueNew))
                      : std::max<std::int64_t>(counted + gain, 0));
}

void TopPanelUIPresenter::ShowSupply(std::int64_t target) {
  if (_supplyTarget == target) return;
  EndSupplyAnimation();
  LongAmount& shown = View()->Supply.Get();
  if (target <= shown.Value() || !View()->IsActiveInScene()) return shown.SetValue(target);
  _supplyTarget = target;
  _supplyAnimation.StartTask(AnimateSupply());
}

// The clip's event ends it sooner.
Awaiter<> TopPanelUIPresenter::AnimateSupply() {
  co_await Engine::Seconds(Clips::PlayFromStart(*View()->SupplyAnimation));
  EndSupplyAnimation();
}

void TopPanelUIPresenter::EndSupplyAnimation() {
  const std::optional<std::int64_t> target = std::exchange(_supplyTarget, {});
  if (!target) return;
  _supplyAnimation.ClearBindings();
  _counters.Supply.ShowIntermediateValue.Call();
  if (View()) View()->Supply.Get().SetValue(*target);
}

// The mine

void TopPanelUIPresenter::UpdateMineAmount(std::int64_t amount) {
  if (!View()) return;
  LongAmount& shown = View()->Mine.Get();
  const bool isSeen = View()->IsActiveInScene();
  if (isSeen && (shown.Value() < amount || _needPlayMineToEnergyAnimation))
    View()->MineAnimation->Play(View()->MineAddAnimationName);
  if (!isSeen || amount < shown.Value()) shown.SetValue(amount);
}

void TopPanelUIPresenter::ShowMine() {
  View()->Mine.Get().SetValue(_user.GetCounter("mine").Amount());
}

void TopPanelUIPresenter::OnCompleteMineAnimation() {
  if (std::exchange(_needPlayMineToEnergyAnimation, false))
    Clips::PlayFromStart(*View()->MineAnimation, View()->MineMaxAnimationName);
}

// Power

void TopPanelUIPresenter::UpdateTrophyRoadForce() {
  _lastKnownPower = _trophyRoadStat.GetAmount();
  if (View()) View()->TrophyRoad.Get().SetValue(_lastKnownPower);
}

void TopPanelUIPresenter::OnChangeTrophyRoad() {
  const std::int64_t power = _trophyRoadStat.GetAmount();
  if (std::exchange(_lastTargetPower, power) == power || !View()) return;
  const std::int64_t gain = power - _lastKnownPower;
  if (_states.IsIn<BuilderState>()) {
    // The trophies that fly from the buildings count it in, but a repair sends none.
    if (_user.RaidChestsDamage().IsDamaged()) UpdateTrophyRoadForce();
  } else if (gain > 0 && _states.IsIn<InventoryState>() && InventoryResourcesEmitter) {
    _lastKnownPower = power;
    InventoryResourcesEmitter(gain, [this] { _viewEvents.StartTask(PlayCounterAnimation()); });
  } else if (gain < 1 || !View()->IsActiveInScene()) {
    UpdateTrophyRoadForce();
  } else if (_states.IsIn<EquipState>()) {
    _lastKnownPower = power;
    View()->TrophyRoadAnimation->Stop();
    _viewEvents.StartTask(PlayCounterAnimation());
  } else {
    UpdateTrophyRoadForce();
    Clips::PlayFromStart(*View()->TrophyRoadAnimation,
                         gain < 2 ? View()->TrophyRoadSinglePointAnimation : View()->TrophyRoadMultiplePointAnimation);
  }
}

Awaiter<> TopPanelUIPresenter::PlayCounterAnimation() {
  if (!View() || View()->TrophyRoadAnimation->IsPlaying()) co_return;
  const float seconds = Clips::PlayFromStart(*View()->TrophyRoadAnimation, View()->TrophyRoadCounterOnlyAnimation);
  // The second time for particles that have arrived meanwhile.
  for (int half = 0; half < 2; ++half) {
    co_await Engine::Seconds(seconds / 2);
    UpdateTrophyRoadForce();
  }
}

void TopPanelUIPresenter::TrophyRoadAnimationStarted() {
  const std::int64_t power = _trophyRoadStat.GetAmount();
  if (power > _lastKnownPower) _pendingPowerIncrements.push_back(power - std::exchange(_lastKnownPower, power));
  ++_startedAnimationsCounter;
}

void TopPanelUIPresenter::TrophyRoadAnimationEnded() {
  if (const Ref<TopPanelUIView> view = View()) {
    view->TrophyRoadTweenAnimation->Play();
    view->TrophyRoadVibrationFeedback->Execute();
    _audioManager.Play(AudioGroupType::Dialogs,
                       _audioManager.References.UniversalRewardAudioDescription.TrophyLvlUpScore);
    if (!_pendingPowerIncrements.empty()) {
      view->TrophyRoad.Get().SetValue(view->TrophyRoad.Get().Value() + _pendingPowerIncrements.front());
      _pendingPowerIncrements.pop_front();
    }
  }
  if (--_startedAnimationsCounter > 0) return;
  _startedAnimationsCounter = 0;
  _pendingPowerIncrements.clear();
  UpdateTrophyRoadForce();
}

void TopPanelUIPresenter::StateDeactivate() {
  if (View()) View()->TrophyRoadTweenAnimation->StopAndReset();
  _startedAnimationsCounter = 0;
  _pendingPowerIncrements.clear();
  UpdateTrophyRoadForce();
}

}  // namespace Zendrik::Game
