#pragma once

#include <deque>

#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// Players with about the same score chat together.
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
