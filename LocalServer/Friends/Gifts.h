#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {
struct UserInfoData;
}

namespace LocalServer {

class Player;

// Sends a mail with the reward. Does nothing if the mailbox is full of gifts that the player hasn't collected.
void SendGift(Player& to, const Zendrik::Shared::UserInfoData& from, const Zendrik::Shared::RewardPointer& reward,
              std::int64_t time);

}  // namespace LocalServer
