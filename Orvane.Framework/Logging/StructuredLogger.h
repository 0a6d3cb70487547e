#pragma once

#include <exception>
#include <functional>
#include <string>
#include <utility>

// Some functions of the game's rules log mistakes in the configuration. The rules run in the client and in the server,
// and each of these has a log of its own. So the caller passes a StructuredLogger, whose Sink writes to the right log.
namespace Framework {

enum class LogLevel { Verbose, Debug, Information, Warning, Error, Fatal };

struct LogEvent {
  LogLevel Level;
  std::string Text;
  std::exception_ptr Exception;  // the error that is reported, or null
};

class StructuredLogger {
 public:
  using Sink = std::function<void(const LogEvent&)>;

  StructuredLogger(LogLevel minimumLevel, Sink sink) : _minimumLevel(minimumLevel), _sink(std::move(sink)) {}

  void Write(const LogEvent& event) const {
    if (event.Level >= _minimumLevel) _sink(event);
  }

 private:
  LogLevel _minimumLevel;
  Sink _sink;
};

}  // namespace Framework
