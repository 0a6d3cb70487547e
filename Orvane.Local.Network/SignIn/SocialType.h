#pragma once

#include <string_view>

namespace Network {

// The ways to sign in.
enum class SocialType { Unknown, Guest, Test, GameCenter, GooglePlay, Facebook, OrvaneId };

// Returns the name that the client uses, also in the stored token: "fb" for Facebook.
std::string_view IdOf(SocialType type);
// Returns the name that the account service uses: "facebook" for Facebook. Returns "" for a type that it doesn't know.
std::string_view BindingIdOf(SocialType type);
// Returns the title of the screen with the reward that players get for connecting this service to their account.
// Returns "" if there is no such reward.
std::string_view ConnectionRewardTitleOf(SocialType type);

// The following functions return the type for a name that IdOf or BindingIdOf has given, or Unknown for any other text.
SocialType SocialTypeFromId(std::string_view id);
SocialType SocialTypeFromBindingId(std::string_view id);

}  // namespace Network
