#pragma once

#include <functional>

#include "Engine/Animation/Animation.h"

namespace Zendrik::Game {

// Pretends to play the clip: nothing moves, but when the clip would have ended, and `endDelay` more seconds have
// passed, `onComplete` is called. If `behaviour` is destroyed or stops its routines before that, `onComplete` isn't
// called.
Engine::Routine Simulate(const Engine::AnimationClip& clip, Engine::Component& behaviour,
                         std::function<void()> onComplete, float endDelay = 0);
// Pretends to play the default clip of the animation, which must have one.
Engine::Routine Simulate(Engine::Animation& animation, Engine::Component& behaviour, std::function<void()> onComplete);

}  // namespace Zendrik::Game
