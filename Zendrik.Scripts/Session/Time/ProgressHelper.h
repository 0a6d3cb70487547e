#pragma once

#include <functional>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {
class Image;
}

// The countdown after which a screen collects by itself. There is one in the whole client: a new one ends the one
// before at its full progress, without collecting. It goes by game time, also while the game is paused.
namespace Zendrik::Game::ProgressHelper {

// How long a screen stays before it collects by itself: time to read it.
constexpr float SecondsToRead = 5;

// The progress runs from 0 to 1. A cancelled token does not stop it, but nothing is collected then.
void AutoCollect(std::function<void(float)> progress, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token = {});
// Fills the image, or empties it, for as long as it is there.
void AutoCollect(Engine::Ref<Engine::Image> image, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token = {}, bool isReverseProgress = false);

// Ends the countdown that runs where it stands.
void Destroy();

}  // namespace Zendrik::Game::ProgressHelper
