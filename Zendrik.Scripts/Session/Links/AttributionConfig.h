#pragma once

#include <map>
#include <string>

namespace Zendrik::Game {

enum class InvitationType { Undefined, InviteFriend };

struct DeepLinkConfig {
  std::string Campaign;
};

struct InvitationsConfig {
  std::string TemplateID;
  std::map<InvitationType, DeepLinkConfig> DeepLinks{{InvitationType::InviteFriend, {"Invite Friend"}}};
};

struct AttributionConfig {
  bool Enabled = false;
  std::string DevKey;
  std::string AppId;  // in the store
  Game::InvitationsConfig InvitationsConfig;
};

}  // namespace Zendrik::Game
