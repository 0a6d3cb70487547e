#include "Engine/Threads/Workers.h"

#include <algorithm>
#include <system_error>

#include "Engine/Log/Log.h"

namespace Engine {

Workers::~Workers() {
  std::queue<std::unique_ptr<Job>> dropped;  // destroyed after the lock is released, because destructors may take long
  {
    const std::lock_guard lock(_mutex);
    _isEnding = true;
    dropped.swap(_waiting);
  }
  _hasWork.notify_all();
  for (std::thread& thread : _threads) thread.join();
}

// A new thread is started only if all others are busy.
void Workers::Start(std::unique_ptr<Job> job) {
  const std::size_t maxThreads = std::clamp<std::size_t>(std::thread::hardware_concurrency(), 1, 4);
  {
    const std::lock_guard lock(_mutex);
    const std::size_t neededThreads = std::min(_running + 1, maxThreads);
    if (_threads.size() < neededThreads) AddThread();
    job->Number = _started++;
    _waiting.push(std::move(job));
    ++_running;
  }
  _hasWork.notify_one();
}

// If the system allows no more threads, those that are there do all the work. Without any, throws the system's error.
void Workers::AddThread() {
  try {
    _threads.emplace_back(&Workers::WorkOn, this);
  } catch (const std::system_error&) {
    if (_threads.empty()) throw;
  }
}

// What each thread does until the Workers are destroyed.
void Workers::WorkOn() {
  std::unique_lock lock(_mutex);
  while (true) {
    _hasWork.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
    if (_isEnding) return;
    std::unique_ptr<Job> job = std::move(_waiting.front());
    _waiting.pop();

    // The lock is only needed for the lists of jobs. Other threads can take jobs while this one works.
    lock.unlock();
    try {
      job->Work();
    } catch (...) {
      job->Error = std::current_exception();  // the main thread throws it to whoever waits for the result
    }
    lock.lock();

    _finished.push_back(std::move(job));
    // Start has counted the job in _running, even while it was waiting.
    --_running;
    if (_running == 0) _hasFinished.notify_one();  // ends Wait
  }
}

void Workers::Wait() {
  std::unique_lock lock(_mutex);
  _hasFinished.wait(lock, [this] { return _running == 0; });
}

void Workers::Deliver() {
  std::vector<std::unique_ptr<Job>> finished;
  {
    const std::lock_guard lock(_mutex);
    finished.swap(_finished);
  }

  // In the order in which the jobs were started, so that a test gets the same result in each run.
  std::ranges::sort(finished, {}, [](const std::unique_ptr<Job>& job) { return job->Number; });
  for (std::unique_ptr<Job>& job : finished) {
    Guard([&] { job->Finish(); });  // gives the result to whoever waits for it
    job.reset();
  }
}

}  // namespace Engine
