#pragma once

#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <queue>
#include <thread>
#include <type_traits>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"

// Runs work on a few other threads, if it would take too long for a frame. The work must not use anything that belongs
// to the main thread, so pass it all that it needs. Its result, or the error that it throws, comes back to the main
// thread within a frame:
//
//   Metadata metadata = co_await OnWorker([bytes = std::move(bytes)] { return Decode(bytes); });
namespace Engine {

class Workers {
 public:
  Workers() = default;
  // Waits until the work that runs now is done. Its results are lost, and work that waits for a thread is never begun.
  ~Workers();

  template <class F>
  Framework::Awaiter<std::invoke_result_t<F&>> Run(F work) {
    auto job = std::make_unique<TypedJob<F>>(std::move(work));
    auto awaiter = job->Result.GetAwaiter();
    Start(std::move(job));
    return awaiter;
  }

  // Gives the results of finished work to those who wait for them. Called by the frame loop.
  void Deliver();
  // Waits until all work is done. Tests need this, so that a result always comes in the same frame.
  void Wait();

 private:
  struct Job {
    virtual ~Job() = default;
    virtual void Work() = 0;    // on a worker
    virtual void Finish() = 0;  // on the main thread
    std::exception_ptr Error;
    std::uint64_t Number = 0;  // results are delivered in the order in which the work was started
  };

  // A function that runs on another thread. Its result is then given to the coroutine that waits for it.
  template <class F>
  struct TypedJob final : Job {
    using Value = std::invoke_result_t<F&>;

    explicit TypedJob(F function) : Function(std::move(function)) {}
    void Work() override {
      if constexpr (std::is_void_v<Value>) {
        Function();
      } else {
        Outcome.emplace(Function());
      }
    }
    void Finish() override {
      if (this->Error) {
        Result.ThrowException(std::move(this->Error));
      } else if constexpr (std::is_void_v<Value>) {
        Result.Complete();
      } else {
        Result.Complete(std::move(*Outcome));
      }
    }

    F Function;
    std::conditional_t<std::is_void_v<Value>, char, std::optional<Value>> Outcome{};
    Framework::Deferred<Value> Result;
  };

  void Start(std::unique_ptr<Job> job);
  void AddThread();
  void WorkOn();

  std::mutex _mutex;
  std::condition_variable _hasWork;
  std::condition_variable _hasFinished;
  std::queue<std::unique_ptr<Job>> _waiting;
  std::vector<std::unique_ptr<Job>> _finished;
  std::uint64_t _started = 0;
  std::size_t _running = 0;  // jobs that are not finished, including those that wait for a thread
  bool _isEnding = false;
  std::vector<std::thread> _threads;
};

}  // namespace Engine
