/*
 * Makes invitation links through the attribution SDK, finds a reachable picture for them and hands
 * texts to the system for sharing. The link generator needs Init first and works on one link at a
 * time. The picture service tries the hosts in their configured order and remembers the first
 * address that works. Expected failures come back as the left side of the result.
 */
#include "Zendrik.Scripts/Session/Links/Invitations.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Engine/Log/Logger.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Engine/Web/WebRequests.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"
#include "Zendrik.Scripts/Session/Sdks/AnswerOf.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"

namespace Zendrik::Game {

const Engine::Services<InvitationLinkGenerator, DeeplinkImageUrlService, SharingService> services;

void InvitationLinkGenerator::Init(const InvitationsConfig& config) {
  _sdk.SetInviteTemplate(config.TemplateID);
  _config = config;
}

// The link will open `baseUrl` in the game.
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
  // If the config has no entry for this type, at() throws. That happens before _isGenerating is
  // set, so later calls aren't blocked.
  parameters.emplace_back("campaign", _config->DeepLinks.at(invitationType).Campaign);
  parameters.emplace_back("baseDeepLink", std::move(baseUrl));

  // Set before the wait, because another call can come in while this one is suspended.
  _isGenerating = true;
  Engine::Logger::Log("GenerateInviteLink: start generate");
  const IAttributionSdk::Link link =
      co_await AnswerOf(_sdk.GenerateUserInviteLink(parameters), Framework::Left("no answer"));
  _isGenerating = false;
  Engine::Logger::Log(link.IsRight() ? "onInviteLinkGenerated" : "onInviteLinkGeneratedFailure: " + link.AsLeft());
  co_return link;
}

// The game's icon is shown together with an invitation.
Framework::Awaiter<DeeplinkImageUrlService::Url> DeeplinkImageUrlService::GetImageUrl() {
  // Only a success is remembered. After a failure, the next call asks the hosts again.
  if (!_cached.empty()) co_return Framework::Right(_cached);

  std::vector<std::string> candidates;
  for (const std::string& host : _config.CdnUrls()) {
    // Cuts all slashes at the end, so that the path adds the only one: in "a.b//" the last other
    // character is at 2, so 3 characters stay. If there are only slashes, npos + 1 is 0 and
    // nothing stays.
    const std::string hostWithoutSlash = host.substr(0, host.find_last_not_of('/') + 1);
    candidates.push_back(hostWithoutSlash + "/icons/App_Icon_200.png");
    // The hosts are asked one after another, so three that don't answer can take 3 * 5 = 15
    // seconds.
    if (co_await CheckIsExists(candidates.back())) {
      _cached = candidates.back();
      co_return Framework::Right(_cached);
    }
  }
  Engine::Logger::LogError(fmt::format("Image not found on any CDN: {}", fmt::join(candidates, ", ")));
  co_return Framework::Left(Framework::Unit());
}

// HEAD asks for the file without downloading it.
Framework::Awaiter<bool> DeeplinkImageUrlService::CheckIsExists(std::string url) {
  const Engine::WebResponse response = co_await _web.Send({.Method = "HEAD", .Url = url, .TimeoutSeconds = 5});

  // A code from 300 to 399 means that the file has moved, and can still be shown.
  const bool exists = response.Code >= 200 && response.Code < 400;
  if (exists) co_return true;

  // Code 0 counts as no answer, and the log then gets the error text instead of a code.
  const bool hasAnswer = response.Code != 0;
  Engine::Logger::Log(
      fmt::format("Image not found: {}, error: {}", url, hasAnswer ? std::to_string(response.Code) : response.Error));
  co_return false;
}

void SharingService::ShareText(const std::string& message) {
  _system.ShareText(message);
}

}  // namespace Zendrik::Game
