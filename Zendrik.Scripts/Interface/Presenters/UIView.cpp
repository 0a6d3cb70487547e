/*
 * Switches a view's object on and off, and reports this through a completion. The animated view
 * also sets the state of TrophyAnimation, and leaves the switching itself to the base class.
 */
#include "Zendrik.Scripts/Interface/Presenters/UIView.h"

#include "Orvane.DataBinding/States/StateElement.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<UIView, AnimatedUIView, UIViewInstanceComponent> classes;

}  // namespace

// The completion is called even if the view is already destroyed, so a caller that waits for it
// can still go on.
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

void AnimatedUIView::Hide(bool useAnimation, Completion completion) {
  if (useAnimation) TrophyAnimation->SetState(static_cast<int>(AnimationState::Hide));  // starts the animation
  // Without a completion nobody would switch the view off later, so that case goes on to the base
  // class.
  if (useAnimation && completion) return completion();          // the caller switches the view off later
  UIView::Hide(/*useAnimation=*/false, std::move(completion));  // switches the view off
}

void AnimatedUIView::DeclareFields(Framework::Fields<AnimatedUIView> fields) {
  UIView::DeclareFields(fields);
  fields("TrophyAnimation", &AnimatedUIView::TrophyAnimation);
}

}  // namespace Zendrik::Game
