#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeChoiceCardView.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"

namespace Zendrik::Game {
namespace {

const Register<CumulativeChoiceCardViewComponent> classes;

template <class T>
const T& AuthoredAt(const std::vector<T>& list, int index) {
  if (index < 0 || index >= std::ssize(list)) throw Framework::IndexError();
  return list[static_cast<std::size_t>(index)];
}

}  // namespace

void CumulativeChoiceCardViewComponent::DeclareFields(Framework::Fields<CumulativeChoiceCardViewComponent> fields) {
  using Self = CumulativeChoiceCardViewComponent;
  MembersAfter<ChanceCardViewComponent, &Self::ShowGroup, &Self::Cards3DHideClosedClip, &Self::CardsUIHideClip,
               &Self::ShowDescriptionClip, &Self::HideDescriptionClip, &Self::CardsAnimationsGroup, &Self::Progress,
               &Self::RewardsContainer, &Self::LeaveButton, &Self::FinishDelay, &Self::MaxParticles>()(fields);
}

ChanceProgressCardUIComponent& CumulativeChoiceCardView::Mark(int pick) const {
  return *AuthoredAt(Instance().Progress, pick);
}

void CumulativeChoiceCardView::BindViewModel() {
  for (const auto& card : Deck().Cards) AddView<ChanceCard3DView>(ViewModel().CreateCard(), *card);
  FollowDescription();
  Listen(ViewModel().SelectCardTrigger, [this](const Pick& pick) { StartTask(PlaySelectCardSequence(pick)); });

  const Ref<Engine::Button> leave = Instance().LeaveButton->Button();
  Follow(ViewModel().CanLeave, [leave](bool canLeave) { leave->SetInteractable(canLeave); });
  OnClick(leave, [this] {
    if (ViewModel().TryLeave()) StartTask(Finish(Instance().Cards3DHideClosedClip, true));
  });

  const auto closeLostCard = [this] { StartTask(Finish(_lastHideClip, false)); };
  Listen(ViewModel().TapTrigger, closeLostCard);
  Listen(Countdown().Complete, closeLostCard);
}

void CumulativeChoiceCardView::Activate() {
  ViewModel().NextStep();
  ChanceCardView::Activate();
  Instance().LeaveButton->Show();
  Forget(Instance().Play(Instance().ShowGroup));
  StartTask(RestoreState());
}

Awaiter<> CumulativeChoiceCardView::RestoreState() {
  const int picks = ViewModel().State();
  for (int pick = 0; pick < picks; ++pick) Mark(pick).SetSuccessState();
  if (picks < std::ssize(Instance().Progress)) Forget(Mark(picks).PlaySelect());
  Strip().Hint->SetActive(picks == 0);
  Instance().LeaveButton->SetTooltipActiveStatus(picks == 0);

  std::vector<Shared::CounterValue> totals;
  for (const Shared::CounterValue& prize : ViewModel().PeekRewards()) {
    const auto total = std::ranges::find(totals, prize.CounterId, &Shared::CounterValue::CounterId);
    if (total == totals.end()) {
      totals.push_back(prize);
    } else {
      total->Value += prize.Value;
    }
  }
  for (const Shared::CounterValue& total : totals) {
    co_await PopNewReward(total);
    _rewardsView[total.CounterId]->ShowInstantly();
  }
}

Awaiter<> CumulativeChoiceCardView::PlaySelectCardSequence(Pick pick) {
  // The first may come while the cards are still being dealt.
  DataBinding::AnimationExtension::SetLastFrame(*Ref(Deck().Owner().Find<Engine::Animation>()),
                                                Instance().ShowGroup.Cards3D);
  DataBinding::AnimationExtension::SetLastFrame(*Ref(UI().Owner().Find<Engine::Animation>()),
                                                Instance().ShowGroup.CardsUI);
  const CumulativeChoice3DCardAnimationGroup& clips = AuthoredAt(Instance().CardsAnimationsGroup, pick.CardIndex);
  _lastHideClip = clips.HideClip;
  Instance().LeaveButton->SetTooltipActiveStatus(false);
  Deck().IsNegative = !pick.Prize;
  Forget(pick.Prize ? Mark(pick.StateIndex).PlaySuccess() : Mark(pick.StateIndex).PlayFail());
  co_await Instance().Play({clips.ChoiceClip, Instance().ShowDescriptionClip});
  if (!pick.Prize) co_return co_await PlayFail();

  co_await PlayRewardAnimation(*pick.Prize, pick.CardIndex);
  if (pick.Complete) {
    co_await Strip().PlayComplete();
    co_await Engine::Seconds(Instance().FinishDelay);
    co_return co_await Finish(clips.HideClip, false);
  }
  co_await Instance().Play({clips.HideClip, Instance().HideDescriptionClip});
  ViewModel().ClearCards();
  Forget(Mark(pick.StateIndex + 1).PlaySelect());
  co_await Deck().Play(Instance().ShowGroup.Cards3D);
  ViewModel().NextStep();
}

Awaiter<> CumulativeChoiceCardView::PlayRewardAnimation(Shared::CounterValue prize, int cardIndex) {
  Strip().Hint->SetActive(false);
  const bool isNew = !_rewardsView.contains(prize.CounterId);
  if (isNew) {
    co_await PopNewReward(prize);
    _rewardsView[prize.CounterId]->RequestStart();
    co_await Strip().Layout->WaitAnimation();
  }
  StartTask(EmitResources(prize, cardIndex));
  const CumulativeRewardUIComponent& slot = *_rewardsView[prize.CounterId];
  co_await (isNew ? slot.Play() : slot.AddToCounter(prize.Value));
}

Awaiter<> CumulativeChoiceCardView::PopNewReward(Shared::CounterValue prize) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(prize.CounterId, IconSizeType::Large);
  const Ref<CumulativeRewardUIComponent> slot = AuthoredAt(Strip().Rewards, static_cast<int>(_rewardsView.size()));
  slot->Init(icon, prize.Value);
  _rewardsView[prize.CounterId] = slot;
}

Awaiter<> CumulativeChoiceCardView::EmitResources(Shared::CounterValue prize, int cardIndex) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(prize.CounterId, IconSizeType::Medium);
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!icon || !camera) co_return;
  const Ref<CumulativeRewardUIComponent> slot = _rewardsView[prize.CounterId];
  Engine::Layout::RebuildNow(Engine::Rectangle::Of(Strip().Layout->Owner()));
  const auto count = static_cast<int>(std::clamp<std::int64_t>(prize.Value, 0, Instance().MaxParticles));
  _particles.SpawnBurstResource(*camera, icon, Deck().Card(cardIndex).Owner(), slot->Owner(), count, [slot] {
    if (slot) slot->PlayHit();
  });
}

Awaiter<> CumulativeChoiceCardView::PlayFail() {
  Strip().Hint->SetActive(false);
  Forget(Instance().LeaveButton->Hide());
  co_await Strip().PlayFail();
  ViewModel().AwaitTap();
  Forget(UI().Timer->Show());
  Countdown().Play();
}

Awaiter<> CumulativeChoiceCardView::Finish(std::string deckClip, bool hasLeft) {
  if (std::exchange(_isFinishing, true)) co_return;
  Countdown().Stop();
  co_await Instance().Play({deckClip, Instance().CardsUIHideClip});
  Forget(ViewModel().Finish(hasLeft));
}

}  // namespace Zendrik::Game
