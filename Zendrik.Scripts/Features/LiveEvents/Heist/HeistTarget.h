#pragma once

#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {
struct CounterReward;
}

// What the heist's icon and popups say of the player whom the server has chosen.
namespace Zendrik::Game {

inline constexpr const char* MegaHeistEventId = "mini_event_raiders_lead";

// Whether the server has chosen one.
bool HasHeistTarget(Shared::IUser& user);
// Their public id where they have none.
std::string HeistTargetName(Shared::IUser& user);
std::string HeistTargetAvatar(Shared::IUser& user);

const Shared::Reward& HeistRewardOf(Shared::IUser& user, std::string_view heistId);
// At the lowest bet, and without drawing.
std::int64_t PlainHeistAmount(Shared::IUser& user, const Shared::CounterReward& reward);

}  // namespace Zendrik::Game
