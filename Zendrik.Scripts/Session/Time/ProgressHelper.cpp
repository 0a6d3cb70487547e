#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

#include <algorithm>
#include <memory>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game::ProgressHelper {
namespace {

// A countdown that is running or has ended.
struct Countdown {
  std::function<void(float)> Progress;
  bool IsOver = false;
};

// The latest countdown. It is owned by its coroutine, so it is destroyed when the coroutine ends.
std::weak_ptr<Countdown> Running;

Framework::Awaiter<> Run(std::shared_ptr<Countdown> countdown, std::function<void()> collect, float seconds,
                         Framework::CancellationToken token) {
  for (float progress = 0; progress < 1;) {
    co_await Engine::NextFrame();
    if (countdown->IsOver) co_return;
    progress = seconds > 0 ? std::min(1.0f, progress + Engine::Time::Delta() / seconds) : 1;
    countdown->Progress(progress);
  }
  if (!std::exchange(countdown->IsOver, true) && !token.IsCancelled()) collect();
}

}  // namespace

void AutoCollect(std::function<void(float)> progress, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token) {
  if (const auto before = Running.lock(); before && !std::exchange(before->IsOver, true)) before->Progress(1);
  auto countdown = std::make_shared<Countdown>(std::move(progress));
  Running = countdown;
  Framework::Forget(Run(std::move(countdown), std::move(collect), seconds, std::move(token)));
}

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
