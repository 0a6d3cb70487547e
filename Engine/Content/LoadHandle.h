#pragma once

#include <memory>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Entity.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Engine {

enum class LoadStatus { Running, Succeeded, Failed };

// What a load has come to, shared by all copies of its handle.
struct LoadOperation {
  LoadStatus Status = LoadStatus::Running;
  float Percent = 0;
  AnyRef Result;
  std::exception_ptr Error;
  Signal<> Completed;
  Framework::Deferred<> Done;
  std::shared_ptr<const void> Hold;  // on what has to stay in memory
  bool IsReleased = false;

  // Do nothing after the release.
  void Succeed(AnyRef result, std::shared_ptr<const void> hold);
  void Fail(std::exception_ptr error);

  // So many handles have been released in this run.
  static inline std::uint64_t Releases = 0;

 private:
  void End(LoadStatus status);
};

// A load that was asked for. It is over at once when what it loads is there already; otherwise it ends inside a later
// frame.
//
//   LoadHandle<Sprite> handle = Assets::Current().Load<Sprite>("coin");
//   Sprite* coin = co_await handle;   // throws the error of a failed load
//   handle.Release();
//
// What was loaded stays in memory until its holder releases the handle, or drops the last copy. All copies are one
// handle: reading a released one throws, and so does every wait on it.
class AnyLoadHandle {
 public:
  AnyLoadHandle() = default;
  explicit AnyLoadHandle(std::shared_ptr<LoadOperation> operation) : _operation(std::move(operation)) {}

  bool IsValid() const { return _operation && !_operation->IsReleased; }
  bool IsDone() const { return Status() != LoadStatus::Running; }
  LoadStatus Status() const { return Read().Status; }
  // From 0 to 1.
  float Percent() const { return Read().Percent; }
  // What was loaded, as its class; absent while it loads, after a failure, and once it has been destroyed.
  const AnyRef& Loaded() const { return Read().Result; }
  // Of a failed load.
  const std::exception_ptr& Error() const { return Read().Error; }

  // Raised once it is over; a release ends it in silence.
  Signal<>& Completed() const { return Read().Completed; }
  // Waits until it is over, whatever comes of it.
  Framework::Awaiter<> Done() const { return Read().Done.GetAwaiter(); }

  void Release() const;
  // For a load that is given up half way.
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
