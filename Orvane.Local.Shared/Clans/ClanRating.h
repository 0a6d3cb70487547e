#pragma once

namespace Zendrik::Shared {

// The server sends a list of the best clans page by page. This says how long a page is, and how many there are at most.
struct RatingListDescription {
  int PageSize;
  int MaxPagesCount;
};
inline constexpr RatingListDescription ClanRatingListDescription{.PageSize = 10, .MaxPagesCount = 100};

}  // namespace Zendrik::Shared
