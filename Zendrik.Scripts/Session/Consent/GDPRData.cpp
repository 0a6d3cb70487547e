#include "Zendrik.Scripts/Session/Consent/GDPRData.h"

#include <algorithm>

namespace Zendrik::Game {

void GDPRPurposes::Set(std::string_view binaryString) {
  _purposeFlags = 0;
  for (std::size_t i = 0; i < binaryString.size(); ++i) {
    if (binaryString[i] == '1') _purposeFlags |= std::uint64_t{1} << (i % 64);
  }
}

bool GDPRPurposes::IsAccepted(std::initializer_list<PurposeFlags> required) const {
  return std::ranges::none_of(
      required, [this](PurposeFlags flags) { return static_cast<std::uint64_t>(flags) & ~_purposeFlags; });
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

AnalyticsConsent GDPRData::GetAnalyticsConsent() const {
  using enum PurposeFlags;
  const bool adProfiles =
      Allows({Purpose3CreateProfilesForPersonalisedAdvertising, Purpose4UseProfilesToSelectPersonalisedAdvertising});
  const bool adUserData = adProfiles && Allows({Purpose2UseLimitedDataToSelectAdvertising});
  return {.AdStorage = adUserData && Allows({Purpose1StoreAndAccessInformation}),
          .AnalyticsStorage = Allows({Purpose1StoreAndAccessInformation, Purpose8MeasureContentPerformance,
                                      Purpose10DevelopAndImproveServices}),
          .AdUserData = adUserData,
          .AdPersonalization = adProfiles && Allows({Purpose5CreateProfilesToPersonalizeContent})};
}

}  // namespace Zendrik::Game
