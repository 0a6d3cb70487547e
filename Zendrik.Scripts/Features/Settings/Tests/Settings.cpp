/*
 * Plays through the settings as a player would: scripts click buttons and wait for views by name,
 * and the checks then look at what the client, its server and the account service hold. The first
 * tests cover settings, names and pictures, including what outlasts a restart. The later ones bind
 * a social account while answers are held back, refused or cut off by a reload, and the last
 * covers the legal window. Changes reach the server with a delay, so tests call WaitForServer
 * before they check what ServerUser has received.
 */
#include <SDL2/SDL_joystick.h>

#include "Engine/Interface/Button.h"
#include "LocalServer/Companion.h"
#include "Orvane.DataBinding/Behaviours/NumberFormat.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Profile/EditProfile.h"
#include "Zendrik.Scripts/Features/Settings/LegalWindow.h"
#include "Zendrik.Scripts/Features/Social/SocialBindings.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/ControllerHaptics.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

namespace Zendrik::Game {
namespace {

struct SettingsTest : GameTest {
  // Only a default: a test can choose other parts of the game before it calls Start.
  SettingsTest() { StartAt = "board+menu"; }

  void OpenSettings() {
    Player.Run("click OpenMenuButton\nframes 10\nclick MenuPanel/SettingsButton\nwait SettingsWindow");
  }
  // Waits for the button to appear first, so a false result means that it is there but can't be
  // pressed.
  bool CanPress(std::string_view button) { return Player.Wait(button).Find<Engine::Button>()->IsInteractable(); }

  // The answer comes once `Holds` is cleared.
  void ConnectWithoutAnswer() {
    OpenSettings();
    // Set before the click, so that the request can't be answered before the test has seen it.
    Play.Services.Http.Holds = "/binding";
    Player.Click("ExecuteFacebookAction");
    Player.WaitUntil([&] { return Play.Services.Http.Held() == 1; }, "the binding");
  }

  // Somebody else binds the social account of this device to their game.
  void BindElsewhere(const LocalServer::Companion& other) {
    LocalSocialLoginSdk& sdk = Get<LocalSocialLoginSdk>();
    const std::string token = sdk.LogIn({}).GetResult().AsRight()->Token;
    // The game has to find this device signed out when the test begins its own sign-in. The token
    // taken above still works for the request below.
    sdk.LogOut();
    const Framework::Http::FullAuthorizationInfo info{Framework::Http::FacebookAuthorizationInfo{token}, ""};
    // Handed straight to the account service, past the web server, so it gets its 204 even while a
    // test lets the web answer 503. A failed ASSERT_EQ leaves only this helper, not the test that
    // called it.
    ASSERT_EQ(
        Play.Services.Accounts.Handle({"POST", "/binding", {{"auth_token", other.Token}}, WriteMessage(info)}).Status,
        204);
  }
};

TEST_F(SettingsTest, WordsAndNumbersOnTheBoardChangeWithTheLanguage) {
  StartAt = "board+menu+events+heists";
  Start();
  WaitForServer();
  // Both sides get the amount, so that client and server still agree about it.
  for (Shared::IUser* side : std::initializer_list<Shared::IUser*>{&User(), &ServerUser()})
    side->GetCounter("supply").SetAmount(1250);
  Player.Run("wait TopPanel/Supply=1,250\nwait HeistIcon/Title=Heist");
  ChooseLanguage("de");
  Player.Run("wait TopPanel/Supply=1.250\nwait HeistIcon/Title=Raubzug");
  // 12345 / 1000 = 12.345, shown with one decimal and the German comma.
  EXPECT_EQ(NumberFormatter::AsReward(12'345), "12,3K");
  // N2 asks for two decimals and for groups of three digits, so both separators are seen to
  // change: 1,234.50 becomes 1.234,50.
  EXPECT_EQ(DataBinding::FormatText("×{0:N2}", 1234.5), "×1.234,50");
}

TEST_F(SettingsTest, LanguageSoundAndGraphicsOutlastARestart) {
  Start();
  OpenSettings();
  // The graphics level is read while the language is still English, as Lowest. Deutsch is chosen
  // last, since it changes the texts that the script waits for.
  Player.Run(R"(click Sound
                click EditGraphic
                click Lowest
                wait IsLowest
                back
                wait GraphicText=Lowest
                click Fps45
                click SettingsWindow/Language
                click Name=Deutsch
                wait SettingsWindow/Title=Einstellungen
                wait LanguageText=Deutsch)");
  WaitForServer();
  EXPECT_EQ(ServerUser().ReadOnly().Language.Value(), "de");

  Restart();
  OpenSettings();
  // Minimal is the German text for Lowest, so this one wait shows that both the language and the
  // graphics level were kept. Music was not touched and has to be on still.
  Player.Run("wait SoundState/Off\nwait MusicState/On\nwait Fps45/Chosen\nwait GraphicText=Minimal");
  // Checks that the rate itself is back, not only the mark on its button.
  EXPECT_EQ(Get<DeviceQualitySettingModel>().TargetFrameRate(), TargetFrameRate::FPS_45);
}

TEST_F(SettingsTest, AControllerIsFeltUntilVibrationIsSwitchedOff) {
  int strength = 0;
  ControllerHaptics haptics;
  Start();
  OpenSettings();
  SDL_VirtualJoystickDesc controller{};
  // SDL refuses a description whose version differs from its own.
  controller.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
  controller.userdata = &strength;
  // SDL takes a plain function pointer, so the lambda can't capture anything and reaches
  // `strength` through userdata.
  controller.Rumble = [](void* felt, Uint16 slow, Uint16 fast) {
    *static_cast<int*>(felt) = slow + fast;
    // Zero tells SDL that the rumble succeeded.
    return 0;
  };
  ASSERT_GE(SDL_JoystickAttachVirtualEx(&controller), 0) << "plugged in while the game runs";
  // The click on Vibration at the end of each round sets up the next: on at first, then off, then
  // on again.
  for (const bool isOn : {true, false, true}) {
    // Ends what an earlier click may have started, so that only the clicks of this round are
    // measured.
    haptics.Stop();
    strength = 0;  // where SDL2 runs on top of SDL3, this controller isn't told to stop
    Player.Run("click EditProfile\nclick AcceptButton\ngone ProfileWindow");
    EXPECT_EQ(strength > 0, isOn);
    Player.Click("Vibration");
  }
}

TEST_F(SettingsTest, ANameMayHaveBlanksAndKeepsTheChosenPicture) {
  Start();
  OpenSettings();
  Player.Run("click EditProfile\nclick InputField");
  auto& field = *Player.Wait("InputField").Find<Engine::InputField>();
  // A leading blank is dropped and a run of blanks shrinks to one, while a single blank at the end
  // stays. Signs that aren't allowed turn into stars; the emoji gives two, as it takes two UTF-16
  // units. Of 17 characters the first 15 are left. The swear word stays as typed but can't be
  // accepted. The last row has to be valid, because its text is still in the field when
  // AcceptButton is clicked below.
  const struct {
    const char *Typed, *Shown;
    bool IsValid;
  } names[] = {{" Al ", "Al ", false},
               {"Ann!", "Ann*", false},
               {"Ann😀", "Ann**", false},
               {"Mr SHIT", "Mr SHIT", false},
               {"0123456789abcdefg", "0123456789abcde", true},
               {"Ann   Lee ", "Ann Lee ", true}};
  for (const auto& [typed, shown, isValid] : names) {
    field.SetText("");
    Player.Type(typed);
    EXPECT_EQ(field.Value(), shown);
    EXPECT_EQ(CanPress("AcceptButton"), isValid) << typed;
  }
  // The blank at the end of the typed name is gone once the name is accepted.
  Player.Run("click avatar_7\nclick AcceptButton\nwait NicknameText=Ann Lee");

  // The social picture is chosen by one who signs in for it, and at no later opening by itself.
  Player.Run("click EditProfile\nclick ProfileWindow/FacebookButton\nclick RewardScreen/Collect\ngone RewardScreen");
  EXPECT_TRUE(Get<EditProfileViewModel>().FacebookAvatar.Selected.Value());
  // Leaves without accepting, then opens the window again and lets its loading finish before
  // accepting. A social picture that chose itself there would replace avatar_7 in the check below.
  Player.Run("back\nclick EditProfile\nwait Loading\ngone ProfileWindow/Loading\nclick AcceptButton");
  WaitForServer();
  EXPECT_EQ(ServerUser().Avatar().Value(), "avatar_7");
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(SettingsTest, PicturesThatTheServerRefusesGiveWayToTheLastThatItAccepted) {
  Start();
  OpenSettings();
  Player.Run("click EditProfile\nclick avatar_7\nclick AcceptButton\ngone ProfileWindow");
  // The server has to accept avatar_7 before the refused pictures follow.
  WaitForServer();
  AvatarItemViewModel& picture = Get<EditProfileViewModel>().FacebookAvatar;
  // Two are sent without waiting in between: going back just one step from the second would end at
  // the first, which is refused as well.
  for (const char* address : {"https://elsewhere.example/1", "https://elsewhere.example/2"}) {
    picture.AvatarId.SetValue(address);
    picture.Select();
    Get<EditProfileViewModel>().AcceptChanges();
    // The client takes the choice at once, before the server has judged it.
    EXPECT_EQ(User().Avatar().Value(), address);
  }
  WaitForServer();
  EXPECT_EQ(User().Avatar().Value(), "avatar_7");
}

TEST_F(SettingsTest, BindingPaysOnceAndAsksNothingAfterARestart) {
  Start();
  for (Shared::IUser* user : {&User(), &ServerUser()}) user->GetCounter("friends_open").SetAmount(1);
  const std::int64_t energy = User().GetCounter("energy").Amount();
  OpenSettings();
  Player.Frames(2);
  EXPECT_EQ(Player.TextOf("AccauntTooltip"), "You get 25") << "the tip comes with the window";
  Player.Run("gone AccauntTooltip/Tooltip\nclick ExecuteFacebookAction\nclick RewardScreen/Collect\ngone RewardScreen");
  EXPECT_EQ(Player.TextOf("ExecuteFacebookAction"), "Account connected");
  WaitForServer();
  EXPECT_EQ(User().ReadOnly().UserFriends.Friends.Count(), 2);

  Play.Pass(std::chrono::seconds(20));
  Restart();
  WaitForServer();
  Player.Frames(30);
  EXPECT_TRUE(Get<FacebookSocialFacade>().IsConnected());
  // A cooldown that has just begun has more than 50 seconds left, as the check further down shows.
  // Less than 40 after a pause of 20 therefore means that the restart went on with the old one.
  const double left = Get<AuthGrabFriendsController>().GrabFriendsCooldownTimeLeft();
  EXPECT_TRUE(left > 0 && left < 40) << "the server's " << left;
  // Less than 40 seconds were left, so the cooldown is over now and the next click can search.
  Play.Pass(std::chrono::seconds(40));
  OpenSettings();
  EXPECT_EQ(Player.TextOf("ExecuteFacebookAction"), "Account connected") << "whether or not friends can be looked for";
  const int suggested = User().ReadOnly().UserFriends.Suggestions.Count();
  Player.Run("click ExecuteFacebookAction\nframes 30");
  EXPECT_EQ(Player.TextOf("ExecuteFacebookAction"), "Account connected");
  EXPECT_GT(Get<AuthGrabFriendsController>().GrabFriendsCooldownTimeLeft(), 50);
  EXPECT_FALSE(Player.Shown("UniversalConfirmPopup") || Player.Shown("RewardScreen"));
  // The 25 that the tip promised came once, in spite of the restart and the second click.
  EXPECT_EQ(User().GetCounter("energy").Amount(), energy + 25);
  EXPECT_EQ(User().ReadOnly().UserFriends.Friends.Count(), 2);
  EXPECT_EQ(User().ReadOnly().UserFriends.Suggestions.Count(), suggested + 1) << "a search finds somebody";
}

TEST_F(SettingsTest, ASocialAccountWithAnotherGameIsLeftOrSwitchedTo) {
  Start();
  const LocalServer::Companion other(Play.Services, "other");
  BindElsewhere(other);
  BindElsewhere(other);  // one's own binding is no conflict
  OpenSettings();
  Player.Run("click ExecuteFacebookAction\nclick UniversalConfirmPopup/CancelButton\nframes 5");
  // Cancel makes SyncBindingsController sign the player out of the social network, so the next
  // session finds no sign-in to deal with.
  EXPECT_FALSE(Get<FacebookSocialFacade>().IsConnected());
  Get<ILobbyReloadController>().Reload();
  // Lets the reload begin, so that the wait below isn't satisfied by the old session.
  Player.Frames(3);
  WaitUntilPlaying();
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("UniversalConfirmPopup")) << "nobody is asked again at each start";
  OpenSettings();
  // OkButton leads to ReloadNewUser, which drops the present game and loads the one of the social
  // account.
  Player.Run("click ExecuteFacebookAction\nclick UniversalConfirmPopup/OkButton\ngone SettingsWindow");
  WaitUntilPlaying();
  EXPECT_EQ(User().PublicId().Value(), other.Id);
}

TEST_F(SettingsTest, AnAccountThatCannotBeBoundIsNotCalledConnected) {
  Start();
  OpenSettings();
  const std::string asks = Player.TextOf("ExecuteFacebookAction");
  Player.ExpectsErrors = true;
  Play.Services.Http.AnswerWith = {500, ""};
  // Each failed attempt logs one error and signs the player out again, so the button can be
  // pressed anew and the number of errors equals the number of attempts.
  for (std::size_t time = 1; time <= 3; ++time) {
    Player.Click("ExecuteFacebookAction");
    Player.WaitUntil([&] { return Player.Errors.size() == time; }, "the answer");
    Player.Frames(10);
    EXPECT_EQ(Player.TextOf("ExecuteFacebookAction"), asks);
  }
  Play.Services.Http.AnswerWith.reset();
  Player.Run("click ExecuteFacebookAction\nclick RewardScreen/Collect\ngone RewardScreen");
  EXPECT_EQ(Player.TextOf("ExecuteFacebookAction"), "Account connected");
  // Still three: the attempt that succeeded logged nothing.
  EXPECT_EQ(Player.Errors.size(), 3u);
}

TEST_F(SettingsTest, ALinkThatAReloadHasCutOffIsMadeAfterwards) {
  Start();
  ConnectWithoutAnswer();
  Get<ILobbyReloadController>().Reload();
  Player.Frames(3);
  ReplaceServer();  // the request is gone
  // The player is still signed in at the social network, so Sync runs at the start of the new
  // session, finds no bound id and calls Connect again.
  WaitUntilPlaying();
  Player.Run("click RewardScreen/Collect\ngone RewardScreen");
  EXPECT_TRUE(Play.Services.Accounts.IsBound("player1"));
}

TEST_F(SettingsTest, ALinkWhoseAnswerCameDuringAReloadIsKnownAtTheNextStart) {
  Start();
  ConnectWithoutAnswer();
  Get<ILobbyReloadController>().Reload();
  // One frame lets the reload begin but not end, so the answer arrives in between.
  Player.Frames(1);
  Play.Services.Http.Holds.clear();
  WaitUntilPlaying();
  Player.Run("click RewardScreen/Collect\ngone RewardScreen");
  // After the reload the account service already names the social account, so Sync skips Connect
  // and only calls RememberSignIn. The restart shows that this sign-in was saved.
  Restart();
  EXPECT_TRUE(Get<FacebookSocialFacade>().IsConnected());
}

TEST_F(SettingsTest, ASwitchToAnotherGameThatAReloadHasCutOffIsOfferedAgain) {
  Start();
  const LocalServer::Companion other(Play.Services, "other");
  BindElsewhere(other);
  OpenSettings();
  Player.Run("click ExecuteFacebookAction\nwait UniversalConfirmPopup");
  LocalServer::HttpServer& web = Play.Services.Http;
  web.Holds = "/";
  Player.Click("UniversalConfirmPopup/OkButton");
  // By now ReloadNewUser has closed the network and cleared the token. It waits for a new one,
  // which the reload keeps it from saving.
  Player.WaitUntil([&] { return web.Held() == 1; }, "the sign-in");
  Get<ILobbyReloadController>().Reload();
  Player.Frames(3);
  web.Holds.clear();
  WaitUntilPlaying();
  EXPECT_NE(User().PublicId().Value(), other.Id);
  // The social account still belongs to the other player, so the new session meets the same
  // conflict and asks again.
  Player.Run("click UniversalConfirmPopup/OkButton\nframes 10");
  WaitUntilPlaying();
  EXPECT_EQ(User().PublicId().Value(), other.Id);
}

TEST_F(SettingsTest, AnAccountThatIsLostWhileItIsBoundLeavesNoKeyBehind) {
  Player.ExpectsErrors = true;
  Start();
  ConnectWithoutAnswer();
  LocalServer::HttpServer& web = Play.Services.Http;
  // The connection to the game server is cut, and the way back is refused, all while the answer to
  // the binding is still held.
  web.AnswerWith = {400, "database_not_found"};
  Play.Services.Game.RefuseWith = "destination_error";
  Play.Services.Game.Cut();
  const std::filesystem::path key = DataFolder / "Files/FileTokenStorage/auth_auth_key";
  Player.WaitUntil([&] { return !exists(key); }, "the loss");
  web.AnswerWith = {204, ""};  // binds, but signs nobody in
  web.Holds.clear();
  const auto& bound = Get<SocialBindingModel>().GetBindUserId(Network::SocialType::Facebook);
  // Connect sets this id and then calls RememberSignIn, which has to find no token and so must not
  // write a key.
  Player.WaitUntil([&] { return !bound.Value().empty(); }, "the answer");
  EXPECT_FALSE(exists(key));
}

TEST_F(SettingsTest, TheGameStartsWhileTheBindingsCannotBeLoaded) {
  Launch();
  // The bindings are all that is asked of the web once the game server has the player.
  Play.AlsoServe = [this] {
    if (Play.Services.Game.IsSending()) Play.Services.Http.AnswerWith = {503, ""};
  };
  // LoadBindingsController lets the start go on after its third failed attempt and keeps asking,
  // with a second between attempts.
  WaitUntilPlaying();
  const auto& isLoaded = Get<SocialBindingModel>().IsLoaded;
  // If the bindings were known by now, the rest of the test would show nothing about a click that
  // comes too early for them.
  ASSERT_FALSE(isLoaded.Value());
  const LocalServer::Companion other(Play.Services, "other");
  BindElsewhere(other);
  OpenSettings();
  Player.Run("click ExecuteFacebookAction\nframes 5");
  // Goes before the reset, because it would otherwise set the 503 again.
  Play.AlsoServe = nullptr;
  Play.Services.Http.AnswerWith.reset();
  // Sync has been waiting for IsLoaded since the click. Once an attempt to load succeeds, it goes
  // on to the conflict and the popup appears.
  Player.Run("click UniversalConfirmPopup/OkButton\ngone SettingsWindow");
  WaitUntilPlaying();
  EXPECT_EQ(User().PublicId().Value(), other.Id);
}

TEST_F(SettingsTest, EachLegalButtonShowsSomething) {
  Start();
  Get<AppClientInfo>().GdprData.UserNeedConsent = true;
  std::vector<std::string> handedOver;
  const auto keep = [&](const std::string& text) { handedOver.push_back(text); };
  // Copied texts and opened pages go into one list, so their order is checked too.
  const Framework::Subscription copies = Application->TextCopied.Listen(Framework::On(keep));
  const Framework::Subscription pages = Application->UrlOpened.Listen(Framework::On(keep));
  OpenSettings();
  Player.Run(R"(click Legacy
                click CopyId
                click TermsClicked
                click PrivacySettingsClicked
                click SdkScreen/Ok
                gone SdkScreen)");

  // Even if the privacy form doesn't answer, the window can be left, and the form can be opened again.
  int forms = 0;
  // Never completed, so whoever awaits it doesn't go on. It lives outside the lambda because both
  // openings of the form use it.
  const Framework::Deferred<> noAnswer;
  Get<SdkJournal>().Screen = [&](std::string_view) { return ++forms, noAnswer.GetAwaiter(); };
  for (int time = 0; time < 2; ++time) {
    // Opens the legal window again at the end, so that the next round starts where this one did.
    Player.Run("click PrivacySettingsClicked\nclick LegalWindow/Close\ngone LegalWindow\nclick Legacy");
  }
  EXPECT_EQ(forms, 2);
  // ElementsAre allows nothing else in the list, so the privacy form must neither copy a text nor
  // open a page.
  EXPECT_THAT(handedOver,
              testing::ElementsAre(std::to_string(User().PublicId().Value()), testing::EndsWith("/terms-of-service")));
}

}  // namespace
}  // namespace Zendrik::Game
