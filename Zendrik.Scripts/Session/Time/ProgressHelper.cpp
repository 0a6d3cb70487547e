#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "Engine/Frames/Waits.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game::ProgressHelper {
namespace {

struct Countdown {
  std::function<void(float)> Progress;
  Framework::CancellationToken Token;
  float Speed = 1;
  bool HasEnded = false;

  bool IsOver() const { return HasEnded || Token.IsCancelled(); }
  // False when it was over already.
  bool End() { return !std::exchange(HasEnded, true) && !Token.IsCancelled(); }
};

// Each belongs to its coroutine, and so ends with the frame loop, or to whoever holds back those before it.
std::vector<std::weak_ptr<Countdown>> countdowns;

std::shared_ptr<Countdown> Running() {
  std::erase_if(countdowns, [](const auto& countdown) { return countdown.expired(); });
  return countdowns.empty() ? nullptr : countdowns.back().lock();
}

void Begin(const std::shared_ptr<Countdown>& countdown) {
  if (const auto before = Running(); before && !before->IsOver()) before->Progress(0);
  countdowns.push_back(countdown);
}

Framework::Awaiter<> Run(std::shared_ptr<Countdown> countdown, std::function<void()> collect, float seconds,
                         Touches touches) {
  for (float progress = 0; progress < 1;) {
    co_await Engine::NextFrame();
    if (Running() != countdown) {
      co_await Engine::Until([&] { return countdown->IsOver() || Running() == countdown; });
      progress = 0;
    }
    if (countdown->IsOver()) co_return;
    if (touches == Touches::GiveTime &&
        (Engine::Input::WasTouched() || Engine::Input::Actions().Finger0Touch.IsPressed())) {
      seconds = std::max(seconds, SecondsToRead);
      progress = 0;
      countdown->Progress(0);
      continue;
    }
    progress = seconds > 0 ? std::min(1.0f, progress + Engine::Time::Delta() * countdown->Speed / seconds) : 1;
    countdown->Progress(progress);
  }
  if (countdown->End()) collect();
}

}  // namespace

void AutoCollect(std::function<void(float)> progress, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token, Touches touches) {
  auto countdown = std::make_shared<Countdown>(std::move(progress), std::move(token));
  Begin(countdown);
  Framework::Forget(Run(std::move(countdown), std::move(collect), seconds, touches));
}

void AutoCollect(Engine::Ref<Engine::Image> image, std::function<void()> collect, float seconds,
                 Framework::CancellationToken token, Touches touches, bool isReverseProgress) {
  const auto fill = [=](float progress) {
    if (image) image->SetFillAmount(isReverseProgress ? 1 - progress : progress);
  };
  AutoCollect(fill, std::move(collect), seconds, std::move(token), touches);
}

std::shared_ptr<const void> HoldBack() {
  auto held = std::make_shared<Countdown>([](float) {});
  Begin(held);
  return held;
}

void SetSpeed(float speed) {
  if (const auto countdown = Running()) countdown->Speed = speed;
}

void Destroy() {
  for (const auto& known : countdowns) {
    if (const auto countdown = known.lock()) countdown->HasEnded = true;
  }
}

}  // namespace Zendrik::Game::ProgressHelper
