#pragma once

#include <cstdint>
#include <string>

namespace Zendrik::Shared {
class IUser;
struct UserInfoData;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

// What lists and messages show of a player. A card is a copy of the server's data. The data itself may be destroyed
// when the server sends something new.
struct PlayerCard {
  std::int64_t PublicId = 0;
  std::string Name, AvatarId;
  std::int64_t PowerScore = 0;

  static PlayerCard Of(const Shared::UserInfoData& card);
  // Returns the card of the player of this device.
  static PlayerCard Of(Shared::IUser& user);

  bool operator==(const PlayerCard&) const = default;
};

}  // namespace Zendrik::Game
