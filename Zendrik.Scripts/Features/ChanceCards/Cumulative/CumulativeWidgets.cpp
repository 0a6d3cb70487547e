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

// Plays an animation, and waits until it has ended or has been destroyed.
Awaiter<> PlayToTheEnd(Ref<DataBinding::TweenAnimation> tween) {
  tween->Play();
  return Engine::Until([tween] { return !tween || !tween->IsPlaying(); });
}

}  // namespace

void ChanceProgressCardUIComponent::SetSuccessState() const {
  DataBinding::AnimationExtension::SetLastFrame(*Ref(Owner().Find<Engine::Animation>()), "Success");
}

// Prepares the prize: its amount will be counted up from 0.
void CumulativeRewardUIComponent::Init(Ref<Engine::Sprite> icon, std::int64_t amount) const {
  Icon->SetSprite(icon);
  Amount->From = 0;
  Amount->To = amount;
}

// Fades the prize in, and counts its amount up from 0.
Awaiter<> CumulativeRewardUIComponent::Play() const {
  return Framework::AllOf<void>(
      {PlayToTheEnd(Owner().Find<DataBinding::AlphaAnimation>()), PlayToTheEnd(Amount.Get())});
}

// Shows the prize and its whole amount, without an animation.
void CumulativeRewardUIComponent::ShowInstantly() const {
  Owner().SetActive(true);
  Ref(Owner().Find<DataBinding::AlphaAnimation>())->Play(/*immediately=*/true);
  Amount->Play(/*immediately=*/true);
}

// Adds `amount` to the number that is shown, which counts up to the new value.
Awaiter<> CumulativeRewardUIComponent::AddToCounter(std::int64_t amount) const {
  Amount->From = Amount->To;
  Amount->To += amount;
  return PlayToTheEnd(Amount.Get());
}

// Plays the clip "Hit", because an icon has arrived at the prize. If the clip is still playing because of an earlier
// icon, it isn't started again.
void CumulativeRewardUIComponent::PlayHit() const {
  const bool isPlaying = Ref(Owner().Find<Engine::Animation>())->IsPlaying();
  if (!isPlaying) Forget(PlayOwnClip(*this, "Hit"));
}

// Slides the prize to another place in the list.
Awaiter<> CumulativeRewardUIComponent::Move(Vector3 destination) {
  const Ref move = Owner().Find<DataBinding::LocalPositionAnimation>();
  move->FromPosition = Owner().Local().Position;
  move->ToPosition = destination;
  return PlayToTheEnd(move.Get());
}

// Called when the player gets the prizes: plays the clip "Complete", which calls PlayAnimation for each prize.
Awaiter<float> CumulativeRewardsContainerUIComponent::PlayComplete() {
  _isPositive = true;
  return PlayOwnClip(*this, "Complete");
}

// Called when the prizes are lost: plays the clip "Fail", which calls PlayAnimation for each prize.
Awaiter<float> CumulativeRewardsContainerUIComponent::PlayFail() {
  _isPositive = false;
  return PlayOwnClip(*this, "Fail");
}

// The list of prizes plays the clip "Complete" when the player gets the prizes, and "Fail" when they are lost. Both
// clips call this function for one prize after the other, so that each plays its own animation.
void CumulativeRewardsContainerUIComponent::PlayAnimation(int index) {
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
  if (!IsDestroyed()) Owner().SetActive(false);
}

void CumulativeChoiceCardCloseButton::SetTooltipActiveStatus(bool isActive) const {
  if (auto* const tooltip = Owner().Find<TooltipInstancer>()) tooltip->SetTooltipActiveStatus(isActive);
}

}  // namespace Zendrik::Game
