/*
 * Checks with sample answers how purposes combine into the four analytics permissions.
 */
#include <gtest/gtest.h>

#include "Zendrik.Scripts/Session/Consent/GDPRData.h"

namespace Zendrik::Game {
namespace {

TEST(GDPRData, EachKindOfConsentNeedsAllOfItsPurposes) {
  const struct {
    bool NeedsConsent;
    const char* Purposes;
    AnalyticsConsent Granted;
  } cases[] = {{false, "", {true, true, true, true}},
               {true, "", {false, false, false, false}},
               {true, "1111", {true, false, true, false}},
               {true, "01111", {false, false, true, true}},
               {true, "1010100101", {false, true, false, false}}};
  // The last case allows purposes 1, 3, 5, 8 and 10. Without purpose 4 there is no profile for
  // ads, so only AnalyticsStorage remains.
  for (const auto& [needsConsent, purposes, granted] : cases) {
    GDPRData data;
    data.UserNeedConsent = needsConsent;
    data.TcfPurposes.Set(purposes);
    EXPECT_EQ(data.GetAnalyticsConsent(), granted) << purposes;
  }
}

}  // namespace
}  // namespace Zendrik::Game
