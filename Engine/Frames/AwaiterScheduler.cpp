#include "Engine/Frames/AwaiterScheduler.h"

#include "Engine/Frames/Waits.h"

namespace Engine {
namespace {

using Framework::Awaiter;
using Wait = std::unique_ptr<Tools::IDisposeModel<>>;

Framework::Tasks Running;

class ScheduledWait final : public Tools::BaseAsyncDisposeModel<> {
 public:
  explicit ScheduledWait(const Awaiter<>& wait) {
    Running.Start(wait);
    _tasks.Start(CompleteAfter(wait));
  }

 private:
  Awaiter<> CompleteAfter(Awaiter<> wait) {
    co_await wait;
    CallComplete();
  }

  Framework::Tasks _tasks;
};

Awaiter<> UntilFrameIsShown() {
  co_await EndOfFrame();
}

}  // namespace

Wait AwaiterScheduler::AddWaiterFrame() {
  return std::make_unique<ScheduledWait>(UntilFrameIsShown());
}

Wait AwaiterScheduler::AddWaiterSecond(float seconds) {
  return std::make_unique<ScheduledWait>(Seconds(seconds));
}

void AwaiterScheduler::StopAll() {
  Running.Stop();
}

Tools::IDisposeModel<>& WaitForFrame(Tools::AwaitComponent& component) {
  return component.Create(AwaiterScheduler::AddWaiterFrame());
}

Tools::IDisposeModel<>& WaitForSeconds(Tools::AwaitComponent& component, float seconds) {
  return component.Create(AwaiterScheduler::AddWaiterSecond(seconds));
}

}  // namespace Engine
