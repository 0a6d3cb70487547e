#pragma once

#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::Game {

// The public id is a number by which other players can find the player. It is 0 until the server has assigned one.
class PublicIdProvider {
 public:
  explicit PublicIdProvider(Shared::UserClientData& user) : _user(user) {}

  std::int64_t GetPublicId() const { return _user.PublicId().Value(); }
  Shared::UserClientData& Get() const { return _user; }

 private:
  Shared::UserClientData& _user;
};

}  // namespace Zendrik::Game
