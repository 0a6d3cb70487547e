#pragma once

#include <algorithm>
#include <cstdint>

#include "Orvane.Local.Shared/Avatars/DefaultAvatars.h"

namespace Zendrik::Shared {

// Every picture that the client has without asking anybody.
inline constexpr auto AllLocalAvatars = [] {
  std::array<std::string_view, DefaultAvatars.size() + 1> all;
  *std::ranges::copy(DefaultAvatars, all.begin()).out = "avatar_facebook_default";
  return all;
}();

// For a picture that can't be had: the same id has the same face everywhere, and never the first. Who has no picture is
// a silhouette.
inline std::string_view StandInAvatar(std::string_view id) {
  if (id.empty()) return AllLocalAvatars.back();
  std::uint32_t sum = 0;
  for (const char each : id) sum = sum * 31 + static_cast<unsigned char>(each);
  return DefaultAvatars[1 + sum % (DefaultAvatars.size() - 1)];
}

}  // namespace Zendrik::Shared
