#include "Engine/Animation/Animation.h"

#include "Engine/Classes/FieldTypes.h"

namespace Engine {
namespace {

const Register<AnimationClip, Animation> classes;

}  // namespace

void AnimationClip::DeclareFields(Framework::Fields<AnimationClip> fields) {
  fields("Length", &AnimationClip::Length);
}

void Animation::DeclareFields(Framework::Fields<Animation> fields) {
  fields("Clip", &Animation::Clip);
}

}  // namespace Engine
