#pragma once

#include <optional>

#include "Engine/Scopes/Service.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Zendrik.Scripts/Session/Links/AttributionConfig.h"
#include "Zendrik.Scripts/Session/Sdks/AttributionSdk.h"

namespace Engine {
class WebRequests;
}

// What an invitation is made of: its link, the link's picture, and the way out of the game.
namespace Zendrik::Game {

class GameConfig;
class ISystemLinks;

// A service of the root.
class InvitationLinkGenerator final : public Engine::Service {
 public:
  explicit InvitationLinkGenerator(IAttributionSdk& sdk) : _sdk(sdk) {}

  void Init(const InvitationsConfig& config);
  // One at a time, and none before a session has started the attribution.
  Framework::Awaiter<IAttributionSdk::Link> GenerateInviteLink(InvitationType invitationType, std::string baseUrl,
                                                               LinkParameters parameters);

 private:
  IAttributionSdk& _sdk;
  std::optional<InvitationsConfig> _config;
  bool _isGenerating = false;
};

// Finds the game's icon on the first content host that has it. A service of the lobby.
class DeeplinkImageUrlService final : public Engine::Service {
 public:
  using Url = Framework::IEither<Framework::Unit, std::string>;

  DeeplinkImageUrlService(const GameConfig& config, Engine::WebRequests& web) : _config(config), _web(web) {}

  Framework::Awaiter<Url> GetImageUrl();

 private:
  Framework::Awaiter<bool> CheckIsExists(std::string url);

  const GameConfig& _config;
  Engine::WebRequests& _web;
  std::string _cached;
};

// A service of the root.
class SharingService {
 public:
  explicit SharingService(ISystemLinks& system) : _system(system) {}

  void ShareText(const std::string& message);

 private:
  ISystemLinks& _system;
};

}  // namespace Zendrik::Game
