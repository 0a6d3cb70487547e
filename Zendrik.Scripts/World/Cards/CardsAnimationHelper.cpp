#include "Zendrik.Scripts/World/Cards/CardsAnimationHelper.h"

#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game::CardsAnimationHelper {
namespace {

constexpr bool NeedWait = true;  // the game waits until the row has come or gone

}  // namespace

// Adds scenarios that show the cards one after the other, and then call `finishCallback`.
void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback) {
  if (cards.empty()) {
    if (finishCallback) finishCallback();
    return;
  }

  // An ActionScenario calls its function once. A CustomScenario waits until its function returns true.
  for (ICard* card : cards) {
    sequence.Enqueue<ActionScenario>([card] { card->ShowCard(/*useAnimation=*/true); }, NeedWait);
    sequence.Enqueue<CustomScenario>([card] { return card->IsDoneAnimationShowAction(); }, NeedWait);
  }
  sequence.Enqueue<ActionScenario>(std::move(finishCallback), NeedWait);
}

// Adds scenarios that hide the cards one after the other, and then call `finishCallback`.
void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback,
          bool useAnimation) {
  if (cards.empty()) {
    if (finishCallback) finishCallback();
    return;
  }

  // Each card starts to hide when the one before it has got far enough.
  for (ICard* card : cards) {
    card->PrepareForSequenceHide();
    sequence.Enqueue<ActionScenario>([=] { card->HideCard(useAnimation); }, NeedWait);
    sequence.Enqueue<CustomScenario>([card] { return card->IsDoneAnimationHideAction(); }, NeedWait);
  }

  // When the last card is completely hidden, the row is done.
  sequence.Enqueue<CustomScenario>([last = cards.back()] { return last->IsDoneAnimationHideEndAction(); }, NeedWait);
  sequence.Enqueue<ActionScenario>(
      [=] {
        if (finishCallback) finishCallback();
        for (ICard* card : cards) card->FinishSequenceHide();
      },
      NeedWait);
  sequence.Enqueue<SkipFrameScenario>();  // whatever follows in the sequence begins one frame later
}

}  // namespace Zendrik::Game::CardsAnimationHelper
