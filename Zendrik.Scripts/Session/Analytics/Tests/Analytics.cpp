/*
 * Checks what leaves the game after a call on AnalyticsModel: rows of text, which the fixture
 * catches as the collector's sink, and calls to the outside SDKs, which a journal notes. With both
 * outputs at hand, a test can also prove that one of them stayed silent. The last two tests need
 * no fixture and check the arithmetic of path progress and frame rates.
 */
#include "Orvane.Framework/Analytics/Analytics.h"

#include <gmock/gmock.h>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Network/SignIn/SocialType.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Analytics/Performance.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Members are built in the order of their declaration and are handed to later ones, so Model must
// stay below everything it receives.
struct AnalyticsTest : testing::Test, Framework::ISink {
  AnalyticsTest() {
    Player.User.PublicId().SetValue(42);
    Player.SetCounter("energy", 7);
    Player.SetCounter("supply", 8);
    // The formula of the power is this counter, so 9 muscles appear as level 9 in the rows.
    Player.SetCounter("muscles", 9);
    Now.Set(1000);
  }
  void Write(std::string line) override { Rows.push_back(std::move(line)); }

  Shared::TestPlayer Player{R"({
    "counters": {"energy": "default", "supply": "default", "muscles": "default", "kills": "default"},
    "stats": {"power": {"formula": {"counter": "muscles"}}},
    "schedules": {"sale": {"start_ts": 100, "ranges": [{"schedule_duration": 500}]}},
    "quests": {"first": {"complete_trigger": {"increase_counter": ["kills", 1]}},
               "second": {"complete_trigger": {"increase_counter": ["kills", 2]}}},
    "trophy_roads": {"road": {"quests": ["first", "second"]}}})",
                            250};
  AppClientInfo Info;
  Framework::SetNow Now;
  Framework::Analytics Collector{{.Name = "", .Version = "1.2", .Environment = ""}, *this, Now};
  SdkJournal Journal;
  LocalAnalyticsSdk Sdk{Journal};
  LocalAttributionSdk Attribution{Journal};
  LocalCrashReporter Crashes{Journal};
  AnalyticsModel Model{Info, Player.User, Collector, Sdk, Attribution, Crashes};
  std::vector<std::string> Rows;
};

TEST_F(AnalyticsTest, RowsHaveTheCollectorsColumns) {
  Shared::Enum<Shared::OfferDescription> offers;
  Shared::OfferDescription offer("pack", offers);
  Model.SendOfferSee(offer, OfferOpenSource::MainScreen);
  // The sale lasts from 100 to 600 and the player's time is 250, so the row has 350 as its Value.
  // The 1000 at the row's beginning comes from Now instead.
  offer.Requirement = Shared::FromJson<Shared::RequirementPointer>(R"(["true", {"schedule": "sale"}])");
  Model.SendOfferBuy(offer, OfferOpenSource::Popup);
  Model.SendScreenSwitch("HUDScreen");
  // The quote must come out doubled and the comma must not split the column. The -5 lands in
  // Prize, the second number.
  Model.SendShelterGetNpcBubble("a\"b,c", -5);
  Model.SendAuthCompleted(Network::SocialType::Guest);
  Model.SendRealPaymentAnalytics("order", 4.99f, "pack", "EUR");
  EXPECT_THAT(
      Rows, ElementsAre(
                R"("events","1.2",1000,"shop","offer","click_see","","mainscreen",0,0,0,0,9,7,8,"google","42","en","")",
                R"("events","1.2",1000,"shop","offer","click_buy","","popup",350,0,0,0,9,7,8,"google","42","en","")",
                R"("events","1.2",1000,"screen","switch","hud_screen","","",0,0,0,0,9,7,8,"google","42","en","")",
                R"("events","1.2",1000,"shelter","energy_get","a""b,c","","",0,-5,0,0,9,7,8,"google","42","en","")",
                R"("events","1.2",1000,"login","guest","","","",0,0,0,0,0,0,0,"google","42","en","")",
                R"("payments","1.2",1000,"42","google","",4.99,"EUR",9,"pack","order")"));
  EXPECT_THAT(Journal.Calls, ElementsAre("analytics: payment order of 4.99 EUR for pack"));
}

TEST_F(AnalyticsTest, OnADesktopTheCollectorAloneHears) {
  // Model already exists here, so the row names the new platform only if Model reads Info at the
  // time of the call.
  Info.Platform = StorePlatform::windows;
  Model.SendRealPaymentAnalytics("order", 1, "pack", "EUR");
  Model.SendTrophyRoadAnalytics("first");
  Model.SendAttributionEvent("event", {});
  EXPECT_THAT(Rows, ElementsAre(HasSubstr(R"("windows")")));
  EXPECT_THAT(Journal.Calls, IsEmpty());
}

TEST_F(AnalyticsTest, AChangeOfPowerReportsTheLastTrophyOnce) {
  Engine::FrameLoop frames;
  Engine::Scope scope("Session", [&](Engine::ScopeBuilder& builder) {
    builder.AddInstance(Player.User);
    builder.AddInstance(Model);
    builder.Add(*Engine::ServiceClass::Find("TrophyRoadAnalyticsController"));
  });
  Framework::Forget(scope.Resolve<IScopeStarter<SessionInstaller>>().ScopeStartAsync({}));
  // The first award completes "first" and the second completes "second", which replaces it as the
  // noted quest. Neither changes the power, so nothing is reported until the muscles change. The
  // report for 10 then uses up the note, and the one for 11 has an empty label.
  for (int kills = 0; kills < 2; ++kills) Player.Award(R"({"counter": ["kills", 1]})");
  Player.SetCounter("muscles", 10);
  Player.SetCounter("muscles", 11);
  EXPECT_THAT(Journal.Calls, ElementsAre("analytics: level 10", HasSubstr("trophy_road {action=get, label=second,"),
                                         "analytics: level 11", HasSubstr("trophy_road {action=get, label=,")));
  EXPECT_THAT(Rows, IsEmpty());
}

TEST(AnalyticsHelper, TellsThePathsProgress) {
  // Results are cut down, not rounded: 1 of 8 is 12.5 and gives 12. In doubles, 0.29 * 100 is
  // slightly below 29, hence 28; exact integer arithmetic would give 29 and fail here. A maximum
  // of 0 must not break the division.
  const struct {
    int Passed, Max, Percent;
  } cases[] = {{-1, 100, 0}, {29, 100, 28}, {57, 100, 56}, {1, 8, 12}, {9, 8, 100}, {1, 0, 100}, {0, 0, 0}, {-1, 0, 0}};
  for (const auto& [passed, max, percent] : cases) {
    EXPECT_EQ(AnalyticsHelper::GetPathProgress(passed, max), percent) << passed << " of " << max;
  }
}

TEST(FpsStatisticModel, DescribesTheLatestFrames) {
  FpsStatisticModel model(100);
  for (int frame = 0; frame < 50; ++frame) model.AddFps(500);
  EXPECT_EQ(model.GetAverageFps(), 250);
  // Half of the 100 slots still hold their initial 0, which counts as a frame rate.
  EXPECT_EQ(model.GetPercentile(10), 0);
  // Writing starts at slot 50 and wraps around, so these 100 values replace all the old ones.
  for (float fps = 100; fps > 0; --fps) model.AddFps(fps);
  EXPECT_EQ(model.GetAverageFps(), 50.5);
  // The sorted values are 1 to 100, so index 10 holds 11. A level of 100 would give index 100,
  // which is limited to the last one, 99.
  for (const double level : {10, 50, 90}) EXPECT_EQ(model.GetPercentile(level), level + 1);
  EXPECT_EQ(model.GetPercentile(100), 100);
}

}  // namespace
}  // namespace Zendrik::Game
