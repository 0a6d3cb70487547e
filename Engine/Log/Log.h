#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Events/Event.h"

// What the engine and the game have to say. An entry is printed at once and then raised as an event on the main thread:
// entries of other threads when the next frame begins.
namespace Engine {

class Entity;

enum class LogKind { Message, Warning, Error, Exception };

struct LogEntry {
  LogKind Kind;
  std::string Text;
  std::string Stack;  // where its exception was thrown first, as StackOf tells it; "" if there is none
  const Entity* Context = nullptr;
};

class Log {
 public:
  // The context is the object that the entry is about; only the main thread may name one.
  static void Message(std::string_view text, const Entity* context = nullptr);
  static void Warning(std::string_view text, const Entity* context = nullptr);
  // The cause is the exception that the text tells of. Within a catch block, that is the caught one.
  static void Error(std::string_view text, const Entity* context = nullptr,
                    const std::exception_ptr& cause = std::current_exception());
  static void Exception(const std::exception_ptr& exception, const Entity* context = nullptr);

  static Framework::Event<const LogEntry&>& Written();

  // Raises the entries of other threads; the frame loop calls it.
  static void Deliver();
};

// Runs what must not stop its caller: an exception is logged, and a cancellation ends it quietly.
template <class F>
void Guard(F&& call, const Entity* context = nullptr) noexcept {
  try {
    call();
  } catch (const Framework::CancelledError&) {
  } catch (...) {
    Log::Exception(std::current_exception(), context);
  }
}

// An event of the engine: an error of one handler is logged, and the others are still called.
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
