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
  if (!useAnimation) return UIView::Hide(/*useAnimation=*/false, std::move(completion));
  TrophyAnimation->SetState(static_cast<int>(AnimationState::Hide));  // starts the animation

  // The animation can only be seen while the view is switched on. So UIView::Hide, which switches the view off, must
  // not be called yet. Whoever has passed a completion does this later. Without one, nobody would, so do it here.
  if (completion) {
    completion();
  } else {
    UIView::Hide(/*useAnimation=*/false);
  }
}

void AnimatedUIView::DeclareFields(Framework::Fields<AnimatedUIView> fields) {
  UIView::DeclareFields(fields);
  fields("TrophyAnimation", &AnimatedUIView::TrophyAnimation);
}

}  // namespace Zendrik::Game
