#pragma once

#include <map>
#include <string>

#include "Orvane.Local.Network/SignIn/SocialType.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// The accounts at social networks that are connected with the player's account. A player who signs in with one of them
// on another device gets the same game there.
class SocialBindingModel {
 public:
  // Becomes true when the account service has said which accounts are connected.
  Tools::Property<bool> IsLoaded;

  // Returns the player's id at this social network, or an empty text if the player hasn't connected an account there.
  const Tools::Property<std::string>& GetBindUserId(Network::SocialType type) { return _bindings[type]; }
  void SetBindUserId(Network::SocialType type, std::string id) { _bindings[type].SetValue(std::move(id)); }

 private:
  std::map<Network::SocialType, Tools::Property<std::string>> _bindings;
};

}  // namespace Zendrik::Game
