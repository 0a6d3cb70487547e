#pragma once

#include <cstdint>
#include <string>

namespace Zendrik::Shared {
class IUser;
struct UserInfoData;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

// A card is a copy of the server's data, which may be destroyed when the server sends something new.
struct PlayerCard {
  std::int64_t PublicId = 0;
  std::string Name, AvatarId;
  std::int64_t PowerScore = 0;

  static PlayerCard Of(const Shared::UserInfoData& card);
  static PlayerCard Of(Shared::IUser& user);  // the player of this device

  bool operator==(const PlayerCard&) const = default;
};

}  // namespace Zendrik::Game
