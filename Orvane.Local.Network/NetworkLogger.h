#pragma once

#include <string>

namespace Network {

// The log of the session with the game server. Texts that are logged must not contain the player's tokens.
class INetworkLogger {
 public:
  virtual ~INetworkLogger() = default;

  // Returns false if debug lines are thrown away. The caller can then save the time to write them.
  virtual bool KeepsDebug() const { return true; }
  virtual void Debug(const std::string& text) = 0;
  virtual void Warning(const std::string& text) = 0;
  virtual void Error(const std::string& text) = 0;
};

}  // namespace Network
