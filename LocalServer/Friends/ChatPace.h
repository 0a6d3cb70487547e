#pragma once

#include <cstdint>
#include <cstdlib>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"

namespace LocalServer {

// Keeps a player from flooding others with text, in the chat as well as in encounters.
struct ChatPace {
  static constexpr const char* RecordName = "chat_pace";
  std::vector<std::int64_t> Times;  // when the player has written their latest lines

  // Returns false if the line must be refused. The game's own client never writes that fast.
  bool TryAdd(std::int64_t now) {
    using Guard = Zendrik::Shared::ChatAntiSpam;
    std::erase_if(Times, [now](std::int64_t time) { return std::abs(now - time) >= Guard::Period; });
    if (Times.size() >= Guard::MostAtServer) return false;
    Times.push_back(now);
    return true;
  }

  static constexpr Framework::Members<&ChatPace::Times> DeclareFields{};
};

}  // namespace LocalServer
