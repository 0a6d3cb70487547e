#pragma once

#include <functional>

#include "Engine/Animation/Animation.h"

namespace Zendrik::Game {

// Calls back once the clip, if it were played now, would be over, and the delay after it. A clip of no length calls
// back at once. The wait is a routine of the component.
Engine::Routine Simulate(const Engine::AnimationClip& clip, Engine::Component& behaviour,
                         std::function<void()> onComplete, float endDelay = 0);
// The same for the default clip, which has to be there.
Engine::Routine Simulate(Engine::Animation& animation, Engine::Component& behaviour, std::function<void()> onComplete);

}  // namespace Zendrik::Game
