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

// The made-up people who fill the places of others in fights, raids, tournaments, friends and chat. They are the same
// at every server and on every day. They have no state: a feature makes up what more it needs from Room.Luck and the
// id.
namespace LocalServer {

// Each player reads it in their own language.
struct RivalLine {
  std::string_view English, German;
};

struct Rival {
  std::int64_t PublicId;  // below those of all players
  std::string Name;
  std::string Avatar;  // a portrait of their looks, at the web service and in the client's list of such
  std::int64_t Power;

  Zendrik::Shared::GenderType Gender;
  std::uint8_t SkinColor, HairColor, HairStyle, BeardStyle;
  std::span<const RivalLine> Lines;  // two that nobody else says in the chat

  void WriteCard(Zendrik::Shared::UserInfoData& card) const;
  void WriteLooks(Zendrik::Shared::CharacterCustomizeData& looks) const;
};

// Forty-eight, the weakest first: from a power of 70, each has 8 % more.
std::span<const Rival> Rivals();
// Null for an id that is not a rival's.
const Rival* FindRival(std::int64_t publicId);
// One of the seven whose power is nearest, but not the one who has just had their turn.
const Rival& RivalNear(std::int64_t power, std::mt19937_64& luck, std::int64_t lastId = 0);

// The same for whom not everybody will do: where nobody nearby does, it looks further up. Null where nobody there does.
const Rival* FindRivalNear(std::int64_t power, std::mt19937_64& luck, const std::function<bool(const Rival&)>& suits,
                           std::int64_t lastId = 0);

// One of the three strongest who suit and have at most that power; the weakest who suits where all have more. Null
// where nobody does.
const Rival* FindRivalUpTo(std::int64_t power, std::mt19937_64& luck, const std::function<bool(const Rival&)>& suits);

// What a player's card says.
std::int64_t PowerOf(const Zendrik::Shared::IUser& user);

}  // namespace LocalServer
