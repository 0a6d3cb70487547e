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

// What a rival says in the chat.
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
  void WriteLooks(Zendrik::Shared::CharacterCustomizeData& looks) const;
};

std::span<const Rival> Rivals();                // all 48, the weakest first
const Rival* FindRival(std::int64_t publicId);  // null for anybody else's id
// Returns one of the seven rivals whose power is nearest to `power`, but never the one with the id `lastId`. As
// `lastId`, pass the rival whom the player has met last, so that they meet somebody else.
const Rival& RivalNear(std::int64_t power, std::mt19937_64& luck, std::int64_t lastId = 0);

// If no rival of about this power suits, goes on with more powerful ones. Returns null if none of those suits either.
// Never returns the rival with the id `lastId`.
const Rival* FindRivalNear(std::int64_t power, std::mt19937_64& luck, const std::function<bool(const Rival&)>& suits,
                           std::int64_t lastId = 0);

// Returns one of the three strongest rivals who suit and have at most this power. If all who suit are more powerful,
// returns the weakest of them. Returns null if nobody suits.
const Rival* FindRivalUpTo(std::int64_t power, std::mt19937_64& luck, const std::function<bool(const Rival&)>& suits);

std::int64_t PowerOf(const Zendrik::Shared::IUser& user);

}  // namespace LocalServer
