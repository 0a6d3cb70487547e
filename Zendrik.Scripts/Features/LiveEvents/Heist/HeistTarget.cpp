#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistTarget.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Amounts/AmountModifier.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Game {

bool HasHeistTarget(Shared::IUser& user) {
  const std::optional<std::string>& name = user.ReadOnly().HeistUser.UserInfoData.Name.Value();
  return name && !name->empty();
}

std::string HeistTargetName(Shared::IUser& user) {
  const Shared::UserInfoData& target = user.ReadOnly().HeistUser.UserInfoData;
  const bool hasName = HasHeistTarget(user);
  return hasName ? *target.Name.Value() : std::to_string(target.PublicId.Value());
}

std::string HeistTargetAvatar(Shared::IUser& user) {
  return user.ReadOnly().HeistUser.UserInfoData.Avatar.Value().value_or("");
}

const Shared::Reward& HeistRewardOf(Shared::IUser& user, std::string_view heistId) {
  return *user.Metadata().Actions.Get(user.Metadata().Heists.Get(heistId).ActionId).Reward;
}

// Screens show this amount before the heist: it is what the player gets at a bet of 1.
std::int64_t PlainHeistAmount(Shared::IUser& user, const Shared::CounterReward& reward) {
  // "rate" is the bet that the player has chosen, and "roll_rate" the bet of the last roll.
  return Shared::AmountModifier{.Counters = {{"rate", 1}, {"roll_rate", 1}}, .LeastOfRange = 1}.GetAmountValue(
      *reward.Amount, user);
}

}  // namespace Zendrik::Game
