#pragma once

#include <functional>
#include <memory>

#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {
class Image;
}

// The countdown after which a screen collects by itself. Only one runs in the whole client: that of a screen which
// comes up over another holds the other's back, which begins anew when the screen has gone. So cancel its token then.
// It goes by game time, also while the game is paused.
//
// Whoever touches the screen is looking at it, where touches give time: the countdown begins anew once the finger is
// lifted, and leaves time to read. But a tap beside what is shown is to have it gone: the screen's "Beside" does what
// its button does.
namespace Zendrik::Game::ProgressHelper {

// How long whatever tells something stays before it goes by itself: time to read it, and to tap what is on it.
constexpr float SecondsToRead = 8;

enum class Touches { MeanNothing, GiveTime };

// The progress runs from 0 to 1. Once the token is cancelled, neither of the two is called any more.
void AutoCollect(std::function<void(float)> progress, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token = {}, Touches touches = Touches::MeanNothing);
// Fills the image, or empties it, for as long as it is there.
void AutoCollect(Engine::Ref<Engine::Image> image, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token = {}, Touches touches = Touches::MeanNothing,
                 bool isReverseProgress = false);

// Holds back all countdowns that have begun, for as long as it is kept: for what comes up over their screens, and has
// no countdown of its own at times, or none at all.
[[nodiscard]] std::shared_ptr<const void> HoldBack();

// For the countdown that runs.
void SetSpeed(float speed);
// Ends all where they stand.
void Destroy();

}  // namespace Zendrik::Game::ProgressHelper
