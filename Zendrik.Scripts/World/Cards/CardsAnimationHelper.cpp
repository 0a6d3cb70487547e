#include "Zendrik.Scripts/World/Cards/CardsAnimationHelper.h"

#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game::CardsAnimationHelper {
namespace {

constexpr bool GameWaits = true;  // the game waits until the scenario has finished

}  // namespace

void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback) {
  if (cards.empty()) {
    if (finishCallback) finishCallback();
    return;
  }

  // The second scenario of each card waits until the next card may appear.
  for (ICard* card : cards) {
    sequence.Enqueue<ActionScenario>([card] { card->ShowCard(/*useAnimation=*/true); }, GameWaits);
    sequence.Enqueue<CustomScenario>([card] { return card->IsDoneAnimationShowAction(); }, GameWaits);
  }
  sequence.Enqueue<ActionScenario>(std::move(finishCallback), GameWaits);  // does nothing if there is no callback
}

// Hides the cards one after the other.
void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback,
          bool useAnimation) {
  if (cards.empty()) {
    if (finishCallback) finishCallback();
    return;
  }

  // The second scenario of each card waits until the next card may follow.
  for (ICard* card : cards) {
    card->PrepareForSequenceHide();  // the card doesn't react to clicks any more, until FinishSequenceHide
    sequence.Enqueue<ActionScenario>([=] { card->HideCard(useAnimation); }, GameWaits);
    sequence.Enqueue<CustomScenario>([card] { return card->IsDoneAnimationHideAction(); }, GameWaits);
  }

  // Then wait until the last card is completely hidden.
  sequence.Enqueue<CustomScenario>([last = cards.back()] { return last->IsDoneAnimationHideEndAction(); }, GameWaits);
  sequence.Enqueue<ActionScenario>(
      [=] {
        if (finishCallback) finishCallback();
        for (ICard* card : cards) card->FinishSequenceHide();
      },
      GameWaits);
  sequence.Enqueue<SkipFrameScenario>();  // whatever follows in the sequence begins one frame later
}

}  // namespace Zendrik::Game::CardsAnimationHelper
