#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

#include <algorithm>
#include <memory>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game::ProgressHelper {
namespace {

struct Countdown {
  std::function<void(float)> Progress;
  bool IsOver = false;
};

// The latest countdown. It is owned by its coroutine, so it is destroyed when the coroutine ends.
std::weak_ptr<Countdown> Running;

// Counts the seconds down, and then collects a reward for the player. The countdown's function `Progress` shows on the
// screen how far it has got.
Framework::Awaiter<> Run(std::shared_ptr<Countdown> countdown, std::function<void()> collect, float seconds,
                         Framework::CancellationToken token) {
  float progress = 0;
  while (progress < 1) {
    co_await Engine::NextFrame();
    if (countdown->IsOver) co_return;  // it was stopped, or another countdown has begun
    progress = seconds > 0 ? std::min(1.0f, progress + Engine::Time::Delta() / seconds) : 1;
    countdown->Progress(progress);
  }

  // In the last call of `Progress`, the screen may have called Destroy, which stops the countdown. Then nothing is
  // collected.
  const bool wasStopped = countdown->IsOver;
  countdown->IsOver = true;
  if (!wasStopped && !token.IsCancelled()) collect();
}

// Ends the countdown that is running, if there is one. The screen shows it as ended, but its reward isn't collected.
void EndPrevious() {
  const std::shared_ptr<Countdown> previous = Running.lock();  // null if the countdown has been destroyed
  if (!previous || previous->IsOver) return;

  // `Progress` may begin another countdown, which calls EndPrevious again. IsOver is already set then, so this
  // countdown isn't ended twice.
  previous->IsOver = true;
  previous->Progress(1);
}

}  // namespace

// Starts a countdown, and calls `collect` at its end. `progress` is called in each frame.
void AutoCollect(std::function<void(float)> progress, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token) {
  EndPrevious();  // there is only one countdown at a time
  auto countdown = std::make_shared<Countdown>(std::move(progress));
  Running = countdown;
  Framework::Forget(Run(std::move(countdown), std::move(collect), seconds, std::move(token)));
}

// Starts a countdown, and calls `collect` at its end. The image shows the countdown: it is filled step by step, or
// emptied if `isReverseProgress` is true.
void AutoCollect(Engine::Ref<Engine::Image> image, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token, bool isReverseProgress) {
  const auto fill = [=](float progress) {
    if (image) image->SetFillAmount(isReverseProgress ? 1 - progress : progress);
  };
  AutoCollect(fill, std::move(collect), seconds, std::move(token));
}

void Destroy() {
  if (const auto countdown = Running.lock()) countdown->IsOver = true;
}

}  // namespace Zendrik::Game::ProgressHelper
