/*
 * Plays the clips and tweens of the pick marks, the collected prizes and the leave button. A prize
 * gets its icon and amount through Init, after which Play or ShowInstantly brings them up, and
 * AddToCounter raises the amount from there. At the end, the container's clip calls back into
 * PlayAnimation, which passes the good or bad ending on to the prizes that are shown.
 */
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeWidgets.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Framework/Promises/Together.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {

const Register<ChanceProgressCardUIComponent, CumulativeRewardUIComponent, CumulativeRewardsContainerUIComponent,
               CumulativeChoiceCardCloseButton>
    classes;

// The tween is captured by value because the wait outlives this call. A tween that is gone counts
// as finished, so the wait can't hang on it.
Awaiter<> PlayToTheEnd(Ref<DataBinding::TweenAnimation> tween) {
  tween->Play();
  return Engine::Until([tween] { return !tween || !tween->IsPlaying(); });
}

}  // namespace

void ChanceProgressCardUIComponent::SetSuccessState() const {
  DataBinding::AnimationExtension::SetLastFrame(*Ref(Owner().Find<Engine::Animation>()), "Success");
}

void CumulativeRewardUIComponent::Init(Ref<Engine::Sprite> icon, std::int64_t amount) const {
  Icon->SetSprite(icon);
  Amount->From = 0;
  Amount->To = amount;
}

// Both tweens start at once, and the slower one decides when this ends. Unlike ShowInstantly, it
// doesn't activate the object.
Awaiter<> CumulativeRewardUIComponent::Play() const {
  return Framework::AllOf<void>(
      {PlayToTheEnd(Owner().Find<DataBinding::AlphaAnimation>()), PlayToTheEnd(Amount.Get())});
}

void CumulativeRewardUIComponent::ShowInstantly() const {
  Owner().SetActive(true);
  Ref(Owner().Find<DataBinding::AlphaAnimation>())->Play(/*immediately=*/true);
  Amount->Play(/*immediately=*/true);
}

Awaiter<> CumulativeRewardUIComponent::AddToCounter(std::int64_t amount) const {
  // Counting starts at the previous target: after Init with 50, adding 20 counts from 50 to 70.
  Amount->From = Amount->To;
  Amount->To += amount;
  return PlayToTheEnd(Amount.Get());
}

void CumulativeRewardUIComponent::PlayHit() const {
  const bool isPlaying = Ref(Owner().Find<Engine::Animation>())->IsPlaying();
  // A hit during a running clip is dropped, so icons that arrive close together don't restart it.
  if (!isPlaying) Forget(PlayOwnClip(*this, "Hit"));
}

Awaiter<> CumulativeRewardUIComponent::Move(Vector3 destination) {
  const Ref move = Owner().Find<DataBinding::LocalPositionAnimation>();
  move->FromPosition = Owner().Local().Position;
  move->ToPosition = destination;
  return PlayToTheEnd(move.Get());
}

Awaiter<float> CumulativeRewardsContainerUIComponent::PlayComplete() {
  _isPositive = true;  // for PlayAnimation, which the clip calls for each prize
  return PlayOwnClip(*this, "Complete");
}

Awaiter<float> CumulativeRewardsContainerUIComponent::PlayFail() {
  _isPositive = false;  // for PlayAnimation, which the clip calls for each prize
  return PlayOwnClip(*this, "Fail");
}

// The clips "Complete" and "Fail" call this for one prize after the other.
void CumulativeRewardsContainerUIComponent::PlayAnimation(int index) {
  // With five places, 0 to 4 pass and 5 throws.
  if (index < 0 || index >= std::ssize(Rewards)) throw Framework::IndexError();
  const CumulativeRewardUIComponent& reward = *Rewards[static_cast<std::size_t>(index)];
  const bool isShown = reward.State();
  if (!isShown) return;  // the list has more places than prizes
  if (_isPositive) {     // the clip that is playing is "Complete"
    reward.PlayComplete();
  } else {
    reward.PlayFail();
  }
}

Ref<Engine::Button> CumulativeChoiceCardCloseButton::Button() const {
  return Owner().Find<Engine::Button>();
}

void CumulativeChoiceCardCloseButton::Show() const {
  Owner().SetActive(true);
  Forget(PlayOwnClip(*this, "Show"));
}

Awaiter<> CumulativeChoiceCardCloseButton::Hide() const {
  co_await PlayOwnClip(*this, "Hide");
  // The button may have been destroyed while the clip was playing.
  if (!IsDestroyed()) Owner().SetActive(false);
}

void CumulativeChoiceCardCloseButton::SetTooltipActiveStatus(bool isActive) const {
  if (auto* const tooltip = Owner().Find<TooltipInstancer>()) tooltip->SetTooltipActiveStatus(isActive);
}

}  // namespace Zendrik::Game
