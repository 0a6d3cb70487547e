#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Zendrik::Game {

// All settings that may differ between two builds of the client: its version, and the addresses and keys of the
// services that it uses. They come from Content/Settings/BuildSettings.json.
//
// An address can begin with "{services}". When the settings are loaded, this is replaced by StaticOptions::ServicesUrl.
struct BuildSettings : Engine::DataAsset {
  std::string ApplicationVersion;
  int BuildNumber = 0;
  int ConfigVersion = 0;  // the version of the entry for this build in the client configuration

  std::vector<std::string> ConfigUrls;
  std::vector<std::string> CdnUrls;  // hosts that are asked to find out whether there is a connection
  std::string AnalyticUrl;
  std::string ShopUrl;
  std::string GooglePlayUrl;
  std::string PrivacyUrl;
  std::string TermsOfServiceUrl;

  std::string AnalyticsAppKey;
  std::string AttributionDevKey;
  std::string PackageId;  // of the application in the store
  std::string InvitationTemplateId;
  std::string SupportChatAppId;
  std::string SupportChatDomain;

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<BuildSettings> fields);
};

}  // namespace Zendrik::Game
