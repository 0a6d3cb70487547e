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

// Hides the view, and calls the completion at once. If there are both an animation and a completion, the view stays
// switched on, so that the animation can be seen. The caller has to switch it off after that.
void AnimatedUIView::Hide(bool useAnimation, Completion completion) {
  if (useAnimation) TrophyAnimation->SetState(static_cast<int>(AnimationState::Hide));  // starts the animation
  if (useAnimation && completion) return completion();
  UIView::Hide(/*useAnimation=*/false, std::move(completion));  // switches the view off
}

void AnimatedUIView::DeclareFields(Framework::Fields<AnimatedUIView> fields) {
  UIView::DeclareFields(fields);
  fields("TrophyAnimation", &AnimatedUIView::TrophyAnimation);
}

}  // namespace Zendrik::Game
