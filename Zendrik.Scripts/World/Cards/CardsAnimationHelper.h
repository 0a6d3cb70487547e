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

  // The first two return true as soon as the next card may start to come, or to go. The third one returns true when the
  // card is completely hidden. A card that plays no clip has to return true at once. Otherwise the row never ends.
  virtual bool IsDoneAnimationShowAction() const = 0;
  virtual bool IsDoneAnimationHideAction() const = 0;
  virtual bool IsDoneAnimationHideEndAction() const = 0;

  virtual void ShowCard(bool useAnimation) = 0;
  virtual void HideCard(bool useAnimation) = 0;
  // Called before and after the whole row is hidden. In between, the card must not react to clicks.
  virtual void PrepareForSequenceHide() = 0;
  virtual void FinishSequenceHide() = 0;
};

// Both functions add scenarios to the sequence, which show or hide the cards and then call `finishCallback`. The cards
// must exist until these scenarios have finished. If there are no cards, the callback is called at once.
namespace CardsAnimationHelper {

void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {});
void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {},
          bool useAnimation = true);

}  // namespace CardsAnimationHelper
}  // namespace Zendrik::Game
