#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Network/NetworkLogger.h"

namespace Network {

// Keeps the lines of the session's log, each after its level: "E: text".
class TestLog final : public INetworkLogger {
 public:
  void Debug(const std::string& text) override { Lines.push_back("D: " + text); }
  void Warning(const std::string& text) override { Lines.push_back("W: " + text); }
  void Error(const std::string& text) override { Lines.push_back("E: " + text); }

  std::vector<std::string> Lines;
};

}  // namespace Network
