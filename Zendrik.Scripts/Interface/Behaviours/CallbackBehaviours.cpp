// Behaviours that tell the model of a screen what the player does. A behaviour is a component that joins a widget, such
// as a button, to a member of the model. Here, this member is a command, and NotifyObservers raises it. JSON files put
// these components on objects, and no other code uses them.

#include "Engine/Interface/Button.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Zendrik.Scripts/Interface/Animations/ClipEvents.h"

namespace Zendrik::Game {
namespace {

using DataBinding::CallbackBehaviour;
using DataBinding::WithWidget;
using Framework::On;

// When the button is clicked, raises the command of the model with the number Value.
class IntCallbackBehaviour : public WithWidget<CallbackBehaviour<int>, Engine::Button> {
 public:
  int Value = 0;

  void OnCreated() override { _heard = Widget().Clicked.Listen(On<&IntCallbackBehaviour::Raise>(this)); }
  static constexpr Framework::MembersAfter<WithWidget, &IntCallbackBehaviour::Value> DeclareFields{};

 private:
  void Raise() { NotifyObservers(Value); }

  Framework::Subscription _heard;
};

// When the object is clicked, raises the command of the model with the object's index among its siblings.
struct OnPointerClickCallback : CallbackBehaviour<int>, Engine::IPointerClickHandler {
  void OnPointerClick(Engine::PointerEvent&) override { NotifyObservers(static_cast<int>(Owner().SiblingIndex())); }
};

// The next two behaviours are on the same object, and compute one value of the model from another by a curve.
// AnimationCurveViewBehaviour gets the first value, and reads the curve at this value. AnimationCurveCallbackBehaviour
// raises its command with the result.
struct AnimationCurveViewBehaviour : DataBinding::ViewBehaviour<float> {
  Engine::Curve Curve;
  Framework::Event<const float&> OnEvaluate;

  void UpdateValue(const float& value) override { OnEvaluate.Raise(Curve.At(value)); }
  static constexpr Framework::MembersAfter<BindingBehaviour, &AnimationCurveViewBehaviour::Curve> DeclareFields{};
};
class AnimationCurveCallbackBehaviour : public WithWidget<CallbackBehaviour<float>, AnimationCurveViewBehaviour> {
 public:
  void OnCreated() override {
    _heard = Widget().OnEvaluate.Listen(On<&AnimationCurveCallbackBehaviour::NotifyObservers>(this));
  }

 private:
  Framework::Subscription _heard;
};

// Raises the command of the model when an animation clip sends the event with this index (Animations/ClipEvents.h).
class AnimationTransmitterCallbackBehaviour
    : public WithWidget<CallbackBehaviour<Engine::Ref<ClipEventSO>>, ClipEventTransmitter> {
 public:
  int Index = 0;

  void OnCreated() override {
    _heard = Widget().Subscribe(Index, On<&AnimationTransmitterCallbackBehaviour::Raise>(this));
  }
  static constexpr Framework::MembersAfter<WithWidget, &AnimationTransmitterCallbackBehaviour::Index> DeclareFields{};

 private:
  void Raise(ClipEventSO& clipEvent) { NotifyObservers(clipEvent); }

  Framework::Subscription _heard;
};

// Each of the next two behaviours has a method that animation clips can call. This method raises the command of the
// model.
struct AnimationEndCallbackBehaviour : CallbackBehaviour<> {
  void OnEndAnimationCallback() { NotifyObservers(); }
  static void DeclareMethods(Engine::Methods<AnimationEndCallbackBehaviour> methods) {
    methods("OnEndAnimationCallback", &AnimationEndCallbackBehaviour::OnEndAnimationCallback);
  }
};
struct AnimationEventBehaviour : CallbackBehaviour<> {
  void AnimationEvent() { NotifyObservers(); }
  static void DeclareMethods(Engine::Methods<AnimationEventBehaviour> methods) {
    methods("AnimationEvent", &AnimationEventBehaviour::AnimationEvent);
  }
};

// Raises the command of the model whenever the label's text has been translated.
class OnModifyLocalizationCallbackBehaviour : public WithWidget<CallbackBehaviour<>, Engine::Localize> {
 public:
  void OnCreated() override {
    _heard = Widget().Localized.Listen(On<&OnModifyLocalizationCallbackBehaviour::NotifyObservers>(this));
  }

 private:
  Framework::Subscription _heard;
};

const Engine::Register<IntCallbackBehaviour, OnPointerClickCallback, AnimationCurveViewBehaviour,
                       AnimationCurveCallbackBehaviour, AnimationTransmitterCallbackBehaviour,
                       AnimationEndCallbackBehaviour, AnimationEventBehaviour, OnModifyLocalizationCallbackBehaviour>
    classes;

}  // namespace
}  // namespace Zendrik::Game
