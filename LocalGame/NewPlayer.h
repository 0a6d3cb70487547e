#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

// A new player may start further on, by the real rewards. The start points are:
//
//   ""                where everybody starts, with the making of their survivor; at all others that is done
//   "board"           the tutorial done, and the later features shut for good
//   "board+pvp+base"  the same with these open (Content/Configuration/Opening.json has their names)
//   "everything"      all features open and taught, with means to try them
//   a step's id       that step of its story line active, and those before it done; "main_1+pvp" is one with more open
namespace Zendrik::LocalGame {

// Gives a state that has just been made, and is not yet active, what a new player starts with: seeds, the dice's tile
// weights, the first path with its tiles, and the rewards of the actions "new_player_...". The same seed and time (in
// milliseconds since 1970) give the same player.
//
// Their id, name and server-owned part are left to the server.
void SetUpNewPlayer(Shared::IUser& user, std::uint64_t seed, std::int64_t now, std::string_view startPoint = "board");

// Throws, and says which there are, for one that does not exist.
void CheckStartPoint(const Shared::Metadata& metadata, std::string_view startPoint);

// For whoever names a start point to play on from there: "board" is then the step that the tutorial leads to, from
// which all else opens in its turn. Checks it first, so that the error names what they have typed.
std::string StartPointToPlayFrom(const Shared::Metadata& metadata, std::string_view startPoint);

bool IsFeatureOpen(Shared::IUser& user, std::string_view feature);

}  // namespace Zendrik::LocalGame
