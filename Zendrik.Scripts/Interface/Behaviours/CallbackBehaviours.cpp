// Behaviours that tell the model of a screen what the player does. A behaviour is a component that joins a widget, such
// as a button, to a member of the model. Here, this member is a command: an event to which the screen's code listens.
// NotifyObservers raises it. JSON files can put these components on objects, and no other code uses them.

#include "Engine/Interface/Button.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Zendrik.Scripts/Interface/Animations/ClipEvents.h"

namespace Zendrik::Game {
namespace {

using DataBinding::CallbackBehaviour;
using DataBinding::WithWidget;
using Framework::On;

// Value is a number that the JSON file gives the button.
class IntCallbackBehaviour : public WithWidget<CallbackBehaviour<int>, Engine::Button> {
 public:
  int Value = 0;

  void OnCreated() override { _heard = Widget().Clicked.Listen(On<&IntCallbackBehaviour::Raise>(this)); }
  static constexpr Framework::MembersAfter<WithWidget, &IntCallbackBehaviour::Value> DeclareFields{};

 private:
  void Raise() { NotifyObservers(Value); }

  Framework::Subscription _heard;
};

struct OnPointerClickCallback : CallbackBehaviour<int>, Engine::IPointerClickHandler {
  void OnPointerClick(Engine::PointerEvent&) override { NotifyObservers(static_cast<int>(Owner().SiblingIndex())); }
};

// Turns one number of the screen's model into another by a curve. The second behaviour passes the result back to the
// model.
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

// Index is the number that the JSON files give to a moment of an animation clip, for example when a hammer hits.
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

// Animation clips call the methods of these two behaviours, for example at their end.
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
