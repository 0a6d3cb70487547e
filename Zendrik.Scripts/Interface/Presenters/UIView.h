#pragma once

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

namespace DataBinding {
class StateElementBase;
}

namespace Zendrik::Game {

// What a presenter drives. A screen's view derives from it and names its parts.
class UIView : public UIWindowComponent {
 public:
  // These switch the object, and complete at once.
  virtual void Show(bool useAnimation, Completion completion = {});
  virtual void Hide(bool useAnimation, Completion completion = {});
};

class AnimatedUIView : public UIView {
 public:
  enum class AnimationState { Show, Hide };

  Ref<DataBinding::StateElementBase> TrophyAnimation;

  void Show(bool useAnimation, Completion completion = {}) override;
  // With an animation and a completion the object stays on: the caller switches it off.
  void Hide(bool useAnimation, Completion completion = {}) override;

  static void DeclareFields(Framework::Fields<AnimatedUIView> fields);
};

// On a template whose view lies further down.
struct UIViewInstanceComponent : Engine::Component {
  Ref<UIView> View;

  static constexpr Members<&UIViewInstanceComponent::View> DeclareFields;
};

}  // namespace Zendrik::Game
