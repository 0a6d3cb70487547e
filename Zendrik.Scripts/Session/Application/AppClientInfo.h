#pragma once

#include <string>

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
  std::string AnalyticsAppInstanceId;
  std::string AnalyticsAppKey;
  std::string SupportChatAppId, SupportChatDomain;
  Game::SettingsConstants SettingsConstants;
  bool ServerCheatsEnabled = false;
  bool FacebookAvailable = false;

  // Takes what the build and the device say.
  void Fill(const BuildSettings& build);
  std::string PlatformId() const;
  static constexpr const char* BundlePlatform = "android";
};

}  // namespace Zendrik::Game
