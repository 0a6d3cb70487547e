#include "Engine/Animation/Animation.h"

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {
namespace {

const Register<AnimationClip, Animation> classes;

}  // namespace

void Animation::DeclareFields(Framework::Fields<Animation> fields) {
  fields("Clip", &Animation::Clip);
  fields("Clips", &Animation::Clips);
}

AnimationClip* Animation::Find(std::string_view name) const {
  if (Clip && Clip->Name() == name) return Clip.Get();
  const auto found = std::ranges::find_if(Clips, [&](const auto& clip) { return clip && clip->Name() == name; });
  return found == Clips.end() ? nullptr : found->Get();
}

void Animation::Play(AnimationClip& clip) {
  _playing = clip;
  _time = 0;
}

float Animation::NormalizedTime() const {
  return _playing && _playing->Length > 0 ? _time / _playing->Length : 0;
}

void Animation::OnEnabled() {
  _frames = FrameLoop::Current().At(FramePoint::Motion).Listen(Framework::On<&Animation::Advance>(this));
}

void Animation::Advance() {
  _time += Time::Delta();
  if (_playing && _time >= _playing->Length) _playing = nullptr;
}

}  // namespace Engine
