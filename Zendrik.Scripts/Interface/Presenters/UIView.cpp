#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Interface/Animations/ViewAnimation.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UIView, AnimatedUIView, UIViewInstanceComponent> classes;

}  // namespace

void UIView::Show(bool, Completion completion) {
  if (!IsDestroyed()) ViewAnimationBase::SwitchOn(Owner());
  if (completion) completion();
}

void UIView::Hide(bool useAnimation, Completion completion) {
  if (!IsDestroyed()) ViewAnimationBase::SwitchOff(Owner(), useAnimation);
  if (completion) completion();
}

void AnimatedUIView::Show(bool useAnimation, Completion completion) {
  UIView::Show(false, std::move(completion));
  if (useAnimation) TrophyAnimation->SetState(static_cast<int>(AnimationState::Show));
}

void AnimatedUIView::Hide(bool useAnimation, Completion completion) {
  if (useAnimation) TrophyAnimation->SetState(static_cast<int>(AnimationState::Hide));
  if (useAnimation && completion) return completion();
  UIView::Hide(false, std::move(completion));
}

void AnimatedUIView::DeclareFields(Framework::Fields<AnimatedUIView> fields) {
  UIView::DeclareFields(fields);
  fields("TrophyAnimation", &AnimatedUIView::TrophyAnimation);
}

}  // namespace Zendrik::Game
