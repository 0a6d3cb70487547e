#pragma once

namespace Zendrik::Shared {

// The server sends the list of the best clans page by page.
struct RatingListDescription {
  int PageSize;
  int MaxPagesCount;
};
inline constexpr RatingListDescription ClanRatingListDescription{.PageSize = 10, .MaxPagesCount = 100};

}  // namespace Zendrik::Shared
