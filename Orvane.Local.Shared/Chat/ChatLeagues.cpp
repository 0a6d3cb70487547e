#include "Orvane.Local.Shared/Chat/ChatLeagues.h"

#include <fmt/format.h>

#include <limits>

namespace Zendrik::Shared {

ChatLeagues::ChatLeagues() {
  const auto add = [this](std::int64_t minScore, std::int64_t maxScore) {
    _leagues.emplace_back(fmt::format("League_{}_{}", minScore, maxScore), *this, ChatLeagueRules{minScore, maxScore});
  };
  for (int score = 0; score <= 56; score += 8) add(score, score + 7);
  add(63, 70);  // the league before this one already ends at 63; the server has the same leagues, so that stays
  add(71, 100);
  for (int score = 101; score <= 491; score += 10) add(score, score + 9);
  _leagues.emplace_back("League_LAST", *this, ChatLeagueRules{501, std::numeric_limits<std::int64_t>::max()});
}

}  // namespace Zendrik::Shared
