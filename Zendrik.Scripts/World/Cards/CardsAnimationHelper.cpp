#include "Zendrik.Scripts/World/Cards/CardsAnimationHelper.h"

#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game::CardsAnimationHelper {

void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback) {
  if (cards.empty()) return finishCallback ? finishCallback() : void();
  for (ICard* card : cards) {
    sequence.Enqueue<ActionScenario>([card] { card->ShowCard(true); }, true);
    sequence.Enqueue<CustomScenario>([card] { return card->IsDoneAnimationShowAction(); }, true);
  }
  sequence.Enqueue<ActionScenario>(std::move(finishCallback), true);
}

void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback,
          bool useAnimation) {
  if (cards.empty()) return finishCallback ? finishCallback() : void();
  for (ICard* card : cards) {
    card->PrepareForSequenceHide();
    sequence.Enqueue<ActionScenario>([=] { card->HideCard(useAnimation); }, true);
    sequence.Enqueue<CustomScenario>([card] { return card->IsDoneAnimationHideAction(); }, true);
  }
  sequence.Enqueue<CustomScenario>([last = cards.back()] { return last->IsDoneAnimationHideEndAction(); }, true);
  sequence.Enqueue<ActionScenario>(
      [=] {
        if (finishCallback) finishCallback();
        for (ICard* card : cards) card->FinishSequenceHide();
      },
      true);
  sequence.Enqueue<SkipFrameScenario>();
}

}  // namespace Zendrik::Game::CardsAnimationHelper
