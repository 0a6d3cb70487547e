#pragma once

#include <cstdint>
#include <functional>
#include <random>
#include <span>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Users/GenderType.h"

namespace Zendrik::Shared {
struct UserInfoData;
}

// Rivals are made-up people who keep players company in fights, raids, tournaments, friendships and the chat. They are
// the same at every server and on every day, and nothing is stored about them. If a feature needs to know more about a
// rival, such as their base, it draws that from Room.Luck with the rival's id, which always gives the same.
namespace LocalServer {

// What a rival says in the chat. Each player reads it in their own language.
struct RivalLine {
  std::string_view English, German;
};

struct Rival {
  std::int64_t PublicId;  // lower than that of any player
  std::string Name;
  std::string Avatar;  // the name of their portrait, which Portraits.cpp draws
  std::int64_t Power;

  Zendrik::Shared::GenderType Gender;
  std::uint8_t SkinColor, HairColor, HairStyle, BeardStyle;
  std::span<const RivalLine> Lines;  // the two lines that this rival writes in the chat; no other rival writes them

  // Writes what others see of the rival: id, name, avatar and power.
  void WriteCard(Zendrik::Shared::UserInfoData& card) const;
  // Writes how the rival's figure looks.
  void WriteLooks(Zendrik::Shared::CharacterCustomizeData& looks) const;
};

// Returns all 48 rivals, the weakest first. The first one has a power of 70, and each further one has 8 % more power
// than the one before.
std::span<const Rival> Rivals();
// Returns the rival with this id. Returns null if the id isn't that of a rival.
const Rival* FindRival(std::int64_t publicId);
// Returns one of the seven rivals whose power is nearest to `power`, but never the one with the id `lastId`. As
// `lastId`, pass the rival whom the player has met last, so that they meet somebody else.
const Rival& RivalNear(std::int64_t power, std::mt19937_64& luck, std::int64_t lastId = 0);

// Looks for a rival whose power is near `power`, and for whom `suits` returns true. If none is found, goes on with more
// powerful rivals. Returns null if none of those suits either. Never returns the rival with the id `lastId`.
const Rival* FindRivalNear(std::int64_t power, std::mt19937_64& luck, const std::function<bool(const Rival&)>& suits,
                           std::int64_t lastId = 0);

// Looks only at the rivals for whom `suits` returns true. Returns one of the three strongest who have at most this
// power. If all are more powerful, returns the weakest. Returns null if nobody suits. For example, if those who suit
// have a power of 70, 80, 90, 100 and 110, and `power` is 100, it returns the one with 80, 90 or 100.
const Rival* FindRivalUpTo(std::int64_t power, std::mt19937_64& luck, const std::function<bool(const Rival&)>& suits);

// Returns the player's power, as others see it.
std::int64_t PowerOf(const Zendrik::Shared::IUser& user);

}  // namespace LocalServer
