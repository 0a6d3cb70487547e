#include "Zendrik.Scripts/Session/Links/Invitations.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Engine/Log/Logger.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Engine/Web/WebRequests.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"

namespace Zendrik::Game {

const Engine::Services<InvitationLinkGenerator, DeeplinkImageUrlService, SharingService> services;

void InvitationLinkGenerator::Init(const InvitationsConfig& config) {
  _sdk.SetInviteTemplate(config.TemplateID);
  _config = config;
}

Framework::Awaiter<IAttributionSdk::Link> InvitationLinkGenerator::GenerateInviteLink(InvitationType invitationType,
                                                                                      std::string baseUrl,
                                                                                      LinkParameters parameters) {
  if (!_config) {
    Engine::Logger::LogWarning("GenerateInviteLink: not initialized");
    co_return Framework::Left("not_initialized");
  }
  if (_isGenerating) {
    Engine::Logger::LogWarning("GenerateInviteLink: in process");
    co_return Framework::Left("generate_link_in_process");
  }
  parameters.emplace_back("channel", "af_invite");
  parameters.emplace_back("campaign", _config->DeepLinks.at(invitationType).Campaign);
  parameters.emplace_back("baseDeepLink", std::move(baseUrl));

  _isGenerating = true;
  Engine::Logger::Log("GenerateInviteLink: start generate");
  const IAttributionSdk::Link link = co_await _sdk.GenerateUserInviteLink(parameters);
  _isGenerating = false;
  Engine::Logger::Log(link.IsRight() ? "onInviteLinkGenerated" : "onInviteLinkGeneratedFailure: " + link.AsLeft());
  co_return link;
}

Framework::Awaiter<DeeplinkImageUrlService::Url> DeeplinkImageUrlService::GetImageUrl() {
  if (!_cached.empty()) co_return Framework::Right(_cached);
  std::vector<std::string> candidates;
  for (const std::string& base : _config.CdnUrls()) {
    candidates.push_back(base.substr(0, base.find_last_not_of('/') + 1) + "/icons/App_Icon_200.png");
    if (co_await CheckIsExists(candidates.back())) co_return Framework::Right(_cached = candidates.back());
  }
  Engine::Logger::LogError(fmt::format("Image not found on any CDN: {}", fmt::join(candidates, ", ")));
  co_return Framework::Left(Framework::Unit());
}

Framework::Awaiter<bool> DeeplinkImageUrlService::CheckIsExists(std::string url) {
  const Engine::WebResponse response = co_await _web.Send({.Method = "HEAD", .Url = url, .TimeoutSeconds = 5});
  // Whoever shows the picture follows a redirection.
  if (response.Code >= 200 && response.Code < 400) co_return true;
  Engine::Logger::Log(fmt::format("Image not found: {}, error: {}", url,
                                  response.Code ? std::to_string(response.Code) : response.Error));
  co_return false;
}

void SharingService::ShareText(const std::string& message) {
  _system.ShareText(message);
}

}  // namespace Zendrik::Game
