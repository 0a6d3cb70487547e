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

// A JSON file defines these lists, so they may be too short.
template <class T>
const T& CheckedAt(const std::vector<T>& list, int index) {
  if (index < 0 || index >= std::ssize(list)) throw Framework::IndexError();
  return list[static_cast<std::size_t>(index)];
}

// 5 energy, 100 supplies and 3 energy give 8 energy and 100 supplies.
std::vector<Shared::CounterValue> TotalsOf(const std::vector<Shared::CounterValue>& prizes) {
  std::vector<Shared::CounterValue> totals;
  for (const Shared::CounterValue& prize : prizes) {
    const auto total = std::ranges::find(totals, prize.CounterId, &Shared::CounterValue::CounterId);
    if (total == totals.end()) {
      totals.push_back(prize);
    } else {
      total->Value += prize.Value;
    }
  }
  return totals;
}

}  // namespace

void CumulativeChoiceCardViewComponent::DeclareFields(Framework::Fields<CumulativeChoiceCardViewComponent> fields) {
  using Self = CumulativeChoiceCardViewComponent;
  MembersAfter<ChanceCardViewComponent, &Self::ShowGroup, &Self::Cards3DHideClosedClip, &Self::CardsUIHideClip,
               &Self::ShowDescriptionClip, &Self::HideDescriptionClip, &Self::CardsAnimationsGroup, &Self::Progress,
               &Self::RewardsContainer, &Self::LeaveButton, &Self::FinishDelay, &Self::MaxParticles>()(fields);
}

ChanceProgressCardUIComponent& CumulativeChoiceCardView::MarkOfPick(int pick) const {
  return *CheckedAt(Instance().Progress, pick);
}

void CumulativeChoiceCardView::MarkAsNext(int pick) const {
  Forget(MarkOfPick(pick).PlaySelect());
}

void CumulativeChoiceCardView::MarkAsGoodOrBad(const Pick& pick) const {
  const ChanceProgressCardUIComponent& mark = MarkOfPick(pick.StateIndex);
  Forget(pick.IsGood ? mark.PlaySuccess() : mark.PlayFail());
}

// On this screen, the player picks cards again and again. Between two picks, they may leave with the prizes that they
// have collected so far.
void CumulativeChoiceCardView::BindViewModel() {
  for (const auto& card : Deck().Cards) AddView<ChanceCard3DView>(ViewModel().CreateCard(), *card);
  FollowDescription();
  Listen(ViewModel().SelectCardTrigger, [this](const Pick& pick) { StartTask(PlaySelectCardSequence(pick)); });

  const Ref<Engine::Button> leave = Instance().LeaveButton->Button();
  Follow(ViewModel().CanLeave, [leave](bool canLeave) { leave->SetInteractable(canLeave); });
  OnClick(leave, [this] {
    if (ViewModel().TryLeave()) StartTask(Finish(Instance().Cards3DHideClosedClip, /*hasLeft=*/true));
  });

  // After a bad pick, the screen closes when the player touches it, or when the countdown is over. The clip
  // _lastHideClip puts the cards away.
  const auto closeLostCard = [this] { StartTask(Finish(_lastHideClip, /*hasLeft=*/false)); };
  Listen(ViewModel().TapTrigger, closeLostCard);
  Listen(Countdown().Complete, closeLostCard);
}

void CumulativeChoiceCardView::Activate() {
  ViewModel().NextStep();  // lets the player pick a card, even while the cards are still being dealt
  ChanceCardView::Activate();
  Instance().LeaveButton->Show();
  Forget(Instance().Play(Instance().ShowGroup));  // the animation that deals the cards
  StartTask(RestoreState());                      // shows the picks that the player made before a restart of the game
}

// Shows the good picks that the player made before the game was closed, and their prizes.
Awaiter<> CumulativeChoiceCardView::RestoreState() {
  ShowEarlierPicks();

  const bool isFirstPick = ViewModel().State() == 0;
  PrizeList().Hint->SetActive(isFirstPick);
  Instance().LeaveButton->SetTooltipActiveStatus(isFirstPick);

  const std::vector<Shared::CounterValue> totals = TotalsOf(ViewModel().PeekRewards());
  for (const Shared::CounterValue& total : totals) {
    co_await PopNewReward(total);                    // adds the prize to the list on the screen, still hidden
    _rewardsView[total.CounterId]->ShowInstantly();  // without the animation of a new prize
  }
}

// Instance().Progress is a row of marks, one for each pick.
void CumulativeChoiceCardView::ShowEarlierPicks() const {
  const int goodPicks = ViewModel().State();
  for (int pick = 0; pick < goodPicks; ++pick) MarkOfPick(pick).SetSuccessState();
  const bool canPickAgain = goodPicks < std::ssize(Instance().Progress);
  if (canPickAgain) MarkAsNext(goodPicks);
}

// ShowGroup has the animations that deal the cards.
void CumulativeChoiceCardView::EndDealing() const {
  const Ref deckAnimation = Deck().Owner().Find<Engine::Animation>();
  DataBinding::AnimationExtension::SetLastFrame(*deckAnimation, Instance().ShowGroup.Cards3D);
  const Ref uiAnimation = UI().Owner().Find<Engine::Animation>();
  DataBinding::AnimationExtension::SetLastFrame(*uiAnimation, Instance().ShowGroup.CardsUI);
}

Awaiter<> CumulativeChoiceCardView::PlaySelectCardSequence(Pick pick) {
  EndDealing();  // the player may have picked a card while the cards were still being dealt
  const CumulativeChoice3DCardAnimationGroup& clips = CheckedAt(Instance().CardsAnimationsGroup, pick.CardIndex);
  _lastHideClip = clips.HideClip;                         // puts the cards away later, if this pick is bad
  Instance().LeaveButton->SetTooltipActiveStatus(false);  // the tooltip is only needed before the first pick

  // Turn the picked card over.
  Deck().IsNegative = !pick.IsGood;  // decides which effect the card shows meanwhile
  MarkAsGoodOrBad(pick);             // in the row of marks, which has one mark for each pick
  co_await Instance().Play({clips.ChoiceClip, Instance().ShowDescriptionClip});
  if (!pick.IsGood) co_return co_await PlayFail();

  if (pick.Prize) co_await PlayRewardAnimation(*pick.Prize, pick.CardIndex);
  const bool wasLastPick = pick.Complete;
  if (wasLastPick) {
    StartTask(EndWithAllPrizes(clips.HideClip));
  } else {
    StartTask(DealAgain(clips.HideClip, /*nextPick=*/pick.StateIndex + 1));
  }
}

Awaiter<> CumulativeChoiceCardView::EndWithAllPrizes(std::string hideClip) {
  co_await PrizeList().PlayComplete();
  co_await Engine::Seconds(Instance().FinishDelay);
  co_await Finish(std::move(hideClip), /*hasLeft=*/false);
}

// Called after a good pick. Puts the cards away by the clip `hideClip`, and deals them again for the next pick.
Awaiter<> CumulativeChoiceCardView::DealAgain(std::string hideClip, int nextPick) {
  co_await Instance().Play({hideClip, Instance().HideDescriptionClip});  // hides the cards
  ViewModel().ClearCards();  // removes the bet, such as "x5", which the cards show beside a prize
  MarkAsNext(nextPick);      // in the row of marks, which has one mark for each pick
  co_await Deck().Play(Instance().ShowGroup.Cards3D);  // deals only the cards
  ViewModel().NextStep();                              // now the player can pick a card, or leave
}

// Lets a prize, such as 5 energy, fly from its card to the list of collected prizes. If the list already shows energy,
// that amount grows by 5.
Awaiter<> CumulativeChoiceCardView::PlayRewardAnimation(Shared::CounterValue prize, int cardIndex) {
  PrizeList().Hint->SetActive(false);  // this text is only shown while the list is empty
  const bool isNew = !_rewardsView.contains(prize.CounterId);
  if (isNew) {
    co_await PopNewReward(prize);                   // prepares the new place
    _rewardsView[prize.CounterId]->RequestStart();  // the other prizes begin to make room for it
    co_await PrizeList().Layout->WaitAnimation();   // until they have made room
  }

  StartTask(EmitResources(prize, cardIndex));
  const CumulativeRewardUIComponent& shown = *_rewardsView[prize.CounterId];
  if (isNew) {
    co_await shown.Play();  // counts up from 0
  } else {
    co_await shown.AddToCounter(prize.Value);
  }
}

// Each prize is an amount of some counter, such as 5 energy. Prepares a place in the list of prizes for a counter that
// isn't there yet. The place stays hidden for now.
Awaiter<> CumulativeChoiceCardView::PopNewReward(Shared::CounterValue prize) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(prize.CounterId, IconSizeType::Large);
  const int usedPlaces = static_cast<int>(_rewardsView.size());
  const Ref<CumulativeRewardUIComponent> place = CheckedAt(PrizeList().Rewards, usedPlaces);
  place->Init(icon, prize.Value);
  _rewardsView[prize.CounterId] = place;
}

Awaiter<> CumulativeChoiceCardView::EmitResources(Shared::CounterValue prize, int cardIndex) {
  const Ref<Engine::Sprite> icon = co_await LoadCounterIcon(prize.CounterId, IconSizeType::Medium);
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!icon || !camera) co_return;

  // The list may have changed in this frame, and the target's position is read below.
  const Ref<CumulativeRewardUIComponent> target = _rewardsView[prize.CounterId];
  Engine::Layout::RebuildNow(Engine::Rectangle::Of(PrizeList().Layout->Owner()));

  const auto count = static_cast<int>(std::clamp<std::int64_t>(prize.Value, 0, Instance().MaxParticles));
  _particles.SpawnBurstResource(*camera, icon, Deck().Card(cardIndex).Owner(), target->Owner(), count, [target] {
    if (target) target->PlayHit();
  });
}

Awaiter<> CumulativeChoiceCardView::PlayFail() {
  PrizeList().Hint->SetActive(false);
  Forget(Instance().LeaveButton->Hide());
  co_await PrizeList().PlayFail();
  LetCardClose();  // by a touch, or when the time is up
}

// Closes the screen. `deckClip` puts the cards away. `hasLeft` is true if the player has pressed the button to leave. A
// touch and the end of the countdown may both call Finish.
Awaiter<> CumulativeChoiceCardView::Finish(std::string deckClip, bool hasLeft) {
  if (_isFinishing) co_return;
  _isFinishing = true;
  Countdown().Stop();
  co_await Instance().Play({deckClip, Instance().CardsUIHideClip});
  Forget(ViewModel().Finish(hasLeft));
}

}  // namespace Zendrik::Game
