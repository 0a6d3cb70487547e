/*
 * Holds small requests about the player's own profile and device, and one that finds another user
 * by id. Most have two constructors: an empty one, with which MakeMessage creates the object by
 * name, and one that takes the value to send. Strings are taken by value and moved on.
 */
#pragma once

#include "Orvane.Local.Shared/Messages/SecretData.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

// Tells the server with which version of the game the player has begun.
struct SetFirstVersionRequest : UserMessage {
  StringData FirstVersion{*this, "first_version"};

  // Has to be declared, because the constructor below suppresses the implicit one. Without it,
  // MakeMessage would try to pass Metadata to this type and fail to compile.
  SetFirstVersionRequest() = default;
  explicit SetFirstVersionRequest(std::string firstVersion) { FirstVersion.SetValue(std::move(firstVersion)); }

  std::string_view Type() const override { return "set_first_version_request"; }
};

struct SetLanguageRequest : UserMessage {
  StringData Language{*this, "language"};

  SetLanguageRequest() = default;
  // Being explicit, it keeps a bare string from silently becoming a request where a message is
  // expected.
  explicit SetLanguageRequest(std::string language) { Language.SetValue(std::move(language)); }

  std::string_view Type() const override { return "set_language_request"; }
};

struct SetPlatformRequest : UserMessage {
  StringData Platform{*this, "platform"};

  SetPlatformRequest() = default;
  explicit SetPlatformRequest(std::string platform) { Platform.SetValue(std::move(platform)); }

  std::string_view Type() const override { return "set_platform_request"; }
};

struct SetUserAvatarRequest : UserMessage {
  // Uses the same type as the avatars in mails, so the same rules apply to the value wherever it
  // appears.
  UserAvatar AvatarId{*this, "avatar_id"};

  SetUserAvatarRequest() = default;
  explicit SetUserAvatarRequest(std::string avatarId) { AvatarId.SetValue(std::move(avatarId)); }

  std::string_view Type() const override { return "set_user_avatar_request"; }
};

struct SetUserNameRequest : UserMessage {
  UserName NewName{*this, "new_name"};

  SetUserNameRequest() = default;
  explicit SetUserNameRequest(std::string newName) { NewName.SetValue(std::move(newName)); }

  std::string_view Type() const override { return "set_user_name_request"; }
};

struct RegisterFCMTokenRequest : UserMessage {
  SecretData Token{*this, "token"};  // the device's address for push messages

  RegisterFCMTokenRequest() = default;
  explicit RegisterFCMTokenRequest(std::string token) { Token.SetValue(std::move(token)); }

  std::string_view Type() const override { return "register_fcm_token_request"; }
  // Overrides the default for a message that carries a token, as GrabFriendsFromFacebookRequest
  // does.
  bool IsSaved() const override { return false; }
};

struct FindUserByIdRequest : UserMessage {
  // The wire name is "public_id", although the requests about friends send the same type as
  // "user_id". There is no constructor for the value, so the caller sets it on the empty message.
  PublicId UserId{*this, "public_id"};

  std::string_view Type() const override { return "find_user_by_id_request"; }
};

}  // namespace Zendrik::Shared
