#include "Zendrik.Scripts/Session/Application/BuildSettings.h"

#include "Engine/Classes/FieldTypes.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BuildSettings> classes;

// If the address begins with "{services}", replaces this by the address under which all online services run.
void InsertServicesUrl(std::string& address) {
  constexpr std::string_view placeholder = "{services}";
  if (address.starts_with(placeholder)) address.replace(0, placeholder.size(), StaticOptions::ServicesUrl);
}

}  // namespace

// Called when the settings have been read from their file. Completes the addresses of the services: "{services}" at
// their beginning stands for the address under which all online services run.
void BuildSettings::OnLoaded() {
  for (std::string& address : ConfigUrls) InsertServicesUrl(address);
  for (std::string& address : CdnUrls) InsertServicesUrl(address);
  for (std::string* address : {&AnalyticUrl, &ShopUrl, &GooglePlayUrl, &PrivacyUrl, &TermsOfServiceUrl}) {
    InsertServicesUrl(*address);
  }
}

// Lists the fields that are read from Content/Settings/BuildSettings.json.
void BuildSettings::DeclareFields(Framework::Fields<BuildSettings> fields) {
  using Self = BuildSettings;
  Framework::Members<&Self::ApplicationVersion, &Self::BuildNumber, &Self::ConfigVersion, &Self::ConfigUrls,
                     &Self::CdnUrls, &Self::AnalyticUrl, &Self::ShopUrl, &Self::GooglePlayUrl, &Self::PrivacyUrl,
                     &Self::TermsOfServiceUrl, &Self::AnalyticsAppKey, &Self::AttributionDevKey, &Self::PackageId,
                     &Self::InvitationTemplateId, &Self::SupportChatAppId, &Self::SupportChatDomain>()(fields);
}

}  // namespace Zendrik::Game
