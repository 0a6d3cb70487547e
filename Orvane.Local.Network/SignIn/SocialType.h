#pragma once

#include <string_view>

namespace Network {

// The ways to sign in.
enum class SocialType { Unknown, Guest, Test, GameCenter, GooglePlay, Facebook, OrvaneId };

// How the client names it, in the stored token too.
std::string_view IdOf(SocialType type);
// How the account service names it in credentials and bindings; empty for those that it does not know.
std::string_view BindingIdOf(SocialType type);
// The title of the reward screen when it gets connected to the account; empty without one.
std::string_view ConnectionRewardTitleOf(SocialType type);

// Unknown for every other text.
SocialType SocialTypeFromId(std::string_view id);
SocialType SocialTypeFromBindingId(std::string_view id);

}  // namespace Network
