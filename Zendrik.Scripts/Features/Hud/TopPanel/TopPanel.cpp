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

// Lists the members that JSON files can set.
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
  // From now on, the UIManager hides the panel when something needs the whole screen, such as a fight.
  uiManager.Add(Views::TopPanel, *this);
}

TopPanelUIPresenter::~TopPanelUIPresenter() = default;

// Called when the view has been loaded. Shows the present amounts, and connects the view with everything that changes
// them.
void TopPanelUIPresenter::OnSetView() {
  TopPanelUIView& view = *View();
  _viewEvents.ClearBindings();
  ConnectClips(view);
  ConnectButtons(view);
  FollowAmounts(view);

  // TrophyRoadAnimationEnded plays this sound.
  Forget(_audioManager.Preload(_audioManager.References.UniversalRewardAudioDescription.TrophyLvlUpScore));
}

// When the player gets supplies, power ("trophy road" in the code) or mines, a clip is played. In its middle, the clip
// raises an event, and the number on the screen changes.
void TopPanelUIPresenter::ConnectClips(TopPanelUIView& view) {
  _viewEvents.Listen(view.OnSupplyIncrease, [this] { ShowAwaitedSupply(); });
  _viewEvents.Listen(view.OnBuilderTrophyRoadIncrease, [this] { UpdateTrophyRoadForce(); });  // shows the new power
  _viewEvents.Listen(view.MinePanelAnimationReceiver->OnMineChangeEvent, [this] { ShowMine(); });
  _viewEvents.Listen(view.MinePanelAnimationReceiver->OnMineAnimationCompleteEvent,
                     [this] { OnCompleteMineAnimation(); });
}

// The player can tap the supplies, which opens the store, and the power, which opens the power goals.
void TopPanelUIPresenter::ConnectButtons(TopPanelUIView& view) {
  _viewEvents.OnClick(view.ResourcesClickableGraphic->Button, [this] { OnResourcesClick.Raise(); });
  _viewEvents.OnClick(view.TrophyRoadClickableGraphic->Button, [this] { OnTrophyRoadClick.Raise(); });

  // Add both buttons to a group, so that a roll, for example, can block all buttons of this group.
  _buttons.Add(ButtonGroup::PathTopPanel, view.ResourcesClickableGraphic->Interactable);
  _buttons.Add(ButtonGroup::PathTopPanel, view.TrophyRoadClickableGraphic->Interactable);
}

// Shows the player's supplies, mines (traps against raiders) and power, and updates each of these numbers when it
// changes. The code also calls the power "trophy road".
void TopPanelUIPresenter::FollowAmounts(TopPanelUIView& view) {
  view.Supply.Get().SetValue(_counters.Supply.Value().Value());
  _lastTargetPower = _trophyRoadStat.GetAmount();  // OnChangeTrophyRoad compares the new power with this
  UpdateTrophyRoadForce();                         // shows the power

  // Usually, the panel shows a new number of supplies at once. But while a reward is being shown, Flag is true, and the
  // panel keeps the old number until the reward arrives: OnRewardApply then adds it. When Flag becomes false, the panel
  // shows what the player really has.
  _viewEvents.Listen(_counters.Supply.Value().Changed, [this](auto&&...) { UpdateSupply(); });
  _viewEvents.Listen(_counters.Supply.Flag.ValueChanged, [this] { UpdateSupply(); });
  _viewEvents.Follow(_counters.Mine.Value(), [this](std::int64_t mine) { UpdateMineAmount(mine); });
  _viewEvents.Follow(_counters.MineMax.Value(), [this](std::int64_t maximum) {
    if (View()) View()->MineMax.Get().SetValue(maximum);
  });
  _viewEvents.Listen(_trophyRoadStat.OnDirty, [this](Shared::StatData&) { OnChangeTrophyRoad(); });

  // On the board, rewards fly to the player's character. When a reward arrives, OnRewardApply adds it to the numbers.
  _rewards = std::make_unique<BoardRewards>(_board, [this](const auto& result) { OnRewardApply(result); });
}

// Called before the panel is hidden. A hidden clip stands still, and doesn't say anymore when its number has to change.
// So show the new numbers now, and let all clips that are playing go to their end.
void TopPanelUIPresenter::Unsubscribe() {
  // The number of the player's power isn't in this list, because it doesn't wait for its clip: see
  // PlayCounterAnimation.
  ShowAwaitedSupply();
  if (View()->MineAnimation->IsPlaying()) ShowMine();

  for (const auto& animation : {View()->SupplyAnimation, View()->MineAnimation, View()->TrophyRoadAnimation}) {
    const Engine::ClipState* const clip = animation->Playing();
    if (clip) Clips::SetLastFrame(*animation, clip->Name);
  }
}

// Called when the panel isn't needed anymore. Stops listening to everything, and releases the sound that OnSetView has
// loaded.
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

// Called when a reward reaches the player's character on the board. Updates the numbers that belong to this reward.
void TopPanelUIPresenter::OnRewardApply(const Shared::IAwardResult& result) {
  if (!View()) return;
  Shared::ForEach<Shared::ICounterAwardResult>(result, [this](const Shared::ICounterAwardResult& change) {
    const std::string_view counter = change.Counter.Id();
    if (counter == "supply") AddSupply(change.GetLongDiff(), change.GetLongValueNew());
    if (counter == "mine") UpdateMineAmount(change.GetLongValueNew());  // a mine is a trap against raiders
    if (counter == "mine_max") View()->MineMax.Get().SetValue(change.GetLongValueNew());
    // This panel has no number for energy. Such a reward only lets the icon of the mines shake, as soon as
    // UpdateMineAmount is called again.
    if (counter == "energy") _needPlayMineToEnergyAnimation = true;
  });
}

// Called when the player's supplies have changed. Shows the new number, except while a reward is being shown: then
// AddSupply shows it when the reward has arrived.
void TopPanelUIPresenter::UpdateSupply() {
  const bool isRewardShown = _counters.Supply.Flag.Value();
  if (View() && !isRewardShown) ShowSupply(_counters.Supply.Value().Value());
}

namespace {

// Returns how many supplies the panel has to show after a reward: usually `shown + gain`. `shown` is how many it shows
// now, `gain` is how many the reward has brought, and `valueNew` is how many the player had right after the reward.
// `valueNew` may also contain other rewards, which the panel doesn't show before they arrive.
std::int64_t SupplyAfterReward(std::int64_t shown, std::int64_t gain, std::int64_t valueNew) {
  if (shown == valueNew) return shown;  // the panel already shows this reward
  const bool isLoss = gain <= 0;
  if (isLoss) return std::max<std::int64_t>(shown + gain, 0);

  // The panel may not show yet what the player has spent. For example, it shows 100, but the player has spent 30, and
  // then got 50. So the panel has to show 120 (valueNew), and not 150.
  const std::int64_t highest = std::max(shown, valueNew);  // a gain never makes the number smaller
  return std::min(shown + gain, highest);
}

}  // namespace

// Called when a reward reaches the player's character. Adds the reward to the supplies on the screen. `gain` is
// negative if the player has lost supplies. `valueNew` is what the player had right after the reward was given.
void TopPanelUIPresenter::AddSupply(std::int64_t gain, std::int64_t valueNew) {
  // Flag is true if the panel has kept the old number until now. Otherwise, UpdateSupply has already shown the new one.
  const bool isOldNumberShown = _counters.Supply.Flag.Value();
  if (!isOldNumberShown) return;

  // Add the reward to the number on the screen. If the clip about an earlier reward is still playing, the screen will
  // soon show _supplyTarget, so add the reward to that.
  const std::int64_t before = _supplyTarget.value_or(View()->Supply.Get().Value());
  ShowSupply(SupplyAfterReward(before, gain, valueNew));
}

// Shows this amount of supplies. If it is more than before and the panel can be seen, a clip is played, and the number
// changes in the middle of the clip. Otherwise the number changes at once.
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

// Plays the clip about new supplies. In its middle, the clip calls ShowAwaitedSupply. If the clip has no such event,
// the new number is shown at the end.
Awaiter<> TopPanelUIPresenter::AnimateSupply() {
  co_await Engine::Seconds(Clips::PlayFromStart(*View()->SupplyAnimation));
  ShowAwaitedSupply();
}

// While the clip about new supplies is playing, the panel still shows the old number. This function shows the new one
// (`_supplyTarget`). If no such clip is playing, it does nothing.
void TopPanelUIPresenter::ShowAwaitedSupply() {
  const std::optional<std::int64_t> target = std::exchange(_supplyTarget, {});
  if (!target) return;
  _supplyAnimation.ClearBindings();  // AnimateSupply needn't wait for the end of the clip anymore

  // While a reward is being shown, _counters.Supply keeps the old number too. Let it change to the new one.
  _counters.Supply.ShowIntermediateValue.Call();
  if (View()) View()->Supply.Get().SetValue(*target);
}

// Shows how many mines the player has. A mine is a trap that protects the player's base from one raider. If there are
// fewer mines than before, the number changes at once. If there are more, a clip is played, and calls ShowMine.
void TopPanelUIPresenter::UpdateMineAmount(std::int64_t amount) {
  if (!View()) return;
  LongAmount& shown = View()->Mine.Get();
  if (!View()->IsActiveInScene()) {
    shown.SetValue(amount);  // nobody could see a clip
    return;
  }

  // This panel has no number for energy. If the player has just got some, the icon of the mines shakes.
  // OnCompleteMineAnimation lets it shake at the end of the clip, so the clip is played even if there are no new mines.
  const bool mustShake = _needPlayMineToEnergyAnimation;
  const bool hasMoreMines = amount > shown.Value();
  if (hasMoreMines || mustShake) View()->MineAnimation->Play(View()->MineAddAnimationName);

  const bool hasFewerMines = amount < shown.Value();
  if (hasFewerMines) shown.SetValue(amount);
}

// Shows how many mines (traps against raiders) the player has now. Called by the clip about the mines when the number
// has to change.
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

// Shows the player's present power at once, without a clip.
void TopPanelUIPresenter::UpdateTrophyRoadForce() {
  _lastKnownPower = _trophyRoadStat.GetAmount();
  if (View()) View()->TrophyRoad.Get().SetValue(_lastKnownPower);
}

// Called when the player's power (TrophyRoad) may have changed. Shows the new power: either with an animation, or at
// once by UpdateTrophyRoadForce.
void TopPanelUIPresenter::OnChangeTrophyRoad() {
  // _lastTargetPower is the player's power at the last call of this function. If it is still the same, do nothing.
  const std::int64_t power = _trophyRoadStat.GetAmount();
  const bool hasChanged = power != _lastTargetPower;
  _lastTargetPower = power;
  if (!hasChanged || !View()) return;

  if (_states.IsIn<BuilderState>()) {
    // In the base, a trophy flies from each new part of a building to the panel. The number changes when the trophy
    // arrives: see TrophyRoadAnimationEnded. A repair sends no trophy, so the number changes now.
    const bool isRepair = _user.RaidChestsDamage().IsDamaged();
    if (isRepair) UpdateTrophyRoadForce();
    return;
  }

  // Everywhere else, the panel shows each gain. _lastKnownPower is the power that the panel shows, or will show as soon
  // as the running animations have ended. So the gain is what the player has beyond that.
  const std::int64_t gain = power - _lastKnownPower;
  if (gain > 0) {
    OnPowerGain(gain);
  } else {
    UpdateTrophyRoadForce();
  }
}

// Shows that the player has gained power. In the inventory, for example, particles fly to the number.
// UpdateTrophyRoadForce changes the number at once.
void TopPanelUIPresenter::OnPowerGain(std::int64_t gain) {
  _lastKnownPower += gain;  // so that the next gain doesn't contain this one
  if (_states.IsIn<InventoryState>() && InventoryResourcesEmitter) {
    // Let particles fly from the inventory to the panel. The number changes when they arrive.
    InventoryResourcesEmitter(gain, [this] { _viewEvents.StartTask(PlayCounterAnimation()); });
  } else if (!View()->IsActiveInScene()) {
    UpdateTrophyRoadForce();  // nobody could see a clip
  } else if (_states.IsIn<EquipState>()) {
    // In the workshop, play the clip during which the number changes.
    View()->TrophyRoadAnimation->Stop();
    _viewEvents.StartTask(PlayCounterAnimation());
  } else {
    // In all other places, change the number at once, and play a clip that draws attention to it.
    UpdateTrophyRoadForce();
    const std::string& clip =
        gain == 1 ? View()->TrophyRoadSinglePointAnimation : View()->TrophyRoadMultiplePointAnimation;
    Clips::PlayFromStart(*View()->TrophyRoadAnimation, clip);
  }
}

// Plays the clip in which the number of the player's power changes. Does nothing if it is already playing, because it
// shows the newest power at its end.
Awaiter<> TopPanelUIPresenter::PlayCounterAnimation() {
  if (!View() || View()->TrophyRoadAnimation->IsPlaying()) co_return;
  const float seconds = Clips::PlayFromStart(*View()->TrophyRoadAnimation, View()->TrophyRoadCounterOnlyAnimation);

  // The number changes in the middle of the clip. The player may gain more power during the second half, so the number
  // is updated again at the end.
  co_await Engine::Seconds(seconds / 2);
  UpdateTrophyRoadForce();
  co_await Engine::Seconds(seconds / 2);
  UpdateTrophyRoadForce();
}

// Called when a trophy begins to fly from a building to the panel. The trophy brings the power that the player has
// gained since the last trophy. When it arrives, TrophyRoadAnimationEnded adds this power to the number on the screen.
void TopPanelUIPresenter::TrophyRoadAnimationStarted() {
  ++_startedAnimationsCounter;  // how many trophies are on their way
  const std::int64_t power = _trophyRoadStat.GetAmount();
  const std::int64_t gain = power - _lastKnownPower;
  if (gain <= 0) return;  // an earlier trophy already brings all of the power
  _pendingPowerIncrements.push_back(gain);
  _lastKnownPower = power;
}

// Called when a trophy arrives at the panel. Adds the power that it brings to the number on the screen.
void TopPanelUIPresenter::TrophyRoadAnimationEnded() {
  const Ref<TopPanelUIView> view = View();
  if (view) {
    // The icon of the power pulses, the device vibrates, and a sound is played.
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

// Shows the player's present power at once, and forgets the trophies that are still flying to the panel.
void TopPanelUIPresenter::ForgetTrophies() {
  _startedAnimationsCounter = 0;
  _pendingPowerIncrements.clear();
  UpdateTrophyRoadForce();
}

// Called when the player leaves the base. Trophies that are still flying to the panel won't arrive there, so the new
// power is shown at once.
void TopPanelUIPresenter::StateDeactivate() {
  if (View()) View()->TrophyRoadTweenAnimation->StopAndReset();
  ForgetTrophies();
}

}  // namespace Zendrik::Game
