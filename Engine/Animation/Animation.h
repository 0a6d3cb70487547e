#pragma once

#include <list>
#include <memory>
#include <string>
#include <string_view>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Events/Event.h"

// Plays the clips of an object. Each goes by the name that code asks for, whatever the asset is called:
//
//   "Animation": { "Clips": { "Show": "PopIn", "Hide": { "Length": 0.3 } }, "Default": "Show" }
//   "Animation": { "Clip": "Spin", "PlaysAutomatically": true }
//
// Clips advance only while the component is active in the scene, and stop when it ceases to be.
namespace Engine {

class Pose;

struct ClipState {
  std::string Name;
  Ref<AnimationClip> Clip;
  bool Loops = false;
  float Speed = 1;  // backwards below 0
  float Time = 0;   // back at 0 once it is stopped or has ended
  float Weight = 0;
  bool IsPlaying = false;
  float TargetWeight = 0, WeightSpeed = 0;

  float Length() const { return Clip ? Clip->Length : 0; }
  // From 0 to 1, and on from there in a loop.
  float NormalizedTime() const { return Length() > 0 ? Time / Length() : 0; }
  void SetNormalizedTime(float share) { Time = share * Length(); }
};

class Animation : public Component {
 public:
  Ref<AnimationClip> Clip;  // one more clip, under its own name; the default one unless another is named
  Framework::OrderedMap<std::string, Ref<AnimationClip>> Clips;
  std::string Default;
  bool PlaysAutomatically = false;  // the default clip, each time that it becomes active

  Animation();
  ~Animation() override;

  // In the order of the clips. They stay where they are until their clip is removed.
  std::list<ClipState>& States();
  // Null without such a clip. Here and below, no name means the default clip.
  ClipState* State(std::string_view name = {});
  AnimationClip* Find(std::string_view name = {});
  // That of the clip, which is added under its own name if it is none of these.
  ClipState& State(AnimationClip& clip);
  ClipState& AddClip(AnimationClip& clip, std::string name);

  // Goes on from the state's time and stops the others. False without such a clip.
  bool Play(std::string_view name = {}) { return CrossFade(name, 0); }
  void Play(AnimationClip& clip) { Play(State(clip).Name); }
  bool CrossFade(std::string_view name, float seconds = 0.3f);
  // Leaves the others as they are.
  bool Blend(std::string_view name, float weight = 1, float seconds = 0.3f);
  // Plays it once nothing else does.
  void PlayQueued(std::string name);

  // For these two, no name means every clip.
  void Stop(std::string_view name = {});
  bool IsPlaying(std::string_view name = {}) const;
  // The state that plays with the most weight; null when none does.
  const ClipState* Playing() const;

  // Writes the pose of the clips in play, without events.
  void Sample();
  // Stops all and shows a clip at a share of its length.
  void Show(std::string_view name, float share);

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Animation> fields);

 private:
  void Advance();
  void ListenToFrames();

  std::list<ClipState> _states;
  bool _hasStates = false;
  std::list<std::string> _queued;
  std::unique_ptr<Pose> _pose;
  Framework::Subscription _frames;
  bool _isListening = false;
};

}  // namespace Engine
