#pragma once

#include <list>
#include <memory>
#include <string>
#include <string_view>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Events/Event.h"

// Plays clips that move its object. Each clip has a name, by which code plays it:
//
//   "Animation": { "Clips": { "Show": "PopIn", "Hide": { "Length": 0.3 } }, "Default": "Show" }
//   "Animation": { "Clip": "Spin", "PlaysAutomatically": true }
//
// All clips stop when the component is switched off or its object becomes inactive.
namespace Engine {

class Pose;

// Code may change these fields.
struct ClipState {
  std::string Name;
  Ref<AnimationClip> Clip;
  bool Loops = false;
  float Speed = 1;   // 2 is twice as fast; below 0, it plays backwards
  float Time = 0;    // how many seconds have played; 0 again when the clip has ended or was stopped
  float Weight = 0;  // how much influence it has compared with others that play at the same time
  bool IsPlaying = false;
  float TargetWeight = 0, WeightSpeed = 0;  // Weight moves towards TargetWeight, by WeightSpeed per second

  float Length() const { return Clip ? Clip->Length : 0; }
  // In a loop, 1.5 is the middle of the second round.
  float NormalizedTime() const { return Length() > 0 ? Time / Length() : 0; }
  void SetNormalizedTime(float share) { Time = share * Length(); }
};

class Animation : public Component {
 public:
  Ref<AnimationClip> Clip;  // one more clip, which has its own name; it is the default if Default is empty
  Framework::OrderedMap<std::string, Ref<AnimationClip>> Clips;
  std::string Default;              // the name of the clip that Play() plays
  bool PlaysAutomatically = false;  // if true, the default clip plays whenever the component becomes active

  Animation();
  ~Animation() override;

  // In the order in which the clips were added. References stay valid when more are added.
  std::list<ClipState>& States();
  // Returns null if there is no such clip. Here and in the functions below, an empty name means the default clip.
  ClipState* State(std::string_view name = {});
  AnimationClip* Find(std::string_view name = {});
  // If the component doesn't have the clip, adds it under its own name.
  ClipState& State(AnimationClip& clip);
  // If there is already a clip with this name, replaces it.
  ClipState& AddClip(AnimationClip& clip, std::string name);

  // Plays a clip from the time that is set in its ClipState, and stops all others. Returns false if there is no such
  // clip.
  bool Play(std::string_view name = {}) { return CrossFade(name, 0); }
  void Play(AnimationClip& clip) { Play(State(clip).Name); }
  // During these seconds, the old clips lose their influence, and the new one gains it.
  bool CrossFade(std::string_view name, float seconds = 0.3f);
  // Plays a clip in addition to the others. Its influence changes gradually, and reaches `weight` after these seconds.
  bool Blend(std::string_view name, float weight = 1, float seconds = 0.3f);
  void PlayQueued(std::string name);

  void Stop(std::string_view name = {});  // all clips if the name is empty
  bool IsPlaying(std::string_view name = {}) const;
  // Returns the clip that has the most influence now, or null if none is playing.
  const ClipState* Playing() const;

  // Moves the objects now, without waiting for the next frame. The events of the clips are not called.
  void Sample();
  // Stops all clips, and puts the objects where this clip has them after a share of its length: 1 shows the end of the
  // clip.
  void Show(std::string_view name, float share);

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Animation> fields);

 private:
  void Advance();
  void ListenToFrames();

  std::list<ClipState> _states;
  bool _hasStates = false;
  std::list<std::string> _queued;  // the names of the clips that wait for others to end
  std::unique_ptr<Pose> _pose;
  Framework::Subscription _frames;
  bool _isListening = false;
};

}  // namespace Engine
