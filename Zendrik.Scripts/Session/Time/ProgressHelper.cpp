#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

#include <algorithm>
#include <memory>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game::ProgressHelper {
namespace {

struct Countdown {
  std::function<void(float)> ShowProgress;
  bool IsOver = false;
};

// The latest countdown, which its coroutine owns.
std::weak_ptr<Countdown> Running;

// `ShowProgress` shows on the screen how far the countdown has got.
Framework::Awaiter<> Run(std::shared_ptr<Countdown> countdown, std::function<void()> collectReward, float seconds,
                         Framework::CancellationToken token) {
  float progress = 0;
  while (progress < 1) {
    co_await Engine::NextFrame();
    if (countdown->IsOver) co_return;  // it was stopped, or another countdown has begun
    progress = seconds > 0 ? std::min(1.0f, progress + Engine::Time::Delta() / seconds) : 1;
    countdown->ShowProgress(progress);
  }

  // In the last call of `ShowProgress`, the screen may have called Destroy, which stops the countdown.
  const bool wasStopped = countdown->IsOver;
  countdown->IsOver = true;
  if (!wasStopped && !token.IsCancelled()) collectReward();
}

// A countdown collects the reward of a screen for the player, for example during auto roll. There is only one at a
// time, so a new one ends the previous one: its screen shows it as ended, but the reward isn't collected.
void EndPrevious() {
  const std::shared_ptr<Countdown> previous = Running.lock();  // null if the countdown has been destroyed
  if (!previous || previous->IsOver) return;

  // `ShowProgress` may begin another countdown, which calls EndPrevious again. So IsOver is set first.
  previous->IsOver = true;
  previous->ShowProgress(1);
}

}  // namespace

void AutoCollect(std::function<void(float)> showProgress, std::function<void()> collectReward, float seconds,
                 Framework::CancellationToken token) {
  EndPrevious();  // there is only one countdown at a time
  auto countdown = std::make_shared<Countdown>(std::move(showProgress));
  Running = countdown;
  Framework::Forget(Run(std::move(countdown), std::move(collectReward), seconds, std::move(token)));
}

void AutoCollect(Engine::Ref<Engine::Image> image, std::function<void()> collectReward, float seconds,
                 Framework::CancellationToken token, bool isReverseProgress) {
  const auto fill = [=](float progress) {
    if (image) image->SetFillAmount(isReverseProgress ? 1 - progress : progress);
  };
  AutoCollect(fill, std::move(collectReward), seconds, std::move(token));
}

void Destroy() {
  if (const auto countdown = Running.lock()) countdown->IsOver = true;
}

}  // namespace Zendrik::Game::ProgressHelper
