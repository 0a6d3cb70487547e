#pragma once

#include "Engine/Content/DataAsset.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// An authored movement of a tree of objects.
struct AnimationClip : DataAsset {
  float Length = 0;  // in seconds

  static void DeclareFields(Framework::Fields<AnimationClip> fields);
};

// The clips of an object.
struct Animation : Component {
  Ref<AnimationClip> Clip;  // the one that plays unless another is named

  static void DeclareFields(Framework::Fields<Animation> fields);
};

}  // namespace Engine
