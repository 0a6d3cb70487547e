#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Network/NetworkLogger.h"

namespace Network {

// Keeps the lines of the session's log, each after its level: "E: text".
class TestLog final : public INetworkLogger {
 public:
  bool KeepsDebug() const override { return IsKeeping; }
  void Debug(const std::string& text) override { Keep("D: ", text); }
  void Warning(const std::string& text) override { Keep("W: ", text); }
  void Error(const std::string& text) override { Keep("E: ", text); }

  std::vector<std::string> Lines;
  bool IsKeeping = true;

 private:
  void Keep(const char* level, const std::string& text) {
    if (IsKeeping) Lines.push_back(level + text);
  }
};

}  // namespace Network
