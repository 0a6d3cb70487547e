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

// Hides the view. The completion is always called at once, and not at the end of the animation.
void AnimatedUIView::Hide(bool useAnimation, Completion completion) {
  if (useAnimation) TrophyAnimation->SetState(static_cast<int>(AnimationState::Hide));  // starts the animation

  // The animation can only be seen while the view is switched on. So if there is a completion, leave the view on:
  // whoever has passed the completion switches the view off later.
  const bool staysOn = useAnimation && completion;
  if (staysOn) {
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
