#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

// What the player has allowed the game to do with their data.
namespace Zendrik::Game {

// Defined by the TCF, a framework by which applications ask for consent.
enum class PurposeFlags : std::uint64_t {
  None = 0,
  Purpose1StoreAndAccessInformation = 1,
  Purpose2UseLimitedDataToSelectAdvertising = 2,
  Purpose3CreateProfilesForPersonalisedAdvertising = 4,
  Purpose4UseProfilesToSelectPersonalisedAdvertising = 8,
  Purpose5CreateProfilesToPersonalizeContent = 16,
  Purpose6UseProfilesToSelectPersonalizedContent = 32,
  Purpose7MeasureAdvertisingPerformance = 64,
  Purpose8MeasureContentPerformance = 128,
  Purpose9UnderstandAudienceThroughStatistics = 256,
  Purpose10DevelopAndImproveServices = 512,
  Purpose11UseLimitedDataToSelectContent = 1024,
};

// Until Set is called, everything is allowed.
class GDPRPurposes {
 public:
  GDPRPurposes() { Set("11111111111"); }

  // The text has a digit for each purpose: "101" allows the first and the third one.
  void Set(std::string_view binaryString);
  bool IsAccepted(std::initializer_list<PurposeFlags> required) const;

 private:
  std::uint64_t _purposeFlags = 0;
};

struct AnalyticsConsent {
  bool AdStorage, AnalyticsStorage, AdUserData, AdPersonalization;

  bool operator==(const AnalyticsConsent&) const = default;
};

struct GDPRData {
  bool UserNeedConsent = false;  // if the law doesn't ask for consent, everything is allowed
  GDPRPurposes TcfPurposes;      // what the player allows to outside services
  GDPRPurposes AppPurposes;      // what the player allows to the makers of the game

  bool AllowsCrashReporter() const;
  bool AllowsCrashCollection() const;
  AnalyticsConsent GetAnalyticsConsent() const;

 private:
  bool Allows(std::initializer_list<PurposeFlags> purposes) const;
};

}  // namespace Zendrik::Game
