#pragma once

#include <array>
#include <string_view>

namespace Zendrik::Shared {

// The ids of the pictures that every player can choose as their avatar.
inline constexpr std::array<std::string_view, 19> DefaultAvatars = {
    "avatar_0",  "avatar_1",  "avatar_2",  "avatar_3",  "avatar_4",  "avatar_5",  "avatar_6",
    "avatar_7",  "avatar_8",  "avatar_9",  "avatar_10", "avatar_11", "avatar_12", "avatar_13",
    "avatar_14", "avatar_15", "avatar_16", "avatar_17", "avatar_18"};

}  // namespace Zendrik::Shared
