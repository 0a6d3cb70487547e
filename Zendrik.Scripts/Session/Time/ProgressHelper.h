#pragma once

#include <functional>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {
class Image;
}

// The countdown after which a screen collects by itself. Only one runs in the whole client: that of a screen which
// comes up over another holds the other's back, which begins anew when the screen has gone. So cancel its token then.
// It goes by game time, also while the game is paused.
//
// Whoever touches the screen has taken over, where takenOver is given: the countdown is over, and that is called once
// the finger is lifted and has not collected.
namespace Zendrik::Game::ProgressHelper {

// The progress runs from 0 to 1. Once the token is cancelled, none of the three is called any more.
void AutoCollect(std::function<void(float)> progress, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token = {}, std::function<void()> takenOver = {});
// Fills the image, or empties it, for as long as it is there.
void AutoCollect(Engine::Ref<Engine::Image> image, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token = {}, std::function<void()> takenOver = {},
                 bool isReverseProgress = false);

// For the countdown that runs.
void SetSpeed(float speed);
// Ends all where they stand.
void Destroy();

}  // namespace Zendrik::Game::ProgressHelper
