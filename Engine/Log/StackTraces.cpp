#include "Engine/Log/StackTraces.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <fmt/format.h>

#include <algorithm>
#include <mutex>
#include <new>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Engine/Log/Backward.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

// An exception that wasn't destroyed yet, because it is being handled or is kept in a promise, for example.
struct LivingException {
  backward::StackTrace Stack;  // addresses alone: their names are looked up only if the exception is logged
  void (*Destroy)(void*);
};

struct LivingExceptions {
  std::mutex Mutex;
  std::unordered_map<std::uintptr_t, LivingException> ByKey;

  // Returns the inverted address of the exception. If the map held the address itself, LeakSanitizer would believe that
  // the exception is still in use, and never report it.
  static std::uintptr_t KeyOf(const void* exception) { return ~reinterpret_cast<std::uintptr_t>(exception); }

  // Never destroyed, for exceptions may still be thrown while the program ends.
  static LivingExceptions& Instance() {
    static auto& instance = *new LivingExceptions;
    return instance;
  }
};

// The C++ library calls this when an exception is destroyed whose call stack TryNoteStack has noted. Forgets this
// stack, because another exception may get the same address later, and then calls the exception's own destructor.
void DestroyException(void* exception) {
  LivingExceptions& living = LivingExceptions::Instance();
  std::unique_lock lock(living.Mutex);
  const auto destroyed = living.ByKey.extract(LivingExceptions::KeyOf(exception));
  lock.unlock();
  if (destroyed.mapped().Destroy) destroyed.mapped().Destroy(exception);
}

// True while this thread notes the stack of an exception. If that throws an exception itself, no stack is noted for
// this second one.
thread_local bool isNoting = false;

// Notes the call stack of an exception, beginning with the function that contains the address `caller`. `destroy` is
// the exception's destructor, which DestroyException will call. Returns false if no memory is left for the stack.
bool TryNoteStack(const void* exception, void* caller, void (*destroy)(void*)) {
  try {
    LivingException noted{{}, destroy};
    noted.Stack.load_from(caller);
    LivingExceptions& living = LivingExceptions::Instance();
    const std::lock_guard lock(living.Mutex);
    living.ByKey.insert_or_assign(LivingExceptions::KeyOf(exception), std::move(noted));
    return true;
  } catch (...) {
    return false;
  }
}

using InitException = abi::__cxa_refcounted_exception*(void*, std::type_info*, void (*)(void*));

}  // namespace
}  // namespace Engine

// The C++ library calls this for each exception that is thrown, or made by std::make_exception_ptr, but not for one
// that is thrown again. This definition replaces the one in the library. It notes the stack, and then calls the
// replaced function.
extern "C" abi::__cxa_refcounted_exception* abi::__cxa_init_primary_exception(void* exception, std::type_info* type,
                                                                              void (*destroy)(void*)) noexcept {
  using namespace Engine;
  static auto* const initException = reinterpret_cast<InitException*>(dlsym(RTLD_NEXT, "__cxa_init_primary_exception"));

  // If no memory is left, TryNoteStack itself throws an exception, and so this function is called again. The stack of
  // this second exception isn't noted, because that would throw a third one, and so on without an end.
  if (isNoting) return initException(exception, type, destroy);
  isNoting = true;
  // The stack begins with the caller of this function. The return address belongs to the code after the call, which may
  // already be another line. So 1 is subtracted.
  void* const caller = static_cast<char*>(__builtin_return_address(0)) - 1;
  const bool isNoted = TryNoteStack(exception, caller, destroy);
  isNoting = false;
  // DestroyException forgets the noted stack, and then calls `destroy`.
  return initException(exception, type, isNoted ? &DestroyException : destroy);
}

namespace Engine {
namespace {

// The folder in which the game was built, with a slash at its end. The files in a call stack are named without it.
constexpr std::string_view ProjectFolder =
    std::string_view(__FILE__).substr(0, std::string_view(__FILE__).rfind("Engine/Log/"));

// The functions in these files only pass calls on, as an Event does when it calls its listeners. Such functions are
// left out of a stack, unless they have thrown the exception themselves.
constexpr std::string_view FilesThatPassCallsOn[] = {"Engine/Log/Log.h", "Orvane.Framework/Events/",
                                                     "Orvane.Framework/Fields/FunctionRef.h",
                                                     "Orvane.Framework/Promises/"};

struct Frame {
  std::string Line;  // "at Engine::Files::Read(std::string const&) const (Engine/Storage/Files.cpp:57)\n"
  bool PassesCallOn;
};

void AddFrame(std::vector<Frame>& frames, const std::string& function,
              const backward::ResolvedTrace::SourceLoc& place) {
  std::string_view file = place.filename;
  if (!file.starts_with(ProjectFolder)) return;
  file.remove_prefix(ProjectFolder.size());
  std::string line = fmt::format("at {} ({}:{})\n", function, file, place.line);
  // The name of a lambda contains the path of its file. The project's folder is removed from this path too.
  for (std::size_t at = 0; (at = line.find(ProjectFolder, at)) != line.npos;) line.erase(at, ProjectFolder.size());

  // DescribeStack leaves out functions that only pass calls on.
  const bool passesCallOn =
      std::ranges::any_of(FilesThatPassCallsOn, [&](std::string_view start) { return file.starts_with(start); });
  frames.push_back({std::move(line), passesCallOn});
}

// Returns the functions to which the code at this address belongs. If the compiler has inlined functions there, they
// come first, beginning with the innermost one. The function that contains them comes last. Only one thread may call
// this at a time.
const std::vector<Frame>& FramesAt(void* address) {
  // Finding the functions takes milliseconds, so the results are kept for the next time.
  static auto& known = *new std::unordered_map<void*, std::vector<Frame>>;
  if (const auto found = known.find(address); found != known.end()) return found->second;

  // The innermost function has reached the line resolved.source, and each other one the line where the function before
  // it was inlined.
  static auto& resolver = *new backward::TraceResolver;
  const backward::ResolvedTrace resolved = resolver.resolve(backward::Trace(address, 0));
  std::vector<Frame> frames;
  backward::ResolvedTrace::SourceLoc place = resolved.source;
  for (const backward::ResolvedTrace::SourceLoc& inlined : resolved.inliners) {
    AddFrame(frames, inlined.function, place);
    place = inlined;
  }
  AddFrame(frames, resolved.object_function, place);

  // AddFrame only adds functions of the game. Those of a library are listed with the library's file. PassesCallOn is
  // true for functions that DescribeStack leaves out, such as that of an Event, which only calls others.
  const std::string& file = resolved.object_filename;
  const bool isOfLibrary = !file.empty() && !IsProgram(file);
  if (isOfLibrary) {
    const std::string& function = resolved.object_function;
    frames.push_back(
        {.Line = fmt::format("at {} ({})\n", function.empty() ? "?" : function, file), .PassesCallOn = false});
  }
  return known.emplace(address, std::move(frames)).first->second;
}

}  // namespace

// Returns the stack that __cxa_init_primary_exception has noted above when the exception was thrown.
std::string StackOf(const std::exception_ptr& exception) {
  if (!exception) return {};
  const void* address = nullptr;
  try {
    std::rethrow_exception(exception);
  } catch (const std::exception& thrown) {
    const auto* const error = dynamic_cast<const Framework::Error*>(&thrown);
    if (error && error->Inner()) return StackOf(error->Inner());  // of the error that has caused this one
    address = dynamic_cast<const void*>(&thrown);
  } catch (...) {
    return {};
  }

  try {
    // The stack isn't copied: if no memory was left for the copy, another exception would be thrown while the mutex is
    // locked, and noting its stack would wait for the mutex forever. The noted stack exists as long as its exception.
    const backward::StackTrace* stack = nullptr;
    {
      LivingExceptions& living = LivingExceptions::Instance();
      const std::lock_guard lock(living.Mutex);
      const auto found = living.ByKey.find(LivingExceptions::KeyOf(address));
      if (found != living.ByKey.end()) stack = &found->second.Stack;
    }
    return stack ? DescribeStack({stack->begin(), stack->size()}) : "";
  } catch (const std::bad_alloc&) {
    // No memory is left to describe the stack. This error must be caught: for one that nobody catches, the system calls
    // OnTerminate at once, before DescribeStack has released its mutex. OnTerminate would call this function again,
    // which would wait for the mutex forever.
    return {};
  }
}

std::string DescribeStack(std::span<void* const> addresses, pid_t process) {
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  DescribedProcess = process;  // FramesAt looks up the functions there
  // For this process, dladdr says whether an address belongs to the game's program or to a library. `game` stands for
  // the program, because this function belongs to it.
  const bool isThisProcess = process == 0;
  Dl_info game{}, object{};
  dladdr(reinterpret_cast<const void*>(&DescribeStack), &game);

  std::string text;
  for (void* const address : addresses) {
    const bool isOfGame = dladdr(address, &object) != 0 && object.dli_fbase == game.dli_fbase;
    if (isThisProcess && !isOfGame) continue;  // functions of libraries are only listed for a process that has crashed

    // An address belongs to several functions if the compiler has inlined some. Those that only pass calls on, as an
    // Event does, are left out. But the first function in the text is always listed, because it has thrown the
    // exception.
    for (const Frame& frame : FramesAt(address)) {
      if (text.empty() || !frame.PassesCallOn) text += frame.Line;
    }
  }
  if (!text.empty()) text.pop_back();
  return text;
}

}  // namespace Engine
