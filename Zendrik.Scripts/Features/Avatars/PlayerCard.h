#pragma once

#include <cstdint>
#include <string>

namespace Zendrik::Shared {
class IUser;
struct UserInfoData;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

// What a list shows of a player. It is a copy: the next push may free the record that it was made from.
struct PlayerCard {
  std::int64_t PublicId = 0;
  std::string Name, AvatarId;
  std::int64_t PowerScore = 0;

  static PlayerCard Of(const Shared::UserInfoData& card);
  // As they are now.
  static PlayerCard Of(Shared::IUser& user);

  bool operator==(const PlayerCard&) const = default;
};

}  // namespace Zendrik::Game
