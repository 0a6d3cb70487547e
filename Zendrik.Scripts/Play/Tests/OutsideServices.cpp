#include <fmt/format.h>
#include <fmt/ranges.h>

#include "Engine/Storage/Files.h"
#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Links/DeepLinks.h"
#include "Zendrik.Scripts/Session/Links/Invitations.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/Support/SupportChatModel.h"

namespace Zendrik::Game {
namespace {

using Network::SocialServiceState;
using Network::SocialType;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

struct OutsideServices : GameTest {
  // The option is static, so a link left in it would also open in the next test's game.
  ~OutsideServices() override { StaticOptions::DeepLink.clear(); }

  // The questions have to be switched on before the launch; otherwise the start would pass the
  // terms and the sign-in by itself.
  void LaunchUpToTheSignIn() {
    AsksQuestions = true;
    Launch();
    Player.Click("license_agreement_dialog/OkButton");
    Player.Wait("GuestButton");
  }
  // Needs the sign-in on the screen, as LaunchUpToTheSignIn leaves it. It returns after the server
  // has caught up, so that its data can be compared.
  void SignInBy(std::string_view button) {
    Player.Click(button);
    WaitUntilPlaying();
    WaitForServer();
  }
  // The stand-ins stay as they are.
  void Reload() {
    // Without this the start_session of the old session would end the wait below at once.
    // Afterwards the journal holds nothing from before the reload, which lets tests check that a
    // call is missing.
    Get<SdkJournal>().Calls.clear();
    Get<ILobbyReloadController>().Reload();
    Player.WaitUntil([this] { return Calls().find("start_session") != std::string::npos; }, "a new session");
    WaitUntilPlaying();
  }
  std::string Collected() {
    // Rows travel by web request, so the file is complete only when none is under way.
    Player.WaitUntil([this] { return Application->Web().UnderWay() == 0; }, "the collector");
    return Engine::ReadWholeFile(DataFolder.parent_path() / "Services" / "Analytics.csv");
  }
  // Joined by line breaks, so that one expected text can span two calls and thereby check that
  // they follow each other directly.
  std::string Calls() { return fmt::format("{}", fmt::join(Get<SdkJournal>().Calls, "\n")); }
  std::string CrashLog() { return fmt::format("{}", fmt::join(Get<LocalCrashReporter>().Lines, "\n")); }
};

TEST_F(OutsideServices, ARunReachesTheCollectorAndNoSecretLeavesTheGame) {
  StaticOptions::DeepLink = "zendrik://account?token=secret-of-a-link";
  LaunchUpToTheSignIn();
  SignInBy("FbButton");
  Get<SupportChatModel>().ShowFaQs();
  const std::string invitation = "secret-of-an-invitation";
  const auto link = Get<InvitationLinkGenerator>().GenerateInviteLink(InvitationType::InviteFriend,
                                                                      "zendrik://friend-link", {{"ts", invitation}});
  ASSERT_THAT(link.GetResult().AsRight(), HasSubstr(invitation));
  // Hands the invitation back as if the player had opened it, so its secret passes through the
  // handling of incoming links as well as through the making of them.
  Get<IAttributionSdk>().AppOpenAttributionReceived.Raise(
      fmt::format(R"({{"link": "{}"}})", link.GetResult().AsRight()));
  // 1830 frames are 61 seconds at the 30 frames a second that the performance row reports. By then
  // the ping and performance rows have to be there.
  Player.Frames(61 * 30);

  const AppClientInfo& info = Get<AppClientInfo>();
  const std::string rows = Collected(), calls = Calls(), log = CrashLog();
  const std::int64_t id = User().PublicId().Value();
  const std::string player = fmt::format(R"("google","{}","[a-z]+","")", id);
  // These are regular expressions. [^a-z]* skips the columns of numbers and empty texts but can't
  // run on into the words of another row.
  for (const std::string& row : {
           R"("screen","switch","path_state","","",0,0,0,0,100,50,[0-9]+,)" + player,
           R"("login","fb","","","",0,0,0,0,0,0,0,)" + player,
           R"("push","on",[^a-z]*)" + player,
           R"("ping","user","[^"]+",[^a-z]*)" + player,
           fmt::format(R"("init","1.0.0",[0-9]+,"{}","google",100,50,[0-9]+,"[^"]*",18[0-9]+,"1.0.0","{}",)", id,
                       info.DeviceDigest()),
           fmt::format(R"("performance","1.0.0",[0-9]+,"fps","{}","google",.*,"[a-z_0-9]+","",30,30,30,30,"true")", id),
       }) {
    EXPECT_THAT(rows, ContainsRegex(row));
  }
  // The attribution data and the start are one text because the data has to be given directly
  // before the start.
  for (const std::string& call :
       {fmt::format("crashes: key pid={}", id), "analytics: start_session {device_id=" + info.DeviceDigest(),
        fmt::format("attribution: data {{app_instance_id=local, devtodev_id={}}}\nattribution: start", id),
        std::string("attribution: fb_login {facebook_id="), std::string("tags=[android, connected]")}) {
    EXPECT_THAT(calls, HasSubstr(call));
  }
  EXPECT_THAT(log, HasSubstr("to PathState"));

  const auto& auth = Get<Network::NetworkAuthModel>();
  // The rows and calls found above show that the texts aren't empty; otherwise the absence of a
  // secret would prove nothing. The digest of the device id may leave the game, the id itself may
  // not.
  for (const std::string& secret :
       {info.DeviceId, auth.Token().Value()->Key, auth.AuthData().Value()->Token,
        Get<ISocialLoginSdk>().CurrentAccessToken()->Token, Get<LocalSupportChatSdk>().PushToken,
        Get<DeepLinkManager>().DeepLink().value().Parameters.at("token"), invitation}) {
    // A short text could turn up by chance, and an empty one is found in any text. The shortest
    // made up here, "secret-of-a-link", has exactly 16 characters.
    ASSERT_GE(secret.size(), 16);
    for (const std::string& text : {rows, calls, log}) EXPECT_EQ(text.find(secret), text.npos) << secret;
  }
}

TEST_F(OutsideServices, CrashesAreReportedAsFarAsThePlayerAgrees) {
  // The digit at place n of Purposes is the consent to purpose n. Where the rules apply, the first
  // digit decides whether the reporter runs and the tenth whether it collects: "1" has no tenth,
  // so it runs without collecting, while "0111111111" lacks the first and stops both. Where they
  // don't apply, the digits don't matter. The first case returns after a refusal to show that
  // reporting comes back.
  const struct {
    const char *Applies, *Purposes;
    bool IsReadable, Runs, Collects;
  } cases[] = {{"0", "0", true, true, true},          {"1", "1", true, true, false},
               {"1", "1000000001", true, true, true}, {"1", "0111111111", true, false, false},
               {"0", "0", true, true, true},          {"0", "1000000001", false, false, false},
               {"", "", true, false, false}};  // the player hasn't been asked yet
  Player.ExpectsErrors = true;
  Start();
  for (const auto& [applies, purposes, isReadable, runs, collects] : cases) {
    SCOPED_TRACE(fmt::format("{} {} {}", applies, purposes, isReadable));
    Get<LocalConsentSdk>().Stored = {{"IABTCF_gdprApplies", applies}, {"IABTCF_PurposeConsents", purposes}};
    Get<LocalConsentSdk>().IsReadable = isReadable;
    Reload();
    EXPECT_EQ(Get<LocalCrashReporter>().IsRunning(), runs);
    EXPECT_EQ(Get<LocalCrashReporter>().IsCollecting, collects);
    EXPECT_EQ(Calls().find("crashes: user player1") != std::string::npos, runs);
    // The id for analytics follows the first purpose alone: with "1" it is passed on although the
    // crash reporter collects nothing.
    EXPECT_EQ(Calls().find("app_instance_id") != std::string::npos, runs);
  }
  // Seven reloads leave a single error, from the one case that can't be read. A missing answer is
  // no error.
  EXPECT_THAT(Player.Errors, testing::ElementsAre(HasSubstr("The answers can't be read")));
}

TEST_F(OutsideServices, WhatEscapesAServiceIsReportedOnce) {
  struct Broken final : IStartable {
    void Start() override { throw Framework::Error("out of order"); }
  };
  Player.ExpectsErrors = true;
  Start();
  Get<SdkJournal>().Calls.clear();
  // Creating the scope starts the service, and what it throws reaches neither this test nor the
  // running game. It has to end in the dialog and in one report that names the place of the throw.
  Scope().CreateChild("Broken", [](Engine::ScopeBuilder& builder) { builder.Add<Broken>(); });
  Player.Wait("exception_dialog/Root");
  EXPECT_THAT(Get<SdkJournal>().Calls,
              testing::Contains(ContainsRegex("crashes: report out of order\nat .*OutsideServices.cpp:")).Times(1));
}

TEST_F(OutsideServices, TheGameStartsWithoutThoseThatFail) {
  Player.ExpectsErrors = true;
  Start();
  // Collecting has to be on beforehand, or the last expectation would hold even if the failed
  // start had switched nothing off.
  ASSERT_TRUE(Get<LocalCrashReporter>().IsCollecting);
  Get<LocalConsentSdk>().UpdateFailure = "offline";
  Get<LocalCrashReporter>().MissingDependency = "UnavailableOther";
  Reload();
  // Both failures are logged in this order: consent comes before the crash reporter, and the first
  // failure doesn't keep the second service from being tried.
  EXPECT_THAT(Player.Errors, testing::ElementsAre(HasSubstr("offline"), HasSubstr("UnavailableOther")));
  EXPECT_THAT(Calls(), Not(HasSubstr("consent: form")));
  EXPECT_THAT(Calls(), Not(ContainsRegex("crashes: (start|user|key)")));
  // Or it would go on for good: a later refusal finds nothing running that it could stop.
  EXPECT_FALSE(Get<LocalCrashReporter>().IsCollecting);
}

TEST_F(OutsideServices, TheGameStartsThoughNobodyAsksForConsent) {
  // Answer is never fulfilled, so whoever awaits it waits until giving up by itself. With Throws
  // set, the failure comes from the call instead of from the awaiter.
  struct Consent final : IConsentSdk {
    Awaiter<Failure> UpdateConsentInformation() override {
      if (Throws) throw Framework::Error("out of order");
      return Answer.GetAwaiter();
    }
    Awaiter<Failure> ShowConsentFormIfRequired() override { return Answer.GetAwaiter(); }
    Awaiter<Failure> ShowPrivacyOptionsForm() override { return Answer.GetAwaiter(); }
    std::optional<std::string> StoredValue(const std::string&) override { return {}; }

    bool Throws = false;
    Framework::Deferred<Failure> Answer;
  } service;
  Player.ExpectsErrors = true;
  Start();
  const Engine::ServiceClass& step = *Engine::ServiceClass::Find("AdsConsentStep");
  Engine::Scope& scope = Scope().CreateChild("Start", [&](Engine::ScopeBuilder& builder) {
    builder.AddInstance(service);
    builder.Add(step);
  });
  for (const char* error : {"no answer", "out of order"}) {
    // One side has to be a std::string, because comparing two character pointers would compare
    // addresses.
    service.Throws = error != std::string("no answer");
    LoadContext context;
    const Awaiter<> end = scope.Resolve<AsyncStartStep>(step).Execute(context, {});
    Player.WaitUntil([&] { return end.IsCompleted(); }, "the step");
    // Both a silent and a throwing service are logged, but the step itself succeeds; a failed step
    // would hold up the start.
    EXPECT_FALSE(end.IsFailed());
    // Takes the errors out, so the next round sees only its own.
    EXPECT_THAT(std::exchange(Player.Errors, {}), testing::ElementsAre(HasSubstr(error)));
  }
}

TEST_F(OutsideServices, ASocialSignInCanBeRefusedIsKeptAndEnds) {
  // Reads the authorization anew each time, as it changes with sign-in, restart and sign-out.
  const auto authorization = [this] {
    return Get<SocialServiceModel>().GetAuthorization(SocialType::Facebook).Value();
  };
  LaunchUpToTheSignIn();
  Get<LocalSocialLoginSdk>().IsRefused = true;
  Player.Click("FbButton");
  Player.Frames(10);
  EXPECT_EQ(Get<SocialServiceModel>().State().Value(), SocialServiceState::Error);
  EXPECT_FALSE(authorization());
  Get<LocalSocialLoginSdk>().IsRefused = false;
  SignInBy("FbButton");
  // The refused attempt must not be reported to attribution; only the second one counts.
  EXPECT_THAT(Get<SdkJournal>().Calls, testing::Contains(HasSubstr("fb_login")).Times(1));

  Restart();
  EXPECT_TRUE(authorization());
  Get<SocialServiceModel>().LogIn(SocialType::Facebook);
  // A kept authorization that is still good is used again without asking the service.
  EXPECT_THAT(Calls(), Not(HasSubstr("social: log in")));
  // Moves the clock to 59 seconds before the authorization expires. That is too little to go on
  // with, so the next login has to ask the service although the old authorization hasn't run out
  // yet.
  Play.Pass(std::chrono::milliseconds(authorization()->ExpirationTime.value() - 59'000 -
                                      static_cast<std::int64_t>(Play.Clock().Get())));
  Get<SocialServiceModel>().LogIn(SocialType::Facebook);
  EXPECT_THAT(Calls(), HasSubstr("social: log in [public_profile, user_friends]"));

  auto& component = *Get<SocialServiceData>().TryGetComponent<FacebookComponent>(SocialType::Facebook);
  // Answers with the avatar they have to give. A silhouette is replaced by the game's default
  // picture, and a url that isn't text, data that isn't an object or an answer that isn't JSON has
  // to give an error instead of an exception. "none" is this test's word for such an error.
  const std::pair<const char*, const char*> pictures[] = {
      {R"({"data": {"url": "a", "is_silhouette": true}})", "avatar_facebook_default"},
      {R"({"data": {"url": "a"}})", "a"},
      {R"({"data": {"url": 1}})", "none"},
      {R"({"data": []})", "none"},
      {"<html>", "none"}};
  for (const auto& [answer, avatar] : pictures) {
    Get<LocalSocialLoginSdk>().Picture = answer;
    const auto found = component.GetAvatarURL({});
    EXPECT_EQ(found.GetResult().IsRight() ? found.GetResult().AsRight() : "none", avatar) << answer;
  }

  Get<SocialServiceModel>().LogOut(SocialType::Facebook);
  EXPECT_FALSE(authorization());
  // The component was fetched before the sign-out, so the sign-out has to reach the stored data
  // and not just the model's view of it.
  EXPECT_FALSE(component.AuthorizationExists());
}

TEST_F(OutsideServices, RemindersExistOnlyWhileThePlayerIsAway) {
  LaunchUpToTheSignIn();
  SignInBy("GuestButton");
  const auto& center = Get<LocalNotificationCenter>();
  Application->SetFocus(false);
  ASSERT_EQ(center.Scheduled.size(), 1) << "the energy is full";
  // 86,400,000 milliseconds are 24 hours. With full energy this is the only reminder, counted from
  // the moment the player leaves.
  EXPECT_EQ(center.Scheduled[0].FireTime - Play.Clock().Get(), 86'400'000);
  Application->SetFocus(true);
  EXPECT_EQ(center.Scheduled.size(), 0);

  // With energy missing, a second reminder joins the daily one and comes first. It is due when the
  // energy will be full, here after ten minutes, give or take one.
  User().GetCounter("energy").SetAmount(45);
  Application->SetFocus(false);
  ASSERT_EQ(center.Scheduled.size(), 2);
  EXPECT_EQ(center.Scheduled[0].Title, "Your energy is full!");
  EXPECT_NEAR(center.Scheduled[0].FireTime - Play.Clock().Get(), 10 * 60'000, 60'000);
  // The channel is registered once, although reminders have been scheduled on two absences.
  EXPECT_EQ(center.Channels.size(), 1);

  Application->SetFocus(true);
  Get<GameSettings>().Settings.Notify = false;
  Application->SetFocus(false);
  EXPECT_EQ(center.Scheduled.size(), 0) << "the player has switched them off";
  Get<GameSettings>().Settings.Notify = true;

  // A player who leaves the question open has refused after half a minute.
  Application->SetFocus(true);
  Get<LocalNotificationCenter>().Permission.reset();
  Reload();
  EXPECT_THAT(Collected(), Not(HasSubstr(R"("push","off")")));
  Play.Pass(std::chrono::seconds(30));
  // The passed time takes effect in the frames that follow; without them the refusal wouldn't have
  // been sent yet.
  Player.Frames(2);
  EXPECT_THAT(Collected(), HasSubstr(R"("push","off")"));
  Application->SetFocus(false);
  EXPECT_EQ(Get<LocalNotificationCenter>().Scheduled.size(), 0);
}

TEST_F(OutsideServices, TheServerAndTheSupportCanReachThePlayer) {
  Start();
  WaitForServer();
  const std::string token = Get<LocalSupportChatSdk>().PushToken;
  ASSERT_EQ(ServerUser().ReadOnly().FCMTokens.Count(), 1);
  EXPECT_EQ((*ServerUser().ReadOnly().FCMTokens.begin()).Value(), token);
  EXPECT_EQ(ServerUser().ReadOnly().Language.Value(), "en");

  Restart();
  Get<SdkJournal>().Calls.clear();
  const IPushSdk& push = Get<IPushSdk>();
  // Neither the token that the server already has nor a blank one may lead to a command.
  for (const std::string& known : {token, std::string(" ")}) push.TokenReceived.Raise(known);
  EXPECT_EQ(Get<CommandManagerModel>().Count(), 0);
  // Just the exact lower-case origin belongs to the support chat; the list below has one push for
  // these two messages.
  for (const char* origin : {"helpshift", "Helpshift"}) push.MessageReceived.Raise({"sender", {{"origin", origin}}});
  // The caller's own current_uid of "0" must give way to the player's real id, while "about" is
  // passed on unchanged.
  Get<SupportChatModel>().ShowFaQsWithMetadata({{"about", "dice"}, {"current_uid", "0"}});
  const std::int64_t id = User().PublicId().Value();
  // The list is exact in number and order: the support knows the player and the language before
  // the questions are shown.
  EXPECT_THAT(Get<SdkJournal>().Calls,
              testing::ElementsAre("support: push {origin=helpshift}", fmt::format("support: login {{userId={}}}", id),
                                   "support: language en",
                                   ContainsRegex(fmt::format(R"(about=dice, .*current_uid={}, .*=\[android\])", id))));
}

}  // namespace
}  // namespace Zendrik::Game
