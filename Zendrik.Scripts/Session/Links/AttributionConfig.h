#pragma once

#include <map>
#include <string>

namespace Zendrik::Game {

// What a link invites to.
enum class InvitationType { Undefined, InviteFriend };

// The name under which the attribution service counts the players whom a link has brought to the game.
struct DeepLinkConfig {
  std::string Campaign;
};

struct InvitationsConfig {
  std::string TemplateID;
  std::map<InvitationType, DeepLinkConfig> DeepLinks{{InvitationType::InviteFriend, {"Invite Friend"}}};
};

// The attribution service finds out by which advertisement or link a player has come.
struct AttributionConfig {
  bool Enabled = false;
  std::string DevKey;
  std::string AppId;  // of the application in the store
  Game::InvitationsConfig InvitationsConfig;
};

}  // namespace Zendrik::Game
