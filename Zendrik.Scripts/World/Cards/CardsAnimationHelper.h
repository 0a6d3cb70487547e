#pragma once

#include <functional>
#include <vector>

// Shows and hides a row of cards, one after the other. Each card plays an animation, and tells when the next card may
// begin.
namespace Zendrik::Game {

class SequenceScenario;

class ICard {
 public:
  virtual ~ICard() = default;

  // A row asks each card how far its animation is:
  //
  //   IsDoneAnimationShowAction      Can the next card start to appear?
  //   IsDoneAnimationHideAction      Can the next card start to disappear?
  //   IsDoneAnimationHideEndAction   Is this card completely hidden?
  //
  // A card without an animation has to return true at once.
  virtual bool IsDoneAnimationShowAction() const = 0;
  virtual bool IsDoneAnimationHideAction() const = 0;
  virtual bool IsDoneAnimationHideEndAction() const = 0;

  virtual void ShowCard(bool useAnimation) = 0;
  virtual void HideCard(bool useAnimation) = 0;
  // Called before and after the whole row is hidden. In between, the card must not react to clicks.
  virtual void PrepareForSequenceHide() = 0;
  virtual void FinishSequenceHide() = 0;
};

// Show and Hide add scenarios to the sequence. The cards must exist until `finishCallback` is called.
namespace CardsAnimationHelper {

void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {});
void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {},
          bool useAnimation = true);

}  // namespace CardsAnimationHelper
}  // namespace Zendrik::Game
