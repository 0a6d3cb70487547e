/*
 * Turns the player's answers about data use into permissions. Set packs a text of digits into a
 * bit mask, and IsAccepted tests purposes against it. The questions about crashes and analytics go
 * through Allows, which looks at the mask of TcfPurposes only if consent is needed.
 */
#include "Zendrik.Scripts/Session/Consent/GDPRData.h"

#include <algorithm>

namespace Zendrik::Game {

void GDPRPurposes::Set(std::string_view binaryString) {
  _purposeFlags = 0;
  // Digit i becomes bit i, so "0101" gives 2 + 8 = 10, the second and the fourth purpose. Purposes
  // beyond the end of the text stay refused, and an empty text refuses them all.
  for (std::size_t i = 0; i < binaryString.size(); ++i) {
    if (binaryString[i] == '1') _purposeFlags |= std::uint64_t{1} << (i % 64);
  }
}

bool GDPRPurposes::IsAccepted(std::initializer_list<PurposeFlags> required) const {
  const auto isMissing = [this](PurposeFlags flags) {
    // With a mask of 10, the flag 4 leaves 4 & ~10 = 4 and is missing, while 8 leaves 0.
    return (static_cast<std::uint64_t>(flags) & ~_purposeFlags) != 0;
  };
  return std::ranges::none_of(required, isMissing);
}

bool GDPRData::Allows(std::initializer_list<PurposeFlags> purposes) const {
  return !UserNeedConsent || TcfPurposes.IsAccepted(purposes);
}

bool GDPRData::AllowsCrashReporter() const {
  return Allows({PurposeFlags::Purpose1StoreAndAccessInformation});
}

bool GDPRData::AllowsCrashCollection() const {
  return Allows({PurposeFlags::Purpose1StoreAndAccessInformation, PurposeFlags::Purpose10DevelopAndImproveServices});
}

// The player has been asked for which purposes the game may use their data. Returns what this allows to analytics
// services, which know only four permissions.
AnalyticsConsent GDPRData::GetAnalyticsConsent() const {
  using enum PurposeFlags;
  const bool canStore = Allows({Purpose1StoreAndAccessInformation});
  const bool canMeasure = Allows({Purpose8MeasureContentPerformance, Purpose10DevelopAndImproveServices});
  const bool canProfileForAds =
      Allows({Purpose3CreateProfilesForPersonalisedAdvertising, Purpose4UseProfilesToSelectPersonalisedAdvertising});
  // Storage isn't asked for here, so "01111" grants AdUserData but not AdStorage.
  const bool canChooseAds = canProfileForAds && Allows({Purpose2UseLimitedDataToSelectAdvertising});
  const bool canPersonalize = canProfileForAds && Allows({Purpose5CreateProfilesToPersonalizeContent});
  return {.AdStorage = canChooseAds && canStore,
          .AnalyticsStorage = canMeasure && canStore,
          .AdUserData = canChooseAds,
          .AdPersonalization = canPersonalize};
}

}  // namespace Zendrik::Game
