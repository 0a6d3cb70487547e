#pragma once

#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {
struct CounterReward;
}

// What the game shows about the next heist: whom the player will rob, and how much they can get. The server chooses who
// will be robbed.
namespace Zendrik::Game {

inline constexpr const char* MegaHeistEventId = "mini_event_raiders_lead";

bool HasHeistTarget(Shared::IUser& user);
// Returns their public id if they have no name.
std::string HeistTargetName(Shared::IUser& user);
std::string HeistTargetAvatar(Shared::IUser& user);

// Returns what the player gets in a heist of this kind, such as "large".
const Shared::Reward& HeistRewardOf(Shared::IUser& user, std::string_view heistId);
// Returns the amount at a bet of 1, such as 500 supplies. Screens can call this: it draws no random number.
std::int64_t PlainHeistAmount(Shared::IUser& user, const Shared::CounterReward& reward);

}  // namespace Zendrik::Game
