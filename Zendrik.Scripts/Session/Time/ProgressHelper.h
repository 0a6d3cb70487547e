#pragma once

#include <functional>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {
class Image;
}

// A countdown after which a screen collects its reward automatically, as during auto roll. The client has only one
// countdown. If another one begins, the first one ends: its progress jumps to 1, but nothing is collected. The
// countdown counts game time, and goes on while the game is paused.
namespace Zendrik::Game::ProgressHelper {

// How long a screen stays, so that the player can read it before its reward is collected.
constexpr float SecondsToRead = 5;

// `showProgress` is called in each frame with a value that rises from 0 to 1, and `collectReward` at the end. If the
// token is cancelled, the countdown still runs to its end, but then collects nothing.
void AutoCollect(std::function<void(float)> showProgress, std::function<void()> collectReward, float seconds,
                 Framework::CancellationToken token = {});
// The image is filled step by step, or emptied if `isReverseProgress` is true.
void AutoCollect(Engine::Ref<Engine::Image> image, std::function<void()> collectReward, float seconds,
                 Framework::CancellationToken token = {}, bool isReverseProgress = false);

// Nothing is collected, and the progress stays as it is.
void Destroy();

}  // namespace Zendrik::Game::ProgressHelper
