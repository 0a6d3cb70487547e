#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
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
  // The UIManager hides the panel when something needs the whole screen, such as a fight.
  uiManager.Add(Views::TopPanel, *this);
}

TopPanelUIPresenter::~TopPanelUIPresenter() = default;

void TopPanelUIPresenter::OnSetView() {
  TopPanelUIView& view = *View();
  _viewEvents.ClearBindings();
  ConnectClips(view);
  ConnectButtons(view);
  FollowAmounts(view);

  // TrophyRoadAnimationEnded plays this sound.
  Forget(_audioManager.Preload(_audioManager.References.UniversalRewardAudioDescription.TrophyLvlUpScore));
}

// When the player gets supplies or traps against raiders ("mines"), a clip is played. In its middle, the clip raises an
// event, and the number on the screen changes.
void TopPanelUIPresenter::ConnectClips(TopPanelUIView& view) {
  _viewEvents.Listen(view.OnSupplyIncrease, [this] { ShowAwaitedSupply(); });
  _viewEvents.Listen(view.OnBuilderTrophyRoadIncrease, [this] { UpdateTrophyRoadForce(); });  // shows the new power
  _viewEvents.Listen(view.MinePanelAnimationReceiver->OnMineChangeEvent, [this] { ShowMine(); });
  _viewEvents.Listen(view.MinePanelAnimationReceiver->OnMineAnimationCompleteEvent,
                     [this] { OnCompleteMineAnimation(); });
}

// OnResourcesClick opens the store, and OnTrophyRoadClick the power goals.
void TopPanelUIPresenter::ConnectButtons(TopPanelUIView& view) {
  _viewEvents.OnClick(view.ResourcesClickableGraphic->Button, [this] { OnResourcesClick.Raise(); });
  _viewEvents.OnClick(view.TrophyRoadClickableGraphic->Button, [this] { OnTrophyRoadClick.Raise(); });

  // A roll, for example, blocks all buttons of this group.
  _buttons.Add(ButtonGroup::PathTopPanel, view.ResourcesClickableGraphic->Interactable);
  _buttons.Add(ButtonGroup::PathTopPanel, view.TrophyRoadClickableGraphic->Interactable);
}

// Mines are traps against raiders, and "trophy road" is the player's power.
void TopPanelUIPresenter::FollowAmounts(TopPanelUIView& view) {
  view.Supply.Get().SetValue(_counters.Supply.Value().Value());
  _lastTargetPower = _trophyRoadStat.GetAmount();  // OnChangeTrophyRoad compares the new power with this
  UpdateTrophyRoadForce();                         // shows the power

  // Supply.Flag is true while a reward is being shown. UpdateSupply then keeps the old number, and OnRewardApply adds
  // the reward when it arrives.
  _viewEvents.Listen(_counters.Supply.Value().Changed, [this](auto&&...) { UpdateSupply(); });
  _viewEvents.Listen(_counters.Supply.Flag.ValueChanged, [this] { UpdateSupply(); });
  _viewEvents.Follow(_counters.Mine.Value(), [this](std::int64_t mine) { UpdateMineAmount(mine); });
  // A raid may have used up a mine while the reward that brought it was being shown.
  _viewEvents.Listen(_counters.Mine.Flag.ValueChanged, [this] {
    const bool hasFewerMines = View() && _user.GetCounter("mine").Amount() < View()->Mine.Get().Value();
    if (hasFewerMines) ShowMine();
  });
  _viewEvents.Follow(_counters.MineMax.Value(), [this](std::int64_t maximum) {
    if (View()) View()->MineMax.Get().SetValue(maximum);
  });
  _viewEvents.Listen(_trophyRoadStat.OnDirty, [this](Shared::StatData&) { OnChangeTrophyRoad(); });

  // OnRewardApply is called when a reward reaches the player's character on the board.
  _rewards = std::make_unique<BoardRewards>(_board, [this](const auto& result) { OnRewardApply(result); });
}

// Called before the panel is hidden, which would stop its clips in the middle. So this function ends them.
void TopPanelUIPresenter::Unsubscribe() {
  // The numbers of supplies and of mines (traps against raiders) only change in the middle of their clips. So show the
  // new numbers now. The player's power doesn't need this: PlayCounterAnimation changes it even on a hidden panel.
  ShowAwaitedSupply();  // does nothing if no such clip is playing
  if (View()->MineAnimation->IsPlaying()) ShowMine();

  for (const auto& animation : {View()->SupplyAnimation, View()->MineAnimation, View()->TrophyRoadAnimation}) {
    const Engine::ClipState* const clip = animation->Playing();
    if (clip) Clips::SetLastFrame(*animation, clip->Name);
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

// Called when a reward reaches the player's character on the board.
void TopPanelUIPresenter::OnRewardApply(const Shared::IAwardResult& result) {
  if (!View()) return;
  Shared::ForEach<Shared::ICounterAwardResult>(result, [this](const Shared::ICounterAwardResult& change) {
    const std::string_view counter = change.Counter.Id();
    if (counter == "supply") AddSupply(change.GetLongDiff(), change.GetLongValueNew());
    if (counter == "mine") UpdateMineAmount(change.GetLongValueNew());  // a mine is a trap against raiders
    if (counter == "mine_max") View()->MineMax.Get().SetValue(change.GetLongValueNew());
    // This panel has no icon for energy, so the icon of the mines shakes instead. UpdateMineAmount plays this clip, the
    // next time that it is called.
    if (counter == "energy") _needPlayMineToEnergyAnimation = true;
  });
}

// While a reward is being shown, AddSupply shows the new number when the reward has arrived.
void TopPanelUIPresenter::UpdateSupply() {
  const bool isRewardShown = _counters.Supply.Flag.Value();
  if (View() && !isRewardShown) ShowSupply(_counters.Supply.Value().Value());
}

namespace {

// Usually, this is `shown + gain`. `valueNew` is how many supplies the player had right after the reward. It may also
// contain other rewards, which the panel doesn't show before they arrive.
std::int64_t SupplyAfterReward(std::int64_t shown, std::int64_t gain, std::int64_t valueNew) {
  if (shown == valueNew) return shown;  // the panel already shows this reward
  const bool isLoss = gain <= 0;        // a chance card can also take supplies from the player
  if (isLoss) return std::max<std::int64_t>(shown + gain, 0);

  // The panel may not show yet what the player has spent. For example, it shows 100, but the player has spent 30, and
  // then got 50. So the panel has to show 120 (valueNew), and not 150.
  const std::int64_t highest = std::max(shown, valueNew);  // a gain never makes the number smaller
  return std::min(shown + gain, highest);
}

}  // namespace

// Called when a reward reaches the player's character. `gain` is negative if the player has lost supplies. `valueNew`
// is what the player had right after the reward was given.
void TopPanelUIPresenter::AddSupply(std::int64_t gain, std::int64_t valueNew) {
  // Flag is true while a reward is being shown. Otherwise, UpdateSupply has already shown the new number.
  const bool isOldNumberShown = _counters.Supply.Flag.Value();
  if (!isOldNumberShown) return;

  // If the clip about an earlier reward is still playing, the screen will soon show _supplyTarget.
  const std::int64_t before = _supplyTarget.value_or(View()->Supply.Get().Value());

  // Usually, this shows before + gain. valueNew may also contain other rewards, which are still on their way. It is
  // a limit, in case the player has spent supplies that the panel still shows.
  ShowSupply(SupplyAfterReward(before, gain, valueNew));
}

// A gain is shown by a clip. The number changes in its middle.
void TopPanelUIPresenter::ShowSupply(std::int64_t target) {
  if (_supplyTarget == target) return;  // the clip that leads to this amount is already playing
  ShowAwaitedSupply();                  // ends the clip about an earlier gain

  LongAmount& shown = View()->Supply.Get();
  const bool isGain = target > shown.Value();
  if (!isGain || !View()->IsActiveInScene()) {
    shown.SetValue(target);
    return;
  }
  _supplyTarget = target;  // ShowAwaitedSupply will show it
  _supplyAnimation.StartTask(AnimateSupply());
}

// The clip calls ShowAwaitedSupply in its middle. If it has no such event, the new number is shown at the end.
Awaiter<> TopPanelUIPresenter::AnimateSupply() {
  co_await Engine::Seconds(Clips::PlayFromStart(*View()->SupplyAnimation));
  ShowAwaitedSupply();
}

// While the clip about new supplies is playing, the panel still shows the old number, and the new one waits in
// _supplyTarget.
void TopPanelUIPresenter::ShowAwaitedSupply() {
  const std::optional<std::int64_t> target = std::exchange(_supplyTarget, {});
  if (!target) return;
  _supplyAnimation.ClearBindings();  // AnimateSupply needn't wait for the end of the clip anymore

  // While a reward is being shown, _counters.Supply still holds the old number. ShowIntermediateValue lets it change
  // too, or it would fall behind the panel.
  _counters.Supply.ShowIntermediateValue.Call();
  if (View()) View()->Supply.Get().SetValue(*target);
}

// A mine is a trap that protects the player's base from one raider. If there are more mines than before, a clip is
// played, and calls ShowMine.
void TopPanelUIPresenter::UpdateMineAmount(std::int64_t amount) {
  if (!View()) return;
  LongAmount& shown = View()->Mine.Get();
  if (!View()->IsActiveInScene()) {
    shown.SetValue(amount);  // nobody could see a clip
    return;
  }

  // Energy has no icon on this panel, so the icon of the mines shakes for it. OnCompleteMineAnimation begins this at
  // the end of the clip for new mines. So this clip is played for energy too.
  const bool hasMoreMines = amount > shown.Value();
  const bool hasGotEnergy = _needPlayMineToEnergyAnimation;
  if (hasMoreMines || hasGotEnergy) View()->MineAnimation->Play(View()->MineAddAnimationName);

  const bool hasFewerMines = amount < shown.Value();
  if (hasFewerMines) shown.SetValue(amount);
}

// Called by the clip about the mines when the number has to change.
void TopPanelUIPresenter::ShowMine() {
  View()->Mine.Get().SetValue(_user.GetCounter("mine").Amount());
}

// Called at the end of the clip that shows a new number of mines. If the player has also got energy, a second clip lets
// the icon of the mines shake.
void TopPanelUIPresenter::OnCompleteMineAnimation() {
  if (!_needPlayMineToEnergyAnimation) return;
  _needPlayMineToEnergyAnimation = false;
  Clips::PlayFromStart(*View()->MineAnimation, View()->MineMaxAnimationName);
}

void TopPanelUIPresenter::UpdateTrophyRoadForce() {
  _lastKnownPower = _trophyRoadStat.GetAmount();
  if (View()) View()->TrophyRoad.Get().SetValue(_lastKnownPower);
}

// Called when the player's power ("trophy road" in the code) may have changed. UpdateTrophyRoadForce shows it at once.
void TopPanelUIPresenter::OnChangeTrophyRoad() {
  const std::int64_t power = _trophyRoadStat.GetAmount();
  const bool hasChanged = power != _lastTargetPower;  // the power at the last call
  _lastTargetPower = power;
  if (!hasChanged || !View()) return;

  if (_states.IsIn<BuilderState>()) {
    // In the base, a trophy flies from each new part of a building to the panel, and brings the new power: see
    // TrophyRoadAnimationEnded. But as long as raiders' damage is left, no trophy comes, so show the new power now.
    const bool isBaseDamaged = Shared::HasBrokeBuilding(_user).has_value();
    if (isBaseDamaged) UpdateTrophyRoadForce();
    return;
  }

  // _lastKnownPower is what the panel shows already, or will show when the running animations have ended.
  const std::int64_t gain = power - _lastKnownPower;
  if (gain > 0) {
    OnPowerGain(gain);
  } else {
    UpdateTrophyRoadForce();
  }
}

// Shows that the player has gained power. UpdateTrophyRoadForce changes its number in the panel at once.
void TopPanelUIPresenter::OnPowerGain(std::int64_t gain) {
  _lastKnownPower += gain;  // so that the next gain doesn't contain this one
  if (_states.IsIn<InventoryState>() && InventoryResourcesEmitter) {
    // The number changes when the particles arrive at the panel.
    InventoryResourcesEmitter(gain, [this] { _viewEvents.StartTask(PlayCounterAnimation()); });
  } else if (!View()->IsActiveInScene()) {
    UpdateTrophyRoadForce();  // nobody could see a clip
  } else if (_states.IsIn<EquipState>()) {
    // In the workshop, play the clip during which the number changes.
    View()->TrophyRoadAnimation->Stop();
    _viewEvents.StartTask(PlayCounterAnimation());
  } else {
    // This clip only draws attention to the number.
    UpdateTrophyRoadForce();
    const std::string& clip =
        gain == 1 ? View()->TrophyRoadSinglePointAnimation : View()->TrophyRoadMultiplePointAnimation;
    Clips::PlayFromStart(*View()->TrophyRoadAnimation, clip);
  }
}

// A clip that is already playing will show the newest power at its end.
Awaiter<> TopPanelUIPresenter::PlayCounterAnimation() {
  if (!View() || View()->TrophyRoadAnimation->IsPlaying()) co_return;
  const float seconds = Clips::PlayFromStart(*View()->TrophyRoadAnimation, View()->TrophyRoadCounterOnlyAnimation);

  // The number changes in the middle of the clip, and again at the end, because the player may gain more power
  // meanwhile.
  co_await Engine::Seconds(seconds / 2);
  UpdateTrophyRoadForce();
  co_await Engine::Seconds(seconds / 2);
  UpdateTrophyRoadForce();
}

// Called when a trophy begins to fly from a building to the panel. The trophy brings the power that the player has
// gained since the last trophy.
void TopPanelUIPresenter::TrophyRoadAnimationStarted() {
  ++_startedAnimationsCounter;  // how many trophies are on their way
  const std::int64_t power = _trophyRoadStat.GetAmount();
  const std::int64_t gain = power - _lastKnownPower;
  if (gain <= 0) return;  // an earlier trophy already brings all of the power
  _pendingPowerIncrements.push_back(gain);
  _lastKnownPower = power;
}

// Called when a trophy arrives at the panel.
void TopPanelUIPresenter::TrophyRoadAnimationEnded() {
  const Ref<TopPanelUIView> view = View();
  if (view) {
    view->TrophyRoadTweenAnimation->Play();
    view->TrophyRoadVibrationFeedback->Execute();
    _audioManager.Play(AudioGroupType::Dialogs,
                       _audioManager.References.UniversalRewardAudioDescription.TrophyLvlUpScore);

    // The trophies arrive in the order in which they have started, so the first entry says what this one brings.
    if (!_pendingPowerIncrements.empty()) {
      LongAmount& shown = view->TrophyRoad.Get();
      shown.SetValue(shown.Value() + _pendingPowerIncrements.front());
      _pendingPowerIncrements.pop_front();
    }
  }

  --_startedAnimationsCounter;
  const bool wasLastTrophy = _startedAnimationsCounter <= 0;
  if (wasLastTrophy) ForgetTrophies();
}

void TopPanelUIPresenter::ForgetTrophies() {
  _startedAnimationsCounter = 0;
  _pendingPowerIncrements.clear();
  UpdateTrophyRoadForce();
}

// Called when the player leaves the base. Trophies that are still flying to the panel won't arrive there.
void TopPanelUIPresenter::StateDeactivate() {
  if (View()) View()->TrophyRoadTweenAnimation->StopAndReset();
  ForgetTrophies();
}

}  // namespace Zendrik::Game
