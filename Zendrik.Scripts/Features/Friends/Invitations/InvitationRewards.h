#pragma once

#include <vector>

namespace Zendrik::Shared {
struct ActionDescription;
class IUser;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

// The id of the track that pays for friends who come through the player's link.
inline constexpr const char* FriendLinkTrack = "deep_link";

// Its actions, in order.
std::vector<const Shared::ActionDescription*> InvitationSteps(const Shared::IUser& user);

}  // namespace Zendrik::Game
