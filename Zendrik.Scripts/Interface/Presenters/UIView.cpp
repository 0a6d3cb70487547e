#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

#include "Orvane.DataBinding/States/StateElement.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UIView, AnimatedUIView, UIViewInstanceComponent> classes;

}  // namespace

void UIView::Show(bool, Completion completion) {
  if (!IsDestroyed()) Owner().SetActive(true);
  if (completion) completion();
}

void UIView::Hide(bool, Completion completion) {
  if (!IsDestroyed()) Owner().SetActive(false);
  if (completion) completion();
}

void AnimatedUIView::Show(bool useAnimation, Completion completion) {
  UIView::Show(/*useAnimation=*/false, std::move(completion));
  if (useAnimation) TrophyAnimation->SetState(static_cast<int>(AnimationState::Show));
}

// Hides the view. If there are both an animation and a completion, the view stays switched on, so that the animation
// can be seen. The completion, which is called at once, has to see to it that the view is switched off later. In all
// other cases, the view is switched off here.
void AnimatedUIView::Hide(bool useAnimation, Completion completion) {
  if (useAnimation) TrophyAnimation->SetState(static_cast<int>(AnimationState::Hide));  // starts the animation
  if (useAnimation && completion) {
    completion();
  } else {
    UIView::Hide(/*useAnimation=*/false, std::move(completion));
  }
}

void AnimatedUIView::DeclareFields(Framework::Fields<AnimatedUIView> fields) {
  UIView::DeclareFields(fields);
  fields("TrophyAnimation", &AnimatedUIView::TrophyAnimation);
}

}  // namespace Zendrik::Game
