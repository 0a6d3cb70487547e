/*
 * Names the fields of the build settings for the engine and completes their addresses after
 * loading. OnLoaded passes each address to InsertServicesUrl, which edits it in place.
 */
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"

#include "Engine/Classes/FieldTypes.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BuildSettings> classes;

void InsertServicesUrl(std::string& address) {
  constexpr std::string_view placeholder = "{services}";
  if (address.starts_with(placeholder)) address.replace(0, placeholder.size(), StaticOptions::ServicesUrl);
}

}  // namespace

void BuildSettings::OnLoaded() {
  for (std::string& address : ConfigUrls) InsertServicesUrl(address);
  for (std::string& address : CdnUrls) InsertServicesUrl(address);
  // The list holds pointers because a list of strings would hold copies, and the changes would be
  // lost.
  for (std::string* address : {&AnalyticUrl, &ShopUrl, &GooglePlayUrl, &PrivacyUrl, &TermsOfServiceUrl}) {
    InsertServicesUrl(*address);
  }
}

void BuildSettings::DeclareFields(Framework::Fields<BuildSettings> fields) {
  using Self = BuildSettings;
  Framework::Members<&Self::ApplicationVersion, &Self::BuildNumber, &Self::ConfigVersion, &Self::ConfigUrls,
                     &Self::CdnUrls, &Self::AnalyticUrl, &Self::ShopUrl, &Self::GooglePlayUrl, &Self::PrivacyUrl,
                     &Self::TermsOfServiceUrl, &Self::AnalyticsAppKey, &Self::AttributionDevKey, &Self::PackageId,
                     &Self::InvitationTemplateId, &Self::SupportChatAppId, &Self::SupportChatDomain>()(fields);
}

}  // namespace Zendrik::Game
