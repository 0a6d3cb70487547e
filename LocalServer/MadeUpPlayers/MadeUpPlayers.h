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

// Made-up players keep players company in fights, raids, tournaments, friendships and the chat. The server plays them,
// and the configuration calls them rivals. They are the same at every server and on every day, and nothing is stored
// about them. If a feature needs to know more about one of them, such as their base, it draws that from Room.Luck with
// their id, which always gives the same.
namespace LocalServer {

struct TranslatedLine {
  std::string_view English, German;
};

struct MadeUpPlayer {
  std::int64_t PublicId;  // lower than that of any player
  std::string Name;
  std::string Avatar;  // the name of their portrait, which Portraits.cpp draws
  std::int64_t Power;

  Zendrik::Shared::GenderType Gender;
  std::uint8_t SkinColor, HairColor, HairStyle, BeardStyle;
  std::span<const TranslatedLine> Lines;  // the two lines that only this made-up player writes in the chat

  // Writes what others see of them: id, name, avatar and power.
  void WriteUserInfo(Zendrik::Shared::UserInfoData& info) const;
  void WriteLooks(Zendrik::Shared::CharacterCustomizeData& looks) const;
};

std::span<const MadeUpPlayer> MadeUpPlayers();                // all 48, the weakest first
const MadeUpPlayer* FindMadeUpPlayer(std::int64_t publicId);  // null for anybody else's id
// Returns one of the seven made-up players whose power is nearest to `power`, but never the one with the id
// `lastMetId`. As `lastMetId`, pass the made-up player whom the player has met last, so that they meet somebody else.
const MadeUpPlayer& MadeUpPlayerNear(std::int64_t power, std::mt19937_64& luck, std::int64_t lastMetId = 0);

// Draws made-up players until one suits: the first of about this power, and the next ones more and more powerful.
// Returns null after many draws in vain. Never returns the made-up player with the id `lastMetId`.
const MadeUpPlayer* FindMadeUpPlayerNear(std::int64_t power, std::mt19937_64& luck,
                                         const std::function<bool(const MadeUpPlayer&)>& suits,
                                         std::int64_t lastMetId = 0);

// Returns one of the three strongest made-up players who suit and have at most this power. If all who suit are more
// powerful, returns the weakest of them. Returns null if nobody suits.
const MadeUpPlayer* FindMadeUpPlayerUpTo(std::int64_t power, std::mt19937_64& luck,
                                         const std::function<bool(const MadeUpPlayer&)>& suits);

std::int64_t PowerOf(const Zendrik::Shared::IUser& user);

}  // namespace LocalServer
