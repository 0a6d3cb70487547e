#include "Engine/Log/Crashes.h"

#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstring>
#include <exception>
#include <string_view>
#include <system_error>
#include <thread>
#include <typeinfo>

#include "Engine/Log/Backward.h"
#include "Engine/Log/StackTraces.h"
#include "Orvane.Framework/Errors/Errors.h"

// A thread that crashes may hold the locks of malloc or of the standard streams, so it can't print anything. It only
// notes its stack. Another thread, which has waited for this since the start of the program, prints it.
namespace Engine {
namespace {

constexpr int CrashSignals[] = {SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGSEGV};
constexpr std::size_t MaxFrames = 64;

std::atomic<int> crashSignal = 0;  // that of the first crash
backward::StackTrace crashStack;
std::atomic<bool> isStackNoted = false;
std::atomic<bool> isStackPrinted = false;

void PrintText(std::string_view text) {
  if (write(STDERR_FILENO, text.data(), text.size()) < 0) return;  // there is nobody else to tell
}

// The system calls this when the program crashes. It notes the stack, waits until PrintCrash has printed it in another
// thread, and ends the program.
void OnCrash(int signal) {
  // Other threads may crash meanwhile, but only the first crash is printed.
  int none = 0;
  const bool isFirst = crashSignal.compare_exchange_strong(none, signal);
  if (isFirst) {
    crashStack.load_here(MaxFrames);
    crashStack.skip_n_firsts(2);  // this function, and the one by which the system calls it
    isStackNoted = true;
    isStackNoted.notify_one();
  }
  // Waits until the stack is printed, but for 10 s at most: printing may crash too, or need a lock that this thread
  // holds.
  for (int i = 0; i < 1000 && !isStackPrinted; ++i) usleep(10'000);
  // Removes this function as the signal's handler, and raises the signal again. This time, it ends the program.
  std::signal(crashSignal, SIG_DFL);
  std::raise(crashSignal);
}

void PrintCrash() {
  isStackNoted.wait(false);
  PrintText(fmt::format("crash: {}\n{}\n", strsignal(crashSignal),
                        DescribeStack({crashStack.begin(), crashStack.size()}, StackFrames::OfLibrariesToo)));
  isStackPrinted = true;
}

[[noreturn]] void OnTerminate() {
  if (const std::exception_ptr exception = std::current_exception()) {
    // Printing the exception may lead to a crash, for example because no memory is left. From now on, a crash ends the
    // program at once, without calling OnCrash.
    for (const int signal : CrashSignals) std::signal(signal, SIG_DFL);
    // The texts are printed one by one, because joining them takes memory.
    PrintText("uncaught exception: ");
    PrintText(Framework::Describe(exception));
    PrintText("\n");
    // The functions that led to the throw may have ended already. So this doesn't print the present stack, but the one
    // that was noted at the throw.
    PrintText(StackOf(exception) + '\n');
  }
  std::abort();
}

}  // namespace

// Called when the program starts. From now on, a crash is printed before the program ends.
void PrintCrashes() {
  std::set_terminate(OnTerminate);  // for exceptions that nobody catches
  crashStack.load_here(MaxFrames);  // takes memory for a stack, because a program that has crashed can't do so
  std::thread(PrintCrash).detach();

  // If the program crashes because its stack is full, OnCrash has no room there. So it gets a stack of its own.
  static char reserve[64 * 1024];
  const stack_t stack{.ss_sp = reserve, .ss_flags = 0, .ss_size = sizeof(reserve)};
  sigaltstack(&stack, nullptr);
  for (const int signal : CrashSignals) {
    struct sigaction action = {};
    sigaction(signal, nullptr, &action);
    if (action.sa_handler != SIG_DFL) continue;  // a sanitizer reports this one itself
    action.sa_handler = OnCrash;
    action.sa_flags = SA_ONSTACK | SA_NODEFER;  // so that raising the signal again ends the program at once
    sigaction(signal, &action, nullptr);
  }
}

bool IsMessageForUser(const std::exception& error) {
  // An Error is for the user if it is exactly of this class. The classes that are derived from it stand for mistakes in
  // the code, except for those that are named here.
  const bool isPlainError = typeid(error) == typeid(Framework::Error);
  return isPlainError || dynamic_cast<const Framework::InvalidOperationError*>(&error) ||
         dynamic_cast<const Framework::ArgumentError*>(&error) || dynamic_cast<const Framework::FormatError*>(&error) ||
         dynamic_cast<const std::system_error*>(&error);
}

}  // namespace Engine
