#pragma once

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

namespace DataBinding {
class StateElementBase;
}

namespace Zendrik::Game {

// The component on the root of a presenter's view. Each screen derives a class of its own from UIView, with a reference
// to each part of the view that the presenter uses.
class UIView : public UIWindowComponent {
 public:
  // Show switches the object on, and Hide switches it off. Both then call `completion`. Derived classes can play an
  // animation first.
  virtual void Show(bool useAnimation, Completion completion = {});
  virtual void Hide(bool useAnimation, Completion completion = {});
};

// A view with two animations, one for showing it and one for hiding it. They start when TrophyAnimation is switched to
// the state Show or Hide.
class AnimatedUIView : public UIView {
 public:
  enum class AnimationState { Show, Hide };

  Ref<DataBinding::StateElementBase> TrophyAnimation;

  void Show(bool useAnimation, Completion completion = {}) override;
  // Hides the view, and calls `completion` at once. If there are both an animation and a completion, the view stays
  // switched on, so that the animation can be seen. The caller has to switch it off after that.
  void Hide(bool useAnimation, Completion completion = {}) override;

  static void DeclareFields(Framework::Fields<AnimatedUIView> fields);
};

// Usually, the UIView of a template is on its root. If it is on an object inside instead, this component is on the
// root, and refers to it.
struct UIViewInstanceComponent : Engine::Component {
  Ref<UIView> View;

  static constexpr Members<&UIViewInstanceComponent::View> DeclareFields;
};

}  // namespace Zendrik::Game
