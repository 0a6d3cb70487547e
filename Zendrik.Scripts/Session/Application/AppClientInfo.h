#pragma once

#include <string>

#include "Zendrik.Scripts/Session/Consent/GDPRData.h"
#include "Zendrik.Scripts/Session/Links/AttributionConfig.h"

namespace Zendrik::Game {

struct BuildSettings;

enum class StorePlatform { google_android, ios, windows, macos };

struct SettingsConstants {
  std::string PrivacyUrl;
  std::string TermsOfServiceUrl;

  bool operator==(const SettingsConstants&) const = default;
};

// What the game knows about itself and the device. There is only one such object, which stays when the game is loaded
// again.
struct AppClientInfo {
  StorePlatform Platform = StorePlatform::google_android;  // even on a desktop, the game behaves as on a phone
  std::string Version = "1.0.0";
  std::string DeviceId;  // secret, because a guest signs in with it
  std::string LanguageCode = "en";
  GDPRData GdprData;
  AttributionConfig Attribution;
  std::string AnalyticsAppInstanceId;
  std::string AnalyticsAppKey;
  std::string SupportChatAppId, SupportChatDomain;
  Game::SettingsConstants SettingsConstants;
  bool ServerCheatsEnabled = false;
  bool FacebookAvailable = false;

  void Fill(const BuildSettings& build);
  std::string PlatformId() const;
  // Returns the platform's name for the game server and the analytics, such as "google".
  const char* PlatformName() const;
  // Most outside services are used only on phones.
  bool IsMobile() const { return Platform == StorePlatform::google_android || Platform == StorePlatform::ios; }
  // Returns a text that is different for each device, but doesn't give away the secret DeviceId.
  std::string DeviceDigest() const;
  static constexpr const char* BundlePlatform = "android";
};

}  // namespace Zendrik::Game
