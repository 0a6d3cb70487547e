#pragma once

#include <cstdint>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {
struct UserInfoData;
}

namespace LocalServer {

class Player;

// As a mail. Nothing is sent to one whose mailbox is full of uncollected gifts.
void SendGift(Player& to, const Zendrik::Shared::UserInfoData& from, const Zendrik::Shared::RewardPointer& reward,
              std::int64_t time);

}  // namespace LocalServer
