#pragma once

#include <deque>

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// Each league can have a chat of its own, so that players with about the same score talk to each other. LocalServer has
// one chat for all.
struct ChatLeagueRules {
  std::int64_t MinScore;
  std::int64_t MaxScore;
};
using ChatLeagueDescription = StaticItem<struct ChatLeagues, ChatLeagueRules>;
struct ChatLeagues : Enum<ChatLeagueDescription> {
  ChatLeagues();

 private:
  std::deque<ChatLeagueDescription> _leagues;
};

}  // namespace Zendrik::Shared
