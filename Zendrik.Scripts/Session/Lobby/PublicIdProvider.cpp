/*
 * Copies the public id from each PublicIdRegistered event into the player's state, where
 * PublicIdProvider reads it.
 */
#include "Zendrik.Scripts/Session/Lobby/PublicIdProvider.h"

#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class PublicIdController final {
 public:
  PublicIdController(Shared::ClientEvents& events, Shared::IUser& user)
      : _user(user),
        _registered(
            events.PublicIdRegistered.Handler.Listen(Framework::On<&PublicIdController::OnReceivePublicId>(this))) {}

 private:
  void OnReceivePublicId(const Shared::PublicId& id) { _user.PublicId().SetValue(id.Value()); }

  Shared::IUser& _user;
  // Declared after _user because members are initialized in this order, and the handler needs
  // _user as soon as it listens.
  Framework::Subscription _registered;
};

const Services<PublicIdProvider, PublicIdController> services;

}  // namespace Zendrik::Game
