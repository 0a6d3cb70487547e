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

// A few threads for work that would hold up a frame. The work takes what it needs with it and shares nothing with the
// main thread; its result, or its error, comes back to the main thread inside a frame:
//
//   Metadata metadata = co_await OnWorker([bytes = std::move(bytes)] { return Decode(bytes); });
namespace Engine {

class Workers {
 public:
  Workers() = default;
  // Waits for the work that has begun; nobody hears of its results any more.
  ~Workers();

  template <class F>
  Framework::Awaiter<std::invoke_result_t<F&>> Run(F work) {
    auto job = std::make_unique<TypedJob<F>>(std::move(work));
    auto awaiter = job->Result.GetAwaiter();
    Start(std::move(job));
    return awaiter;
  }

  // Hands over the results of finished work; the frame loop calls it. With "all", waits first for everything that was
  // started, so that a run repeats.
  void Deliver(bool all);

 private:
  struct Job {
    virtual ~Job() = default;
    virtual void Work() = 0;    // on a worker
    virtual void Finish() = 0;  // on the main thread
    std::exception_ptr Error;
    std::uint64_t Number = 0;
  };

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
  void WorkOn();

  std::mutex _mutex;
  std::condition_variable _hasWork;
  std::condition_variable _hasFinished;
  std::queue<std::unique_ptr<Job>> _waiting;
  std::vector<std::unique_ptr<Job>> _finished;
  std::uint64_t _started = 0;
  std::size_t _running = 0;  // waiting ones included
  bool _isEnding = false;
  std::vector<std::thread> _threads;
};

}  // namespace Engine
