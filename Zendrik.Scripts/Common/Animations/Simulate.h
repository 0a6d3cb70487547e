#pragma once

#include <functional>

#include "Engine/Animation/Animation.h"

namespace Zendrik::Game {

// Waits for as long as the clip would play, then for `endDelay` seconds, and calls `onComplete`. The clip itself isn't
// played. The wait ends without the call if `behaviour` is destroyed or stops its routines.
Engine::Routine Simulate(const Engine::AnimationClip& clip, Engine::Component& behaviour,
                         std::function<void()> onComplete, float endDelay = 0);
// Waits for as long as the default clip of the animation would play, and calls `onComplete`. The animation must have a
// default clip.
Engine::Routine Simulate(Engine::Animation& animation, Engine::Component& behaviour, std::function<void()> onComplete);

}  // namespace Zendrik::Game
