#pragma once

#include <exception>
#include <functional>
#include <string>
#include <utility>

// For rules that report what they meet and are run by client and server alike: whoever runs them gives them a logger
// with a sink of its own.
namespace Framework {

enum class LogLevel { Verbose, Debug, Information, Warning, Error, Fatal };

struct LogEvent {
  LogLevel Level;
  std::string Text;
  std::exception_ptr Exception;  // what went wrong, if anything did
};

class StructuredLogger {
 public:
  using Sink = std::function<void(const LogEvent&)>;

  // Events below the level are dropped.
  StructuredLogger(LogLevel minimumLevel, Sink sink) : _minimumLevel(minimumLevel), _sink(std::move(sink)) {}

  void Write(const LogEvent& event) const {
    if (event.Level >= _minimumLevel) _sink(event);
  }

 private:
  LogLevel _minimumLevel;
  Sink _sink;
};

}  // namespace Framework
