#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// Makes the state of a new player. For tests, and to try a feature, the player can start further on in the game, and
// then gets the rewards that they would have won on the way. The start points are:
//
//   ""                the very beginning, where players make their survivor. At all other start points, this is done.
//   "board"           after the tutorial. The features that would open later stay closed for ever.
//   "board+pvp+base"  the same, but these features are open. Content/Configuration/Opening.json has their names.
//   "everything"      all features are open and their lessons done, and the player has what is needed to try them.
//   "raid_1"          the player stands at this step of a story line, and has done those before it.
//   "raid_1+pvp"      the same, and this feature is open too
namespace Zendrik::LocalGame {

// Fills an empty state with what a new player starts with: the seeds of their random numbers, the weights of the tiles,
// the first path, and the rewards of all actions whose ids begin with "new_player_". `now` is in milliseconds since
// 1970. The same seed and time always make the same player. Call this before user.ActivateAll().
//
// The server has to set the player's id, name and avatar, and what is in ReadOnly().
void SetUpNewPlayer(Shared::IUser& user, std::uint64_t seed, std::int64_t now, std::string_view startPoint = "board");

// Throws an ArgumentError that lists all start points if there is none with this name.
void CheckStartPoint(const Shared::Metadata& metadata, std::string_view startPoint);

// At "board", the features that aren't open yet stay closed for ever. So this returns "main_1" for it, from where they
// open one after the other.
std::string StartPointToPlayFrom(const Shared::Metadata& metadata, std::string_view startPoint);

bool IsFeatureOpen(Shared::IUser& user, std::string_view feature);

}  // namespace Zendrik::LocalGame
