#pragma once

#include <map>
#include <string>

#include "Orvane.Local.Network/SignIn/SocialType.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// The accounts at social networks that the game's account is bound to. A service of the lobby.
class SocialBindingModel {
 public:
  // Until the account service has answered, nothing is known of them.
  Tools::Property<bool> IsLoaded;

  // Empty without a binding.
  const Tools::Property<std::string>& GetBindUserId(Network::SocialType type) { return _bindings[type]; }
  void SetBindUserId(Network::SocialType type, std::string id) { _bindings[type].SetValue(std::move(id)); }

 private:
  std::map<Network::SocialType, Tools::Property<std::string>> _bindings;
};

}  // namespace Zendrik::Game
