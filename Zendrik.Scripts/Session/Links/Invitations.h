#pragma once

#include <optional>

#include "Engine/Scopes/Service.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Zendrik.Scripts/Session/Links/AttributionConfig.h"
#include "Zendrik.Scripts/Session/Sdks/AttributionSdk.h"

namespace Engine {
class WebRequests;
}

// What is needed to invite a friend: a link, the picture that is shown with it, and a way to send both.
namespace Zendrik::Game {

class GameConfig;
class ISystemLinks;

class InvitationLinkGenerator final : public Engine::Service {
 public:
  explicit InvitationLinkGenerator(IAttributionSdk& sdk) : _sdk(sdk) {}

  void Init(const InvitationsConfig& config);
  // Fails if another link is just being made, or if Init hasn't been called yet.
  Framework::Awaiter<IAttributionSdk::Link> GenerateInviteLink(InvitationType invitationType, std::string baseUrl,
                                                               LinkParameters parameters);

 private:
  IAttributionSdk& _sdk;
  std::optional<InvitationsConfig> _config;
  bool _isGenerating = false;
};

// The game's files can lie on several web hosts (CDN). The first one that has the game's icon is taken.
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

class SharingService {
 public:
  explicit SharingService(ISystemLinks& system) : _system(system) {}

  void ShareText(const std::string& message);

 private:
  ISystemLinks& _system;
};

}  // namespace Zendrik::Game
