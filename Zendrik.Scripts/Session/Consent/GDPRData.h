#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

// What the player allows to be done with their data.
namespace Zendrik::Game {

// The purposes of the consent framework.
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

// At first, all of them.
class GDPRPurposes {
 public:
  GDPRPurposes() { Set("11111111111"); }

  // A "1" for each that is accepted, from the first purpose on.
  void Set(std::string_view binaryString);
  bool IsAccepted(std::initializer_list<PurposeFlags> required) const;

 private:
  std::uint64_t _purposeFlags = 0;
};

// The kinds of consent by which analytics services go.
struct AnalyticsConsent {
  bool AdStorage, AnalyticsStorage, AdUserData, AdPersonalization;

  bool operator==(const AnalyticsConsent&) const = default;
};

struct GDPRData {
  bool UserNeedConsent = false;  // where the law doesn't ask for consent, everything is allowed
  GDPRPurposes TcfPurposes;
  GDPRPurposes AppPurposes;

  bool AllowsCrashReporter() const;
  bool AllowsCrashCollection() const;
  AnalyticsConsent GetAnalyticsConsent() const;

 private:
  bool Allows(std::initializer_list<PurposeFlags> purposes) const;
};

}  // namespace Zendrik::Game
