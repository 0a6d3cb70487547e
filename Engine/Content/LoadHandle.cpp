#include "Engine/Content/LoadHandle.h"

namespace Engine {

void LoadOperation::Succeed(AnyRef result) {
  Status = LoadStatus::Succeeded;
  Percent = 1;
  Result = result;
  Completed.Raise();
  Done.Complete();
}

void LoadOperation::Fail(std::exception_ptr error) {
  Status = LoadStatus::Failed;
  Error = std::move(error);
  Completed.Raise();
  Done.Complete();
}

LoadOperation& AnyLoadHandle::Read() const {
  if (!IsValid()) throw Framework::InvalidOperationError("The load handle was released.");
  return *_operation;
}

void AnyLoadHandle::Release() const {
  Read();
  const std::shared_ptr<LoadOperation> operation = _operation;
  std::exchange(operation->Release, nullptr)();
  if (operation->Status == LoadStatus::Running) {
    operation->Done.ThrowException(
        std::make_exception_ptr(Framework::InvalidOperationError("The load handle was released.")));
  }
}

void AnyLoadHandle::ReleaseWhenDone() const {
  if (IsDone()) return Release();
  Done().OnCompleted([handle = *this] {
    if (handle.IsValid()) handle.Release();
  });
}

}  // namespace Engine
