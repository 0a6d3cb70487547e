#pragma once

#include <cstdint>
#include <cstdlib>
#include <vector>

#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"

namespace LocalServer {

// A record of each player: how fast they write to others, wherever that is.
struct ChatPace {
  static constexpr const char* RecordName = "chat_pace";
  std::vector<std::int64_t> Times;  // of the player's latest lines

  // False for more lines in a row than the game itself sends.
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
