#pragma once

#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Objects/Component.h"
#include "Orvane.Framework/Events/Event.h"

namespace Engine {

// An authored movement of a tree of objects.
struct AnimationClip : DataAsset {
  float Length = 0;  // in seconds

  static constexpr Framework::Members<&AnimationClip::Length> DeclareFields;
};

// Plays the clips of an object, one at a time.
class Animation : public Component {
 public:
  Ref<AnimationClip> Clip;                // the one that plays unless another is named
  std::vector<Ref<AnimationClip>> Clips;  // the others

  // Null without such a clip.
  AnimationClip* Find(std::string_view name) const;
  void Play(AnimationClip& clip);
  // Null when none plays.
  AnimationClip* Playing() const { return _playing.Get(); }
  // Of the clip that plays, from 0 to 1.
  float NormalizedTime() const;

  void OnEnabled() override;
  void OnDisabled() override { _frames = {}; }

  static void DeclareFields(Framework::Fields<Animation> fields);

 private:
  void Advance();

  Ref<AnimationClip> _playing;
  float _time = 0;
  Framework::Subscription _frames;
};

}  // namespace Engine
