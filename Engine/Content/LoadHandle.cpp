#include "Engine/Content/LoadHandle.h"

#include <utility>

namespace Engine {
namespace {

std::exception_ptr Released() {
  return std::make_exception_ptr(Framework::InvalidOperationError("The load handle was released."));
}

}  // namespace

// `hold` keeps the result in memory until the handle is released.
void LoadOperation::Succeed(AnyRef result, std::shared_ptr<const void> hold) {
  if (IsReleased) return;  // nobody wants the result any more
  Percent = 1;
  Result = result;
  Hold = std::move(hold);
  End(LoadStatus::Succeeded);
}

void LoadOperation::Fail(std::exception_ptr error) {
  if (IsReleased) return;
  Error = std::move(error);
  End(LoadStatus::Failed);
}

// Those who listen to Completed are told first, and then the coroutines that wait for the load.
void LoadOperation::End(LoadStatus status) {
  Status = status;
  Completed.Raise();
  if (IsReleased) return;  // one of the listeners has released it, and this has ended all waits
  Guard([this] { Done.Complete(); });
}

LoadOperation& AnyLoadHandle::Read() const {
  if (!IsValid()) std::rethrow_exception(Released());
  return *_operation;
}

// All copies of the handle become invalid.
void AnyLoadHandle::Release() const {
  LoadOperation& operation = Read();  // throws if the handle was released before
  operation.IsReleased = true;
  operation.Hold.reset();
  ++LoadOperation::Releases;  // makes Assets look for what nobody uses any more

  // Coroutines that still wait for the load get an error. Their code may destroy this handle, so the operation is kept
  // in memory until this function ends.
  const std::shared_ptr<LoadOperation> kept = _operation;
  Guard([&] { kept->Done.ThrowException(Released()); });
}

void AnyLoadHandle::ReleaseWhenDone() const {
  if (IsDone()) return Release();
  Done().OnCompleted([handle = *this] {
    if (handle.IsValid()) handle.Release();
  });
}

}  // namespace Engine
