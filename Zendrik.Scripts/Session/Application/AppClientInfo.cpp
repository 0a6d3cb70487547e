/*
 * Gathers what the client reports about itself: values copied from the build settings, the
 * device's language reduced to a known code, and names derived from the platform and the device's
 * id. Fill asks IsMobile, so Platform must have its final value before the call. Fill doesn't set
 * DeviceId, which DeviceDigest hashes anew at each call.
 */
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"

#include <algorithm>
#include <string_view>

#include "Engine/Application/Device.h"
#include "Engine/Classes/FieldTypes.h"
#include "Orvane.Framework/Text/Sha256.h"
#include "Zendrik.Scripts/Session/Application/BuildSettings.h"

namespace Zendrik::Game {
namespace {

// The outside services know only these languages, so all others count as English.
std::string GetLanguageCode(std::string_view systemLanguage) {
  constexpr std::string_view known[] = {"af", "ar", "eu", "be", "bg", "ca", "zh", "cs", "da", "nl", "en",
                                        "et", "fo", "fi", "fr", "de", "el", "he", "hu", "is", "id", "it",
                                        "ja", "ko", "lv", "lt", "no", "pl", "pt", "ro", "ru", "sr", "sk",
                                        "sl", "es", "sv", "th", "tr", "uk", "vi", "hi"};
  // Neither form is in the list above, so without this step both would end as "en".
  const bool isNorwegian = systemLanguage == "nb" || systemLanguage == "nn";  // its two written forms
  if (isNorwegian) return "no";
  // Only an exact match counts: "de" is kept, but "DE" or "de-AT" would give "en".
  const bool isKnown = std::ranges::count(known, systemLanguage) > 0;
  return std::string(isKnown ? systemLanguage : "en");
}

}  // namespace

void AppClientInfo::Fill(const BuildSettings& build) {
  Version = build.ApplicationVersion;
  LanguageCode = GetLanguageCode(Engine::DeviceInfo::Current().Language);
  AnalyticsAppKey = build.AnalyticsAppKey;
  // This replaces the whole struct, so whatever was set in it before is lost. Enabled isn't
  // updated if Platform changes later.
  Attribution = {.Enabled = IsMobile(),
                 .DevKey = build.AttributionDevKey,
                 .AppId = build.PackageId,
                 .InvitationsConfig = {.TemplateID = build.InvitationTemplateId}};
  SupportChatAppId = build.SupportChatAppId;
  SupportChatDomain = build.SupportChatDomain;
  SettingsConstants = {.PrivacyUrl = build.PrivacyUrl, .TermsOfServiceUrl = build.TermsOfServiceUrl};
}

std::string AppClientInfo::DeviceDigest() const {
  return Framework::Sha256(DeviceId);
}

// These names are for the game server and the analytics.
const char* AppClientInfo::PlatformName() const {
  switch (Platform) {
    case StorePlatform::google_android:
      return "google";
    case StorePlatform::ios:
      return "apple";
    case StorePlatform::windows:
      return "windows";
    case StorePlatform::macos:
      return "macos";
  }
  // Each platform returns above, so only a value outside the enumeration gets here.
  return "unknown";
}

std::string AppClientInfo::PlatformId() const {
  return std::string(Framework::EnumName(Platform));
}

}  // namespace Zendrik::Game
