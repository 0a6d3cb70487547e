#pragma once

#include <functional>
#include <vector>

// Shows and hides a row of cards, one after the other. Each card has a clip for that, and the next card starts at a
// certain moment of this clip, which the card itself knows.
namespace Zendrik::Game {

class SequenceScenario;

// A card that can come and go as part of a row, one after the other.
class ICard {
 public:
  virtual ~ICard() = default;

  // IsDoneAnimationShowAction returns true as soon as the next card may start to appear, and IsDoneAnimationHideAction
  // as soon as the next card may start to disappear. IsDoneAnimationHideEndAction returns true when this card is
  // completely hidden. A card that plays no clip has to return true at once, because the row waits for it.
  virtual bool IsDoneAnimationShowAction() const = 0;
  virtual bool IsDoneAnimationHideAction() const = 0;
  virtual bool IsDoneAnimationHideEndAction() const = 0;

  virtual void ShowCard(bool useAnimation) = 0;
  virtual void HideCard(bool useAnimation) = 0;
  // Called before and after the whole row is hidden. In between, the card must not react to clicks.
  virtual void PrepareForSequenceHide() = 0;
  virtual void FinishSequenceHide() = 0;
};

// Show adds scenarios to the sequence that show the cards, and Hide adds scenarios that hide the cards. At the end they
// call `finishCallback`. The cards must exist until these scenarios have finished. If there are no cards, the callback
// is called at once.
namespace CardsAnimationHelper {

void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {});
void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {},
          bool useAnimation = true);

}  // namespace CardsAnimationHelper
}  // namespace Zendrik::Game
