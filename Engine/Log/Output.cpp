#include "Engine/Log/Output.h"

#include <unistd.h>

#include <csignal>
#include <ctime>

namespace Engine {

// `write` waits until there is room for the whole text, and `poll` only tells whether there is any. So a timer
// interrupts `write`, by a signal to this thread: one that nobody else uses, and that does nothing by default.
bool TryPrint(std::string_view text, int patienceMs) {
  struct sigaction interruption = {};
  interruption.sa_handler = [](int) {};
  sigaction(SIGURG, &interruption, nullptr);
  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGURG);
  pthread_sigmask(SIG_UNBLOCK, &signals, nullptr);  // a crashed thread of a graphics driver may have blocked it

  sigevent event = {};
  event.sigev_notify = SIGEV_THREAD_ID;
  event._sigev_un._tid = gettid();
  event.sigev_signo = SIGURG;
  timer_t timer;
  const bool hasTimer = timer_create(CLOCK_MONOTONIC, &event, &timer) == 0;  // the system allows only so many
  // After the first signal, one follows in each millisecond, because the first may come just before `write`.
  const itimerspec times{.it_interval = {0, 1'000'000}, .it_value = {patienceMs / 1000, patienceMs % 1000 * 1'000'000}};
  if (hasTimer) timer_settime(timer, 0, &times, nullptr);

  const ssize_t written = write(STDERR_FILENO, text.data(), text.size());
  if (hasTimer) timer_delete(timer);
  return written == std::ssize(text);
}

}  // namespace Engine
