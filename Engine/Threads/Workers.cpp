#include "Engine/Threads/Workers.h"

#include <algorithm>

#include "Engine/Log/Log.h"

namespace Engine {

Workers::~Workers() {
  std::queue<std::unique_ptr<Job>> dropped;
  {
    const std::lock_guard lock(_mutex);
    _isEnding = true;
    dropped.swap(_waiting);
  }
  _hasWork.notify_all();
  for (std::thread& thread : _threads) thread.join();
}

void Workers::Start(std::unique_ptr<Job> job) {
  constexpr std::size_t MaxThreads = 4;
  const std::size_t threads = std::clamp<std::size_t>(std::thread::hardware_concurrency(), 1, MaxThreads);
  {
    const std::lock_guard lock(_mutex);
    job->Number = _started++;
    _waiting.push(std::move(job));
    ++_running;
    if (_threads.size() < std::min(_running, threads)) _threads.emplace_back(&Workers::WorkOn, this);
  }
  _hasWork.notify_one();
}

void Workers::WorkOn() {
  std::unique_lock lock(_mutex);
  while (true) {
    _hasWork.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
    if (_isEnding) return;
    std::unique_ptr<Job> job = std::move(_waiting.front());
    _waiting.pop();

    lock.unlock();
    try {
      job->Work();
    } catch (...) {
      job->Error = std::current_exception();
    }
    lock.lock();

    _finished.push_back(std::move(job));
    --_running;
    if (_running == 0) _hasFinished.notify_one();
  }
}

void Workers::Deliver(bool all) {
  std::vector<std::unique_ptr<Job>> finished;
  {
    std::unique_lock lock(_mutex);
    if (all) _hasFinished.wait(lock, [this] { return _running == 0; });
    finished.swap(_finished);
  }
  std::ranges::sort(finished, {}, [](const std::unique_ptr<Job>& job) { return job->Number; });
  for (std::unique_ptr<Job>& job : finished) {
    Guard([&] { job->Finish(); });
    job.reset();
  }
}

}  // namespace Engine
