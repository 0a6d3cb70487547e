#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <typeinfo>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Events/Event.h"

// The log of the engine and the game. Each entry is printed at once, unless nobody reads the output, and then raised as
// an event, always on the main thread: an entry from another thread is raised when the next frame begins.
namespace Engine {

class Entity;

enum class LogKind { Message, Warning, Error, Exception };

struct LogEntry {
  LogKind Kind;
  std::string Text;
  std::string Stack;  // where its exception was thrown first, as StackOf tells it; "" if there is none
  const Entity* Context = nullptr;
  const std::type_info* Missing = nullptr;  // the class of an asset that was asked for and doesn't exist
};

class Log {
 public:
  // `context` is the object that the entry is about. Only the main thread may pass one.
  static void Message(std::string_view text, const Entity* context = nullptr);
  static void Warning(std::string_view text, const Entity* context = nullptr);
  // `cause` is the exception that has led to the error: by default, the one that is being caught. For `missing`, see
  // LogEntry.
  static void Error(std::string_view text, const Entity* context = nullptr,
                    const std::exception_ptr& cause = std::current_exception(),
                    const std::type_info* missing = nullptr);
  static void Exception(const std::exception_ptr& exception, const Entity* context = nullptr);

  // Raised for each entry.
  static Framework::Event<const LogEntry&>& Written();

  // Tells the listeners about the entries that other threads have written. Called by the frame loop.
  static void Deliver();
};

// Calls a function whose errors must not reach the caller: an exception is logged. A CancelledError isn't even logged,
// because it only means that a wait was called off.
template <class F>
void Guard(F&& call, const Entity* context = nullptr) noexcept {
  try {
    call();
  } catch (const Framework::CancelledError&) {
  } catch (...) {
    Log::Exception(std::current_exception(), context);
  }
}

// An event whose handlers can't disturb each other: if one throws, the error is logged, and the others are still
// called.
template <class... Args>
class Signal : public Framework::Event<Args...> {
 public:
  void Raise(Args... args) const {
    if (!this->_subscribers || this->_subscribers->Count() == 0) return;
    const Framework::Events::Subscribers::Raise raise(*this->_subscribers);
    raise.ForEach([&](void* object, Framework::Events::AnyFunction function) {
      Guard([&] {
        reinterpret_cast<typename Framework::Event<Args...>::HandlerType::Function>(function)(object, args...);
      });
    });
  }
};

}  // namespace Engine
