/*
 * Copies the id, name, avatar and power score out of the server's data into a plain card. A
 * missing name or avatar becomes an empty text, for which AvatarsService asks no loader.
 */
#include "Zendrik.Scripts/Features/Avatars/PlayerCard.h"

#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace Zendrik::Game {

PlayerCard PlayerCard::Of(const Shared::UserInfoData& card) {
  return {card.PublicId.Value(), card.Name.Value().value_or(""), card.Avatar.Value().value_or(""),
          card.PowerScore.Value()};
}

PlayerCard PlayerCard::Of(Shared::IUser& user) {
  return {user.PublicId().Value(), user.Name().Value().value_or(""), user.Avatar().Value().value_or(""),
          user.GetStat("power").GetAmount()};
}

}  // namespace Zendrik::Game
