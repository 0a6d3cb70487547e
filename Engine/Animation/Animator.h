#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Engine/Animation/Animation.h"
#include "Engine/Animation/AnimatorController.h"

// Moves a character as an AnimatorController says: "Animator": "ZombieMoves". The objects inside the character are
// called its bones. If the character's object is switched off and on again, the animator begins in its first states,
// and no parameters are set.
namespace Engine {

class Animator : public Component {
 public:
  float Speed = 1;

  Animator();
  ~Animator() override;

  AnimatorController* Controller() const { return _controller.Get(); }
  // The new controller begins in its first states. Parameters keep their values.
  void SetController(AnimatorController* controller);

  // Parameters decide which states are played; see AnimatorController.h. A parameter that was never set is 0.
  float GetFloat(std::string_view name) const;
  int GetInteger(std::string_view name) const { return Framework::ToInteger<int>(GetFloat(name)); }
  bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
  void SetFloat(std::string_view name, float value) { Set(name, {value, false}); }
  // Moves the parameter gradually towards the value. Call this in each frame, with the length of the frame as
  // `seconds`.
  void SetFloat(std::string_view name, float value, float dampingSeconds, float seconds);
  void SetInteger(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
  void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
  // A trigger is a parameter that is 1 until a transition has used it, and then 0 again.
  void SetTrigger(std::string_view name) { Set(name, {1, true}); }
  void ResetTrigger(std::string_view name) { Set(name, {0, true}); }

  // Returns -1 if there is no such layer. You can pass -1 to the functions below, which then do nothing.
  int LayerIndex(std::string_view name) const;
  void SetLayerWeight(int layer, float weight);
  // During a transition, this is still the old state.
  AnimatorStateInfo CurrentState(int layer = 0);
  AnimatorStateInfo NextState(int layer = 0);
  bool IsInTransition(int layer = 0) { return !NextState(layer).Name.empty(); }
  // How much of the transition has passed, from 0 to 1.
  float TransitionTime(int layer = 0);

  // Changes to a state without a transition.
  bool Play(std::string_view state, int layer = 0, float normalizedTime = 0);
  // The animator calls this by itself in each frame.
  void Advance(float seconds);
  // Begins from the start: in the first states, without parameters, and with all bones where they were before any
  // animation. The bones are looked up again, so call this after objects in the character were replaced.
  void Rebind();

  Object* Bone(std::string_view name) const;
  template <class T>
  std::vector<T*> Behaviours() {
    std::vector<T*> found;
    for (StateBehaviour* behaviour : AllBehaviours()) {
      if (T* const fitting = dynamic_cast<T*>(behaviour)) found.push_back(fitting);
    }
    return found;
  }

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Animator> fields);

 private:
  struct Parameter {
    float Value = 0;
    bool IsTrigger = false;
  };
  struct Playing {
    const std::pair<std::string, AnimatorController::State>* State = nullptr;
    float NormalizedTime = 0;  // how often the clip has played, as in AnimatorStateInfo
    bool IsEntered = false;    // true once OnStateEnter is due or was called
  };
  // During a transition, `Next` is the state to which it leads, and `Fade` goes from 0 to 1.
  struct Layer {
    float Weight = 1;
    Playing Current, Next;
    float Fade = 0, FadeSeconds = 0;
  };
  // The clip that a state plays, or two that it mixes.
  struct Mix {
    const AnimationClip *First = nullptr, *Second = nullptr;
    float Share = 0;   // how much the second clip counts, from 0 to 1
    float Length = 0;  // in seconds, at normal speed
    const AnimationClip* Heavier() const { return Share > 0.5f ? Second : First; }
  };
  // A call that the state's behaviours get at the end of the frame, such as OnStateEnter.
  struct BehaviourCall {
    void (StateBehaviour::*Hook)(Animator&, const AnimatorStateInfo&, int);
    const AnimatorController::State* State;
    AnimatorStateInfo Info;
    int Layer;
  };

  void Set(std::string_view name, Parameter parameter);
  Layer* LayerAt(int index);
  std::vector<StateBehaviour*> AllBehaviours();
  StateBehaviour& OwnCopy(const StateBehaviour& authored);
  Mix MixOf(const AnimatorController::State& state) const;
  float SpeedOf(const AnimatorController::State& state) const;
  AnimatorStateInfo InfoOf(const Playing& playing) const;
  bool TakeIfTrue(const std::vector<AnimatorController::Term>& terms);
  void BeginTransition(int layer, std::string_view state, float fadeSeconds, float normalizedTime);
  void TryTransitions(int layer);
  bool TryTransition(int layer, std::size_t transitionIndex, const Playing& state);
  void EndTransition(int layer);
  void Advance(int layer, Playing& playing, float seconds, float weight, DueEvents& events);
  void CallLater(decltype(BehaviourCall::Hook) hook, const Playing& playing, int layer);
  void CallBehaviours(const BehaviourCall& call, const Ref<AnimatorController>& controller);
  void AdvanceFrame();

  Ref<AnimatorController> _controller;
  std::map<std::string, Parameter, std::less<>> _parameters;
  std::vector<Layer> _layers;
  std::map<std::uint64_t, std::unique_ptr<StateBehaviour>> _behaviours;  // by the instance id of the original
  std::vector<BehaviourCall> _dueCalls;
  std::unique_ptr<Pose> _pose;
  Framework::Subscription _frames;
};

}  // namespace Engine
