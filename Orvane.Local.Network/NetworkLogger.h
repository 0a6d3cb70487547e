#pragma once

#include <string>

namespace Network {

// The session's log. No text that goes here holds a token.
class INetworkLogger {
 public:
  virtual ~INetworkLogger() = default;

  // Whether anybody keeps the debug lines; for those that take long to write.
  virtual bool KeepsDebug() const { return true; }
  virtual void Debug(const std::string& text) = 0;
  virtual void Warning(const std::string& text) = 0;
  virtual void Error(const std::string& text) = 0;
};

}  // namespace Network
