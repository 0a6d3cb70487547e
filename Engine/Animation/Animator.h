#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "Engine/Animation/Animation.h"
#include "Engine/Animation/AnimatorController.h"

// Moves a body by the state machines of a controller: "Animator": "ZombieMoves". A body is rigid pieces on named bones.
// It begins anew, with no parameters set, whenever its object has been switched off.
namespace Engine {

class Animator : public Component {
 public:
  float Speed = 1;

  Animator();
  ~Animator() override;

  AnimatorController* Controller() const { return _controller.Get(); }
  // Its states begin anew; parameters and the behaviours that both controllers share stay.
  void SetController(AnimatorController* controller);

  // A parameter that was never set is 0.
  float GetFloat(std::string_view name) const;
  int GetInteger(std::string_view name) const { return Framework::ToInteger<int>(GetFloat(name)); }
  bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }
  void SetFloat(std::string_view name, float value) { Set(name, {value, false}); }
  // One step of so many seconds towards the value.
  void SetFloat(std::string_view name, float value, float dampingSeconds, float seconds);
  void SetInteger(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
  void SetBool(std::string_view name, bool value) { SetFloat(name, value); }
  // Set until a transition has used it.
  void SetTrigger(std::string_view name) { Set(name, {1, true}); }
  void ResetTrigger(std::string_view name) { Set(name, {0, true}); }

  // -1 without such a layer; one that is not there plays nothing.
  int LayerIndex(std::string_view name) const;
  void SetLayerWeight(int layer, float weight);
  AnimatorStateInfo CurrentState(int layer = 0);
  // The one that is being faded to; without a name when there is none.
  AnimatorStateInfo NextState(int layer = 0);
  bool IsInTransition(int layer = 0) { return !NextState(layer).Name.empty(); }
  // From 0 to 1.
  float TransitionTime(int layer = 0);

  // Goes to a state at once. False when the layer has none of the name.
  bool Play(std::string_view state, int layer = 0, float normalizedTime = 0);
  // What a frame does.
  void Advance(float seconds);
  // Back to the rest pose and the first states, without parameters. Bones are looked up anew.
  void Rebind();

  // Null without one.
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
    float NormalizedTime = 0;
    bool IsEntered = false;
  };
  struct Layer {
    float Weight = 1;
    Playing Current, Next;
    float Fade = 0, FadeSeconds = 0;
  };
  struct Mix {
    const AnimationClip *First = nullptr, *Second = nullptr;
    float Share = 0;   // of the second
    float Length = 0;  // at full speed
    const AnimationClip* Heavier() const { return Share > 0.5f ? Second : First; }
  };
  // A call of the behaviours that is due.
  struct Notice {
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
  bool Take(const std::vector<AnimatorController::Term>& terms);
  void Begin(int layer, std::string_view state, float fadeSeconds, float normalizedTime);
  void StartTransition(int layer);
  void EndTransition(int layer);
  void Advance(int layer, Playing& playing, float seconds, float weight, DueEvents& events);
  void Note(decltype(Notice::Hook) hook, const Playing& playing, int layer);
  void AdvanceFrame();

  Ref<AnimatorController> _controller;
  std::map<std::string, Parameter, std::less<>> _parameters;
  std::vector<Layer> _layers;
  std::map<std::uint64_t, std::unique_ptr<StateBehaviour>> _behaviours;  // by the instance id of the authored one
  std::vector<Notice> _notices;
  std::unique_ptr<Pose> _pose;
  Framework::Subscription _frames;
};

}  // namespace Engine
