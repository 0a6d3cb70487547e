#include "Engine/Log/Log.h"

#include <poll.h>
#include <unistd.h>

#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "Engine/Log/Output.h"
#include "Engine/Log/StackTraces.h"
#include "Engine/Objects/Entity.h"

namespace Engine {
namespace {

const std::thread::id MainThread = std::this_thread::get_id();

std::mutex OthersMutex;
std::vector<LogEntry> OfOtherThreads;  // raised by the main thread in the next frame

constexpr const char* KindNames[] = {"", "warning: ", "error: ", "exception: "};

// If an error comes again and again, its stack is only written once.
void Print(const LogEntry& entry) {
  std::string line = KindNames[static_cast<int>(entry.Kind)] + entry.Text;
  if (entry.Context) line += " [" + ToText(*entry.Context) + "]";
  line += '\n';

  static std::mutex mutex;
  static auto& lastStack = *new std::string;  // never destroyed, for the log is also used while the program ends
  static bool wasPrinted = true;
  const std::lock_guard lock(mutex);

  // If nobody reads the log, only the first line may hold up the game. The next ones are dropped until there is room.
  pollfd log{STDERR_FILENO, POLLOUT, 0};
  if (!wasPrinted && poll(&log, 1, /*milliseconds=*/0) == 0) return;

  if (!entry.Stack.empty()) {
    line += entry.Stack == lastStack ? "at the same place as before" : entry.Stack;
    line += '\n';
  }
  wasPrinted = TryPrint(line, /*patienceMs=*/100);
  if (wasPrinted && !entry.Stack.empty()) lastStack = entry.Stack;
}

// If a listener throws an error, this error is only printed. If the listeners were told about it too, the same one
// could throw again, without an end.
void Raise(const LogEntry& entry) noexcept {
  try {
    Log::Written().Raise(entry);
  } catch (...) {
    const std::exception_ptr exception = std::current_exception();
    Print({LogKind::Exception, Framework::Describe(exception), StackOf(exception)});
  }
}

// Listeners are only called in the main thread, so the entries of other threads wait until Log::Deliver.
void Write(LogEntry entry) {
  Print(entry);
  if (std::this_thread::get_id() == MainThread) {
    Raise(entry);
  } else {
    const std::lock_guard lock(OthersMutex);
    OfOtherThreads.push_back(std::move(entry));
  }
}

}  // namespace

void Log::Message(std::string_view text, const Entity* context) {
  Write({LogKind::Message, std::string(text), {}, context});
}

void Log::Warning(std::string_view text, const Entity* context) {
  Write({LogKind::Warning, std::string(text), {}, context});
}

void Log::Error(std::string_view text, const Entity* context, const std::exception_ptr& cause,
                const std::type_info* missing) {
  Write({LogKind::Error, std::string(text), StackOf(cause), context, missing});
}

void Log::Exception(const std::exception_ptr& exception, const Entity* context) {
  Write({LogKind::Exception, Framework::Describe(exception), StackOf(exception), context});
}

Framework::Event<const LogEntry&>& Log::Written() {
  static Framework::Event<const LogEntry&> written;
  return written;
}

void Log::Deliver() {
  std::vector<LogEntry> entries;
  {
    const std::lock_guard lock(OthersMutex);
    entries.swap(OfOtherThreads);
  }
  for (const LogEntry& entry : entries) Raise(entry);
}

}  // namespace Engine
