#pragma once

#include <algorithm>

#include "Orvane.Local.Shared/Avatars/DefaultAvatars.h"
#include "Orvane.Tools/Random/Random.h"

namespace Zendrik::Shared {

// Every picture that the client has without asking anybody.
inline constexpr auto AllLocalAvatars = [] {
  std::array<std::string_view, DefaultAvatars.size() + 1> all;
  *std::ranges::copy(DefaultAvatars, all.begin()).out = "avatar_facebook_default";
  return all;
}();

// For a stranger, or a picture that didn't load. Never the first.
inline std::string_view RandomAvatar(Tools::Random& random) {
  return DefaultAvatars[static_cast<std::size_t>(1 + random.Next(static_cast<int>(DefaultAvatars.size()) - 1))];
}

}  // namespace Zendrik::Shared
