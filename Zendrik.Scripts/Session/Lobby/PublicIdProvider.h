#pragma once

#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::Game {

// The number under which others find the player; 0 before the server has given one.
class PublicIdProvider {
 public:
  explicit PublicIdProvider(Shared::UserClientData& user) : _user(user) {}

  std::int64_t GetPublicId() const { return _user.PublicId().Value(); }
  Shared::UserClientData& Get() const { return _user; }

 private:
  Shared::UserClientData& _user;
};

}  // namespace Zendrik::Game
