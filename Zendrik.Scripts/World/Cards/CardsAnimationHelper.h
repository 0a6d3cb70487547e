#pragma once

#include <functional>
#include <vector>

// A row of cards that come and go one after the other: each starts at a marked moment of the clip of the one before.
namespace Zendrik::Game {

class SequenceScenario;

class ICard {
 public:
  virtual ~ICard() = default;

  // Whether its clip has passed the moment at which the next card starts. A card that is shown or hidden at once, or
  // can't play, has to say yes, or its row never ends.
  virtual bool IsDoneAnimationShowAction() const = 0;
  virtual bool IsDoneAnimationHideAction() const = 0;
  virtual bool IsDoneAnimationHideEndAction() const = 0;

  virtual void ShowCard(bool useAnimation) = 0;
  virtual void HideCard(bool useAnimation) = 0;
  // Between these two it takes no clicks.
  virtual void PrepareForSequenceHide() = 0;
  virtual void FinishSequenceHide() = 0;
};

// The cards have to outlive what is added to the sequence. Without cards, the callback is called at once.
namespace CardsAnimationHelper {

void Show(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {});
void Hide(SequenceScenario& sequence, const std::vector<ICard*>& cards, std::function<void()> finishCallback = {},
          bool useAnimation = true);

}  // namespace CardsAnimationHelper
}  // namespace Zendrik::Game
