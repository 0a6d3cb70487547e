#pragma once

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

namespace DataBinding {
class StateElementBase;
}

namespace Zendrik::Game {

// The base of classes with a reference to each part of a view that its presenter uses.
class UIView : public UIWindowComponent {
 public:
  // Derived classes can play an animation before they call `completion`.
  virtual void Show(bool useAnimation, Completion completion = {});
  virtual void Hide(bool useAnimation, Completion completion = {});
};

// The animations start when TrophyAnimation is switched to the state Show or Hide.
class AnimatedUIView : public UIView {
 public:
  enum class AnimationState { Show, Hide };

  Ref<DataBinding::StateElementBase> TrophyAnimation;

  void Show(bool useAnimation, Completion completion = {}) override;
  // If there are both an animation and a completion, the view stays switched on, so that the animation can be seen. The
  // caller has to switch it off after that.
  void Hide(bool useAnimation, Completion completion = {}) override;

  static void DeclareFields(Framework::Fields<AnimatedUIView> fields);
};

// If the UIView of a template isn't on its root, this component can be there, and refer to it.
struct UIViewInstanceComponent : Engine::Component {
  Ref<UIView> View;

  static constexpr Members<&UIViewInstanceComponent::View> DeclareFields;
};

}  // namespace Zendrik::Game
