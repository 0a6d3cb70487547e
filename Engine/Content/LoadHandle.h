#pragma once

#include <memory>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Engine {

enum class LoadStatus { Running, Succeeded, Failed };

// How far a load has come, and its result. All copies of a LoadHandle share one LoadOperation.
struct LoadOperation {
  LoadStatus Status = LoadStatus::Running;
  float Percent = 0;  // from 0 to 1
  AnyRef Result;
  std::exception_ptr Error;
  Signal<> Completed;
  Framework::Deferred<> Done;        // lets coroutines wait for the end of the load
  std::shared_ptr<const void> Hold;  // keeps what was loaded in memory
  bool IsReleased = false;

  // Succeed and Fail do nothing if the handle was released before.
  void Succeed(AnyRef result, std::shared_ptr<const void> hold);
  void Fail(std::exception_ptr error);

  // How many handles have been released since the program started. When this number changes, some assets may no longer
  // be used.
  static inline std::uint64_t Releases = 0;

 private:
  void End(LoadStatus status);
};

// A load that somebody has started. If the content is in memory already, the load has ended when you get the handle.
// Otherwise it ends in a later frame.
//
//   LoadHandle<Sprite> handle = Assets::Current().Load<Sprite>("coin");
//   Sprite* coin = co_await handle;   // throws the error if the load fails
//   handle.Release();
//
// What was loaded stays in memory until Release is called or the last copy of the handle is destroyed. After Release,
// all copies throw an error when they are used, and so does a co_await that still waits.
class AnyLoadHandle {
 public:
  AnyLoadHandle() = default;
  explicit AnyLoadHandle(std::shared_ptr<LoadOperation> operation) : _operation(std::move(operation)) {}

  bool IsValid() const { return _operation && !_operation->IsReleased; }
  bool IsDone() const { return Status() != LoadStatus::Running; }
  LoadStatus Status() const { return Read().Status; }
  float Percent() const { return Read().Percent; }  // from 0 to 1
  // Empty during the load, after the load has failed, and if the loaded thing was destroyed.
  const AnyRef& Loaded() const { return Read().Result; }
  const std::exception_ptr& Error() const { return Read().Error; }  // null if the load hasn't failed

  // Raised when the load has succeeded or failed, but not if the handle is released before.
  Signal<>& Completed() const { return Read().Completed; }
  // Waits until the load has succeeded or failed. If it has failed, this throws no error, unlike a co_await of the
  // handle itself.
  Framework::Awaiter<> Done() const { return Read().Done.GetAwaiter(); }

  void Release() const;
  // Use this if you don't want to wait for the asset any more.
  void ReleaseWhenDone() const;

 protected:
  LoadOperation& Read() const;

 private:
  std::shared_ptr<LoadOperation> _operation;
};

template <class T>
class LoadHandle : public AnyLoadHandle {
 public:
  using AnyLoadHandle::AnyLoadHandle;

  // Null during the load, after the load has failed, and if the loaded thing was destroyed.
  T* Result() const { return static_cast<T*>(Loaded().Target()); }

  auto operator co_await() const { return Wait{*this, Done().operator co_await()}; }

 private:
  struct Wait {
    LoadHandle Handle;
    decltype(std::declval<Framework::Awaiter<>>().operator co_await()) UntilDone;

    bool await_ready() const { return UntilDone.await_ready(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> coroutine) {
      UntilDone.await_suspend(coroutine);
    }
    T* await_resume() {
      UntilDone.await_resume();
      if (Handle.Error()) std::rethrow_exception(Handle.Error());
      return Handle.Result();
    }
  };
};

}  // namespace Engine
