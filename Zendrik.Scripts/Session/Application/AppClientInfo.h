#pragma once

#include <string>

#include "Zendrik.Scripts/Session/Consent/GDPRData.h"
#include "Zendrik.Scripts/Session/Links/AttributionConfig.h"

namespace Zendrik::Game {

struct BuildSettings;

enum class StorePlatform { google_android, ios, windows, macos };

// The legal pages.
struct SettingsConstants {
  std::string PrivacyUrl;
  std::string TermsOfServiceUrl;

  bool operator==(const SettingsConstants&) const = default;
};

// Facts about the application and the device. There is one, which outlasts reloads.
struct AppClientInfo {
  StorePlatform Platform = StorePlatform::google_android;
  std::string Version = "1.0.0";
  std::string DeviceId;  // a guest signs in with it: it is a secret
  std::string LanguageCode = "en";
  GDPRData GdprData;
  AttributionConfig Attribution;
  std::string AnalyticsAppInstanceId;
  std::string AnalyticsAppKey;
  std::string SupportChatAppId, SupportChatDomain;
  Game::SettingsConstants SettingsConstants;
  bool ServerCheatsEnabled = false;
  bool FacebookAvailable = false;

  // Takes what the build and the device say.
  void Fill(const BuildSettings& build);
  std::string PlatformId() const;
  // As the game server and the analytics call it.
  const char* PlatformName() const;
  // The outside services exist for these alone.
  bool IsMobile() const { return Platform == StorePlatform::google_android || Platform == StorePlatform::ios; }
  // What stands for the device's id wherever the device is only to be told from others.
  std::string DeviceDigest() const;
  static constexpr const char* BundlePlatform = "android";
};

}  // namespace Zendrik::Game
