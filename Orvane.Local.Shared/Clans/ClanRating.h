#pragma once

namespace Zendrik::Shared {

// How a rating list comes from the server.
struct RatingListDescription {
  int PageSize;
  int MaxPagesCount;
};
inline constexpr RatingListDescription ClanRatingListDescription{10, 100};

}  // namespace Zendrik::Shared
