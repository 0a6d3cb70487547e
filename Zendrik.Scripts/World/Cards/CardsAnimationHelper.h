#pragma once

#include <functional>
#include <vector>

// Shows and hides a row of cards, one after the other. Each card plays an animation, and tells when the next card may
// begin.
namespace Zendrik::Game {

class SequenceScenario;

// A card that can be shown and hidden as part of a row.
class ICard {
 public:
  virtual ~ICard() = default;

  // A row shows or hides its cards one after the other. It asks each card how far its animation is:
  //
  //   IsDoneAnimationShowAction      Can the next card start to appear?
  //   IsDoneAnimationHideAction      Can the next card start to disappear?
  //   IsDoneAnimationHideEndAction   Is this card completely hidden?
  //
  // The row waits until the answer is true. So a card without an animation has to return true at once.
  virtual bool IsDoneAnimationShowAction() const = 0;
  virtual bool IsDoneAnimationHideAction() const = 0;
  virtual bool IsDoneAnimationHideEndAction() const = 0;

  virtual void ShowCard(bool useAnimation) = 0;
  virtual void HideCard(bool useAnimation) = 0;
  // Called before and after the whole row is hidden. In between, the card must not react to clicks.
  virtual void PrepareForSequenceHide() = 0;
  virtual void FinishSequenceHide() = 0;
};

// Show and Hide add scenarios to the sequence. These show or hide the cards one after the other, and then call
// `finishCallback`. The cards must exist until then. If there are no cards, the callback is called at once.
namespace CardsAnimationHelper {

void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {});
void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {},
          bool useAnimation = true);

}  // namespace CardsAnimationHelper
}  // namespace Zendrik::Game
