#pragma once

#include <algorithm>

#include "Orvane.Local.Shared/Avatars/DefaultAvatars.h"
#include "Orvane.Tools/Random/Random.h"

namespace Zendrik::Shared {

// The ids of the avatar pictures that are installed with the client, so that it needn't load them from a server.
inline constexpr auto AllLocalAvatars = [] {
  std::array<std::string_view, DefaultAvatars.size() + 1> all;
  std::ranges::copy(DefaultAvatars, all.begin());
  all.back() = "avatar_facebook_default";
  return all;
}();

// For a player who has no avatar, or whose picture couldn't be loaded. It can be any default avatar except the first.
inline std::string_view RandomAvatar(Tools::Random& random) {
  constexpr int count = DefaultAvatars.size();
  const int index = 1 + random.Next(count - 1);
  return DefaultAvatars[static_cast<std::size_t>(index)];
}

}  // namespace Zendrik::Shared
