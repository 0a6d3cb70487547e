#include "Engine/Log/Crashes.h"

#include <execinfo.h>
#include <fmt/format.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <ucontext.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <exception>
#include <span>
#include <string_view>
#include <system_error>
#include <typeinfo>
#include <vector>

#include "Engine/Log/Output.h"
#include "Engine/Log/StackTraces.h"
#include "Orvane.Framework/Errors/Errors.h"

// A thread that crashes may hold the locks of malloc or of the standard streams, and its memory may be broken. So it
// only notes its stack. A second process, which runs the same program, finds the names of the functions and prints
// them.
namespace Engine {
namespace {

constexpr int CrashSignals[] = {SIGABRT, SIGBUS, SIGFPE, SIGILL, SIGSEGV};
constexpr int MaxFrames = 64;
constexpr const char* DescriberName = "describe-crash";

std::atomic<pid_t> crashedThread = 0;  // that of the first crash

// Gives up after a second, because a program that has crashed must end soon.
void PrintText(std::string_view text) {
  TryPrint(text, /*patienceMs=*/1000);
}

// Prints the functions at these addresses. This process has crashed, and its memory may be broken, so it can't do this
// itself. Instead, it starts the same program once more. The new process asks the system what lies where in the memory
// of its parent, which is this one.
void PrintInSecondProcess(std::span<void* const> addresses) {
  static char texts[MaxFrames][20];                        // the addresses as texts, such as "0x55d56893e3da"
  const char* arguments[MaxFrames + 2] = {DescriberName};  // tells the new process what it is for
  for (std::size_t i = 0; i < addresses.size(); ++i) {
    fmt::format_to(texts[i], "{}", addresses[i]);
    arguments[i + 1] = texts[i];
  }

  const pid_t process = vfork();
  if (process == 0) {
    close_range(3, ~0U, 0);  // this process may have used up all descriptors, and the new one needs some
    // Without environment variables, which could make libdw search the web for the functions of libraries.
    char* const environment[] = {nullptr};
    execve("/proc/self/exe", const_cast<char**>(arguments), environment);
    _exit(1);
  }
  // Waits until the process has ended, but for 8 s at most.
  for (int i = 0; i < 800 && waitpid(process, nullptr, WNOHANG) == 0; ++i) usleep(10'000);
}

// The system calls this before main. In a second process that PrintInSecondProcess has started, prints the functions,
// and ends.
[[gnu::constructor]] void DescribeCrash(int count, char** arguments) {
  if (count == 0 || arguments[0] != std::string_view(DescriberName)) return;
  std::vector<void*> addresses;
  for (int i = 1; i < count; ++i) {
    addresses.push_back(reinterpret_cast<void*>(std::strtoull(arguments[i], nullptr, 16)));
  }
  PrintText(DescribeStack(addresses, getppid()) + '\n');
  _exit(0);
}

// If the program has called a null pointer, or another one behind which there is no function, its stack can't be read
// from there. So this goes back to the caller, whose address is on top of the stack. `context` holds the registers at
// the crash.
void LeaveMissingFunction([[maybe_unused]] const siginfo_t& info, [[maybe_unused]] void* context) {
#ifdef __x86_64__
  auto& registers = static_cast<ucontext_t*>(context)->uc_mcontext.gregs;
  const bool isMissing = info.si_signo == SIGSEGV && reinterpret_cast<greg_t>(info.si_addr) == registers[REG_RIP];
  if (!isMissing) return;
  registers[REG_RIP] = *reinterpret_cast<const greg_t*>(registers[REG_RSP]) - 1;  // the call stands before this address
  registers[REG_RSP] += sizeof(greg_t);
#endif
}

// The system calls this when the program crashes. It may only call what needs neither memory nor a lock.
void OnCrash(int signal, siginfo_t* info, void* context) {
  pid_t crashed = 0;
  const bool isFirst = crashedThread.compare_exchange_strong(crashed, gettid());
  if (isFirst) {
    char line[64];
    char* const end = fmt::format_to_n(line, sizeof(line), "crash: {}\n", sigdescr_np(signal)).out;
    PrintText({line, end});

    LeaveMissingFunction(*info, context);  // if it has called a null pointer, the stack begins with the caller
    void* addresses[MaxFrames];
    const int count = backtrace(addresses, MaxFrames);
    // The first two are this function, and the one by which the system has called it. The third one has crashed. All
    // others have called the one before them, and would go on after this call, which may be the next line. So 1 is
    // subtracted from their addresses.
    for (int i = 3; i < count; ++i) addresses[i] = static_cast<char*>(addresses[i]) - 1;
    if (count > 2) PrintInSecondProcess({addresses + 2, addresses + count});
  } else if (crashed != gettid()) {
    // Another thread has crashed before. The program ends as soon as that crash is printed.
    while (true) pause();
  }
  // Otherwise, printing the crash has led to another one in this thread. The program then ends at once.

  // Sends the signal again, with the same information, which a core dump shows. This time it ends the program, as soon
  // as this function returns.
  std::signal(signal, SIG_DFL);
  syscall(SYS_rt_tgsigqueueinfo, getpid(), gettid(), signal, info);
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
    // This stack was noted at the throw. The functions that led there may have ended by now.
    PrintText(StackOf(exception) + '\n');
  }
  std::abort();
}

}  // namespace

void PrintCrashes() {
  std::set_terminate(OnTerminate);  // for exceptions that nobody catches
  void* address;
  backtrace(&address, 1);  // the first call loads a library, which a program that has crashed can't do

  // If the stack is full, the signal is SIGSEGV, and OnCrash has no room there. So for this signal, it gets a stack of
  // its own. The other signals don't need it. Under AddressSanitizer, it would even keep OnCrash from starting the
  // process that prints the crash.
  static char reserve[64 * 1024];
  const stack_t stack{.ss_sp = reserve, .ss_flags = 0, .ss_size = sizeof(reserve)};
  sigaltstack(&stack, nullptr);
  for (const int signal : CrashSignals) {
    struct sigaction action = {};
    sigaction(signal, nullptr, &action);
    if (action.sa_handler != SIG_DFL) continue;  // a sanitizer reports this one itself
    action.sa_sigaction = OnCrash;
    action.sa_flags = signal == SIGSEGV ? SA_SIGINFO | SA_ONSTACK : SA_SIGINFO;
    sigaction(signal, &action, nullptr);
  }
}

// If such an error ends the program, only its text is shown. Any other one counts as a crash.
bool IsMessageForUser(const std::exception& error) {
  // An Error is for the user if it is exactly of this class. The classes that are derived from it stand for mistakes in
  // the code, except for those that are named here.
  const bool isPlainError = typeid(error) == typeid(Framework::Error);
  return isPlainError || dynamic_cast<const Framework::InvalidOperationError*>(&error) ||
         dynamic_cast<const Framework::ArgumentError*>(&error) || dynamic_cast<const Framework::FormatError*>(&error) ||
         dynamic_cast<const std::system_error*>(&error);
}

}  // namespace Engine
