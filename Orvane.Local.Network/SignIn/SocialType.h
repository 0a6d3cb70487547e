#pragma once

#include <string_view>

namespace Network {

// The ways to sign in.
enum class SocialType { Unknown, Guest, Test, GameCenter, GooglePlay, Facebook, OrvaneId };

// The name that the client uses, also in the stored token: "fb" for Facebook.
std::string_view IdOf(SocialType type);
// The name that the account service uses: "facebook" for Facebook. It is "" for a type that the service doesn't know.
std::string_view BindingIdOf(SocialType type);
// The key of the title of the screen with the reward that players get for connecting this service to their account. It
// is "" if there is no such reward.
std::string_view ConnectionRewardTitleOf(SocialType type);

// These return Unknown for a text that isn't such a name.
SocialType SocialTypeFromId(std::string_view id);
SocialType SocialTypeFromBindingId(std::string_view id);

}  // namespace Network
