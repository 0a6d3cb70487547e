#include "Engine/Log/StackTraces.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <pty.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Log/Crashes.h"
#include "Engine/Log/Log.h"

#if __has_feature(thread_sanitizer)
// In the process that prints a crash, ThreadSanitizer starts a thread of its own, and reports that this takes memory.
extern "C" const char* __tsan_default_suppressions() {
  return "signal:PrintInSecondProcess";
}
#endif

namespace Engine {
namespace {

int ThirdOf(const std::vector<int>& numbers) {
  return numbers.at(2);
}
constexpr int LineOfMistake = __LINE__ - 2;

Framework::Awaiter<> FailAfterAWait() {
  co_await NextFrame();
  ThirdOf({});
}

void FailAndReportIt() {
  try {
    ThirdOf({});
  } catch (...) {
    throw Framework::Error("There is no third.", std::current_exception());
  }
}

TEST(StackTraces, TheLogTellsWhereAnExceptionWasThrownFirst) {
  const std::pair<const char*, std::function<void()>> failures[] = {
      {"TestBody", [] { Guard([] { ThirdOf({}); }); }},
      {"FailAfterAWait", [] { Forget(FailAfterAWait()); }},
      {"Workers", [] { Forget(OnWorker([] { ThirdOf({}); })); }},
      {"FailAndReportIt", [] { Guard(FailAndReportIt); }},
  };
  for (const auto& [caller, fail] : failures) {
    std::string stack;
    const Framework::Listener log(Log::Written(), [&](const LogEntry& entry) { stack = entry.Stack; });
    FrameLoop loop;
    fail();
    for (int i = 0; i < 3; ++i) loop.Step(std::chrono::milliseconds(1));
    const std::string place = fmt::format(" (Engine/Tests/StackTraces.cpp:{})", LineOfMistake);
    EXPECT_THAT(stack.substr(0, stack.find('\n')), AllOf(testing::HasSubstr("ThirdOf"), testing::EndsWith(place)));
    EXPECT_THAT(stack, testing::HasSubstr(caller));
  }
}

// Thousands of failures at the same place must not fill the disk.
TEST(StackTraces, TheLogRepeatsNoStack) {
  testing::internal::CaptureStderr();
  for (int i = 0; i < 3; ++i) Guard([] { ThirdOf({}); });
  const std::string log = testing::internal::GetCapturedStderr();
  EXPECT_NE(log.find("ThirdOf"), log.npos);
  EXPECT_EQ(log.find("ThirdOf"), log.rfind("ThirdOf"));
}

// While this exists, the standard error output leads to a pipe or a terminal, which only the test may read.
struct OwnOutput {
  explicit OwnOutput(bool isTerminal) {
    int ends[2];
    EXPECT_EQ(isTerminal ? openpty(&ends[0], &ends[1], nullptr, nullptr, nullptr) : pipe(ends), 0);
    fcntl(ends[0], F_SETFL, O_NONBLOCK);
    dup2(ends[1], STDERR_FILENO);
    close(ends[1]);
    _reader = ends[0];
    alarm(10);  // so that no test hangs
  }
  ~OwnOutput() {
    alarm(0);
    dup2(_usual, STDERR_FILENO);
    close(_usual);
    close(_reader);
  }
  std::string Read() const {
    std::string text;
    for (char next; read(_reader, &next, 1) == 1;) text += next;
    return text;
  }

 private:
  const int _usual = dup(STDERR_FILENO);
  int _reader;
};

TEST(Log, GoesOnWhenItIsReadAgainAndHoldsUpNobodyUntilThen) {
  for (const bool isTerminal : {false, true}) {
    const OwnOutput output(isTerminal);
    const auto start = std::chrono::steady_clock::now();
    const std::string line(100, 'a');
    for (int i = 0; i < 1000; ++i) Log::Message(line);  // neither a pipe nor a terminal has room for so much
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
    output.Read();
    Log::Message("the next line");
    EXPECT_THAT(output.Read(), testing::HasSubstr("the next line"));
  }
}

TEST(Crashes, AMistakeInTheCodeIsNoMessageForTheUser) {
  EXPECT_TRUE(IsMessageForUser(Framework::Error("The first scene is damaged.")));
  EXPECT_TRUE(IsMessageForUser(Framework::InvalidOperationError("Another game is using this folder.")));
  EXPECT_TRUE(IsMessageForUser(std::filesystem::filesystem_error("data", std::error_code())));
  EXPECT_FALSE(IsMessageForUser(Framework::IndexError()));
  EXPECT_FALSE(IsMessageForUser(std::out_of_range("vector")));
  EXPECT_FALSE(IsMessageForUser(std::bad_alloc()));
}

int (*volatile nothing)() = nullptr;

int CallNothing() {
  return nothing() + 1;
}

// Lets the game print its crashes also under a sanitizer.
void PrintOwnCrashes() {
  std::signal(SIGSEGV, SIG_DFL);  // a sanitizer would report the crash itself
  PrintCrashes();
#if __has_feature(address_sanitizer)
  // PrintCrashes gives SIGSEGV a stack of its own. Under AddressSanitizer, vfork crashes there.
  const stack_t none{.ss_sp = nullptr, .ss_flags = SS_DISABLE, .ss_size = 0};
  sigaltstack(&none, nullptr);
#endif
}

TEST(CrashesDeathTest, ACallOfANullPointerTellsWhoCalled) {
  const auto crash = [] {
    PrintOwnCrashes();
    CallNothing();
  };
  EXPECT_EXIT(crash(), testing::KilledBySignal(SIGSEGV),
              "crash: Segmentation fault\nat .*CallNothing.*StackTraces.cpp");
}

TEST(CrashesDeathTest, ACrashEndsTheProgramAlsoIfNobodyReadsIt) {
  const auto crash = [] {
    PrintOwnCrashes();
    const OwnOutput pipe(/*isTerminal=*/false);
    fcntl(STDERR_FILENO, F_SETFL, O_NONBLOCK);
    while (write(STDERR_FILENO, "", 1) == 1) continue;  // until the pipe is full
    fcntl(STDERR_FILENO, F_SETFL, 0);
    CallNothing();
  };
  EXPECT_EXIT(crash(), testing::KilledBySignal(SIGSEGV), "");
}

// A feature that fails at every tick must not hold up the game each time.
TEST(StackTraces, OnlyTheFirstLookAtAPlaceTakesTime) {
  const auto look = [](int times) {
    for (int i = 0; i < times; ++i) {
      try {
        ThirdOf({});
      } catch (...) {
        StackOf(std::current_exception());
      }
    }
  };
  look(1);
  const auto start = std::chrono::steady_clock::now();
  look(100);  // each would take 10 ms or more, if it was like the first one
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
}

}  // namespace
}  // namespace Engine
