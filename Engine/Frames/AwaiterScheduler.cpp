/*
 * Wraps the engine's frame and time waits as disposable models for an AwaitComponent, and starts
 * each in one shared task list, through which StopAll reaches them.
 */
#include "Engine/Frames/AwaiterScheduler.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Tools/Awaiting/FrameworkAwaitModel.h"

namespace Engine {
namespace {

using Framework::Awaiter;
using Wait = std::unique_ptr<Tools::IDisposeModel<>>;

// Every wait belongs to these tasks, so that StopAll can end all of them.
Framework::Tasks Running;

Wait Add(const Awaiter<>& wait) {
  Running.Start(wait);
  return std::make_unique<Tools::FrameworkAwaitModel<>>(wait);
}

// EndOfFrame returns a CancellableWait; this coroutine makes it the Awaiter that Add takes.
Awaiter<> UntilFrameIsShown() {
  co_await EndOfFrame();
}

}  // namespace

Wait AwaiterScheduler::AddWaiterFrame() {
  return Add(UntilFrameIsShown());
}

// Even 0 seconds lasts until the next frame's Update, because Seconds first checks the time there.
Wait AwaiterScheduler::AddWaiterSecond(float seconds) {
  return Add(Seconds(seconds));
}

void AwaiterScheduler::StopAll() {
  Running.Stop();
}

// The wait is already in Running when Create receives it.
Tools::IDisposeModel<>& WaitForFrame(Tools::AwaitComponent& component) {
  return component.Create(AwaiterScheduler::AddWaiterFrame());
}

Tools::IDisposeModel<>& WaitForSeconds(Tools::AwaitComponent& component, float seconds) {
  return component.Create(AwaiterScheduler::AddWaiterSecond(seconds));
}

}  // namespace Engine
