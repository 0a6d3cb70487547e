#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Zendrik::Game {

// What tells one build of the client from another: its version, and every address and key of the outside world. A
// service of the root, from Content/Settings/BuildSettings.json.
//
// In an address, "{services}" stands for StaticOptions::ServicesUrl.
struct BuildSettings : Engine::DataAsset {
  std::string ApplicationVersion;
  int BuildNumber = 0;
  int ConfigVersion = 0;  // which entry of the client configuration is this build's

  std::vector<std::string> ConfigUrls;
  std::vector<std::string> CdnUrls;  // their hosts tell whether there is a connection
  std::string AnalyticUrl;
  std::string ShopUrl;
  std::string GooglePlayUrl;
  std::string PrivacyUrl;
  std::string TermsOfServiceUrl;

  std::string AnalyticsAppKey;
  std::string AttributionDevKey;
  std::string PackageId;  // the application's, in the store
  std::string InvitationTemplateId;
  std::string SupportChatAppId;
  std::string SupportChatDomain;

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<BuildSettings> fields);
};

}  // namespace Zendrik::Game
