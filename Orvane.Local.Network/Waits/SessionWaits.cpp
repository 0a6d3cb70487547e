#include "Orvane.Local.Network/Waits/SessionWaits.h"

#include <algorithm>

namespace Network {

TimerAwaiter::TimerAwaiter(Framework::Timers& timers, std::int64_t endTime) {
  if (timers.Now() >= endTime) {
    CallComplete();
    return;
  }
  _timer = timers.StartTimer(endTime);
  _timer->OnCompleted([this] { CallComplete(); });
}

TimerAwaiter::~TimerAwaiter() {
  if (_timer) _timer->Stop();
}

void TimerAwaiter::Dispose() {
  const std::optional<Framework::Timer> timer = _timer;
  Tools::IDisposeModel<>::Dispose();
  if (timer) timer->Stop();
}

OrAwaitModel::OrAwaitModel(std::vector<std::unique_ptr<Tools::IDisposeModel<>>> models) : _models(std::move(models)) {
  if (std::ranges::any_of(_models, [](const auto& model) { return model->IsCompleted(); })) {
    CallComplete();
    return;
  }
  for (const auto& model : _models) {
    _subscriptions.push_back(model->Completed.Listen(Framework::On<&OrAwaitModel::OnCompleted>(this)));
  }
}

void OrAwaitModel::Dispose() {
  _subscriptions.clear();
  Tools::IDisposeModel<>::Dispose();
}

void OrAwaitModel::OnCompleted() {
  _subscriptions.clear();
  CallComplete();
}

Tools::IDisposeModel<>& WaitTime(Tools::AwaitComponent& component, Framework::Timers& timers, std::int64_t duration) {
  return component.Create(std::make_unique<TimerAwaiter>(timers, timers.Now() + duration));
}

}  // namespace Network
