/*
 * Plays the start of the whole game and checks what has to survive it: the player, the chosen
 * language and quality, and reloads at awkward moments. A test calls Start() when it needs the
 * finished game, or Launch() when it has to act on the frames before that, mostly ending with
 * WaitUntilPlaying(). The client moves on as the tests run frames, so an expectation right after
 * an action sees what that action did at once. Services are fetched anew with Get after a reload
 * or restart, except where a test relies on one that outlives the session.
 */
#include <latch>
#include <thread>

#include "Engine/Application/Device.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Quality.h"
#include "Engine/Tests/BytesInUse.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Store/Screen/StoreScreen.h"
#include "Zendrik.Scripts/Interface/Dialogs/ScreenFaderUIPresenter.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Start/Loading/LoadingScreenViewModel.h"

namespace Zendrik::Game {

// Has to be declared outside the unnamed namespace below. In there it would be a different type,
// and IsIn<PathState>() would ask for a state that the game doesn't know.
class PathState;

namespace {

using testing::ElementsAre;
using testing::EndsWith;

TEST_F(GameTest, ARestartFindsTheSamePlayer) {
  Start();
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<PathState>());
  const std::int64_t id = User().PublicId().Value();
  EXPECT_NE(id, 0);
  Quit();
  // The static pointer must not outlast the session it points into; the second start sets it to
  // the new user.
  EXPECT_EQ(GameManager::UserData, nullptr);
  // Changed while no client is running, so the amount seen after the next start can't be one that
  // the client had kept.
  ServerUser().GetCounter("supply").SetAmount(12345);
  Start();
  EXPECT_EQ(User().PublicId().Value(), id);
  EXPECT_EQ(User().GetCounter("supply").Amount(), 12345);
  EXPECT_EQ(GameManager::UserData, &User());
}

TEST_F(Installation, ADamagedDeviceIdAndALostTokenLeadToTheSamePlayer) {
  Start();
  const std::int64_t id = User().PublicId().Value();
  Quit();
  const std::filesystem::path storage = DataFolder / "Files/FileTokenStorage";
  ASSERT_TRUE(std::filesystem::remove(storage / "auth_auth_key"));
  ASSERT_EQ(std::filesystem::file_size(storage / "auth_device_id"), 32u);
  // The file keeps its length of 32 bytes but holds nothing but zero bytes, so a look at the size
  // alone wouldn't notice the damage. With the token gone as well, neither file can be used as it
  // was.
  std::ofstream(storage / "auth_device_id") << std::string(32, '\0');
  Start();
  EXPECT_EQ(User().PublicId().Value(), id);
}

// Longer than any line lives; an error that is logged fails the start.
TEST_F(GameTest, AFrameThatTakesSecondsCostsNoConnection) {
  Launch();
  // Stops at the moment when the lobby has the connection data but the game isn't playing yet. The
  // scope is asked for first because it doesn't exist in the first frames.
  Player.WaitUntil(
      [] { return LobbyScope() && LobbyScope()->Resolve<Network::NetworkModel>().UserPeer.ConnectionData.has_value(); },
      "the way to the game server");
  Player.Frames(1);
  // Blocks the thread that runs the frames, so real time passes for the connection while the
  // client can't do anything between two frames.
  std::this_thread::sleep_for(std::chrono::seconds(4));
  WaitUntilPlaying();
}

TEST_F(Installation, AsksForTheTermsAndTheSignInOnce) {
  AsksQuestions = true;
  Launch();
  // Nobody accepts what the maker's logo still covers.
  const Engine::Object& accept = Player.Wait("license_agreement_dialog/OkButton");
  // Without this the loop below could end before its first turn and would have checked nothing.
  ASSERT_TRUE(Player.Shown("Splash"));
  for (; Player.Shown("Splash"); Player.Frames(1)) EXPECT_FALSE(Player.CanBePressed(accept));
  Player.Click("TermsButton");
  Player.Click("PrivacyButton");
  EXPECT_THAT(OpenedUrls, ElementsAre(EndsWith("/terms-of-service"), EndsWith("/privacy-policy")));
  // Going back must not count as consent: 90 frames later there is still no progress panel, and no
  // lobby has been created.
  Player.Back();
  Player.Frames(90);
  Look("Terms");
  EXPECT_FALSE(Player.Shown("EnableProgressPanel"));
  EXPECT_EQ(LobbyScope(), nullptr);
  Player.Click("license_agreement_dialog/OkButton");
  Player.Wait("EnableProgressPanel");

  Player.Wait("GuestButton");
  Look("SignIn");
  EXPECT_FALSE(Player.Shown("EnableProgressPanel"));
  Player.Click("GuestButton");
  Player.Wait("EnableProgressPanel");
  WaitUntilPlaying();

  Restart();  // would wait in vain at either question
}

TEST_F(Installation, SpeaksTheLanguageOfTheDeviceUntilOneIsChosen) {
  Engine::DeviceInfo::Current().Language = "de";
  Start();
  EXPECT_EQ(Engine::Localization::CurrentLanguage().Code, "de");
  // The device still says "de" at the restart, so "en" can come only from the stored choice.
  ChooseLanguage("en");
  Restart();
  EXPECT_EQ(Engine::Localization::CurrentLanguage().Code, "en");
}

TEST_F(Installation, TheBarRisesAndIsFullOnlyWhenTheBoardIsThere) {
  Launch();
  Player.Wait("LoadingScreen");
  std::vector<float> values;
  const LoadingScreenViewModel& screen = Get<LoadingScreenViewModel>();
  // The limit of 1000 values ends the test with a failure instead of a hang if the screen never
  // goes.
  for (; screen.IsShowed() && values.size() < 1000; Player.Frames(1)) {
    values.push_back(screen.Model().ProgressValue.Value());
    if (values.size() == 40) Look("Loading");
  }
  EXPECT_TRUE(std::ranges::is_sorted(values));
  // The last value taken while the screen was showing. The full bar comes with the frame that
  // hides it, which is why the text read afterwards is already "100%".
  EXPECT_LE(values.back(), 0.99f);
  EXPECT_EQ(Player.TextOf("ProgressText"), "100%");
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<PathState>());
}

TEST_F(Installation, TheBoardIsUncoveredOnceItIsReady) {
  Launch();
  // Returns the number of the frame in which the condition first held, so that two such moments
  // can be compared. The session's scope is checked first because the conditions resolve services
  // from it.
  const auto waitFor = [&](auto condition) {
    Player.WaitUntil([&] { return SessionScope() && condition(); }, "the board");
    return Engine::Time::Frame();
  };
  const std::int64_t ready =
      waitFor([&] { return Get<GameLoadingStateProvider>().GameLoadingState.Value() == GameLoadStateType::GameReady; });
  EXPECT_LT(waitFor([&] { return !Get<LoadingScreenViewModel>().IsShowed(); }) - ready, 20);
  EXPECT_EQ(Engine::Time::Scale(), 1);
}

TEST_F(Installation, KeepsTheQualityThatWasChosen) {
  const Engine::DeviceInfo device = Engine::DeviceInfo::Current();
  // The name of the renderer decides the first quality, here Medium with 30 frames a second. The
  // device is put back right after the start, since it is shared with the tests that follow.
  Engine::DeviceInfo::Current().GraphicsDevice = "llvmpipe (LLVM 15)";
  Start();
  Engine::DeviceInfo::Current() = device;
  EXPECT_EQ(Get<DeviceQualitySettingModel>().CurrentProfile().QualityTier, QualityTier::Medium);
  EXPECT_EQ(Engine::Time::TargetFrameRate(), 30);

  Get<DeviceQualitySettingModel>().SetQuality(QualityTier::UltraHigh);
  EXPECT_EQ(Engine::Time::TargetFrameRate(), 60);
  // Has to come after SetQuality, which sets the frame rate too, here to 60. The 45 is therefore a
  // choice that differs from the tier's own, and the restart must bring back both.
  Get<DeviceQualitySettingModel>().SetTargetFrameRate(TargetFrameRate::FPS_45);
  // Emptied so that a keyword found after the restart was set by the restart.
  Engine::Quality::Keywords.clear();
  Restart();
  EXPECT_EQ(Engine::Quality::Level, 4);
  EXPECT_THAT(Engine::Quality::Keywords, ElementsAre(DeviceQualityProfile::ReflectionShaderKeyword));
  EXPECT_EQ(Engine::Time::TargetFrameRate(), 45);
}

// Before the lobby, while it connects, while the session loads, and while the loading screen fades.
TEST_F(Installation, CanBeReloadedInTheMiddleOfItsStart) {
  Start();
  // The steps grow with the distance: 0 to 8 one by one, then 10, 12, 14, 16, 19, 22 and so on up
  // to 73. That makes 24 rounds, close together where the start changes quickly.
  for (int frames = 0; frames < 80; frames += 1 + frames / 8) {
    SCOPED_TRACE(frames);
    Get<ILobbyReloadController>().Reload();
    // The second request comes before a frame has run, so the first is still pending and the two
    // have to end in one sound start.
    Get<ILobbyReloadController>().Reload();
    Player.Frames(frames);
  }
  WaitUntilPlaying();
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<PathState>());
}

TEST_F(Installation, AFadeDoesNotOutlastAReload) {
  Start();
  // Taken before the reload and asked again after it, so this relies on the presenter belonging to
  // a scope that the reload leaves alone.
  const ScreenFaderUIPresenter& fader = Get<ScreenFaderUIPresenter>();
  const auto finish = [&](const Awaiter<>& fade) { Player.WaitUntil([&] { return fade.IsCompleted(); }, "the fade"); };
  finish(Get<IFixingBuilderFader>().FadeIn());
  EXPECT_TRUE(Player.Shown("ScreenFader"));
  finish(Get<IFixingBuilderFader>().FadeOut());
  EXPECT_FALSE(Player.Shown("ScreenFader"));

  // Nobody waits for this fade, and the reload comes before its first frame. The session that
  // would have faded out again is gone by then, so the reload itself has to uncover the screen.
  Framework::Forget(Get<IFixingBuilderFader>().FadeIn());
  Get<ILobbyReloadController>().Reload();
  WaitUntilPlaying();
  EXPECT_FALSE(Player.Shown("ScreenFader"));
  EXPECT_TRUE(fader.FadeIsComplete());
}

// Fades in and out are counted, and the screen is uncovered when as many have gone out as have
// come in. Here the count goes 1, 0, 1 while the first fade out is still running, then 2, 1 and 0.
TEST_F(Installation, TheScreenStaysCoveredUntilTheLastWayToTheRepairHasEnded) {
  Start();
  auto& fader = Get<IFixingBuilderFader>();
  const auto finish = [&](const Awaiter<>& fade) { Player.WaitUntil([&] { return fade.IsCompleted(); }, "the fade"); };
  finish(fader.FadeIn());
  const Awaiter<> first = fader.FadeOut();
  Player.Frames(2);
  ASSERT_FALSE(first.IsCompleted());
  finish(fader.FadeIn());
  // The fade out that was overtaken still has to complete, or whoever awaits it would wait for
  // good.
  finish(first);
  Player.Frames(2);
  EXPECT_TRUE(Player.Shown("ScreenFader"));

  const Awaiter<> another = fader.FadeIn();
  finish(another);
  finish(fader.FadeOut());
  EXPECT_TRUE(Player.Shown("ScreenFader"));
  finish(fader.FadeOut());
  EXPECT_FALSE(Player.Shown("ScreenFader"));
}

TEST_F(Installation, AFadeThatIsHiddenHoldsNobodyUp) {
  Start();
  auto& fader = Get<ScreenFaderUIPresenter>();
  fader.ShowView(false);
  fader.Fade(ScreenFaderUI::FadeType::DeathIn);
  Player.Frames(2);
  ASSERT_FALSE(fader.FadeIsComplete());
  // Hiding the view ends the fade at once, without a further frame; the frames that would have
  // finished it may never come to a hidden view.
  fader.HideView(false);
  EXPECT_TRUE(fader.FadeIsComplete());
}

TEST_F(Installation, FiftyReloadsLeaveNoMoreThanOne) {
  const auto reload = [&] {
    // This reference doesn't keep the scope alive: it turns false once the old session has been
    // destroyed, which is checked below.
    const Engine::Ref<Engine::Scope> before = SessionScope();
    Get<ILobbyReloadController>().Reload();
    WaitUntilPlaying();
    WaitForServer();
    // The last that a session loads, for it waits until the shop has answered.
    const StoreScreenNViewModel& store = Get<StoreScreenNViewModel>();
    Player.WaitUntil([&] { return !store.Offers.ProductItemViewModels.empty(); }, "the store to be filled");
    ASSERT_FALSE(before);
    // The stand-ins keep their latest thousand lines on purpose.
    Get<SdkJournal>().Calls.clear();
    Get<LocalCrashReporter>().Lines.clear();
  };
  // Counts what a leak would add to. The two folders under /proc hold one entry for each thread
  // and each open file of this process; the listing of the files also counts the one it opens
  // itself, equally each time.
  const auto holdings = [&] {
    std::size_t objects = 0;
    for (const auto& scene : Application->World().Scenes()) {
      for (const auto& root : scene->Roots()) root->ForTree([&](const Engine::Object&) { ++objects; });
    }
    const std::size_t threads = std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
    const std::size_t files = std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
    return std::map<std::string, std::size_t>{{"objects", objects},
                                              {"scenes", Application->World().Scenes().size()},
                                              {"load handles", Application->Assets().HoldCount()},
                                              {"threads", threads},
                                              {"open files", files}};
  };
  Start();
  // A thread for such work starts only when all others are busy. So keep them busy once, before they are counted.
  std::latch isAllGiven(1);
  for (int work = 0; work < 4; ++work) Framework::Forget(Engine::OnWorker([&] { isAllGiven.wait(); }));
  isAllGiven.count_down();
  reload();
  // The yardstick is taken after one reload, not after the start, so what the first reload sets up
  // once doesn't count as growth.
  const auto afterOne = holdings();
  constexpr int reloads = 49;
  // Unused when the address sanitizer is on. Otherwise the 49 reloads may add less than 49 * 1024
  // = 50176 bytes in all, about a kilobyte each.
  [[maybe_unused]] const std::size_t before = Engine::BytesInUse();
  for (int count = 0; count < reloads; ++count) reload();
#if !__has_feature(address_sanitizer)  // That also counts the nodes' blocks, which come and go.
  // Lists that have grown once stay so.
  EXPECT_LT(Engine::BytesInUse(), before + reloads * 1024);
#endif
  // The two ends of a web connection are closed by threads of their own, a little later.
  const auto hasMore = [&] {
    return std::ranges::any_of(holdings(), [&](const auto& held) { return held.second > afterOne.at(held.first); });
  };
  // Waits at least 20 seconds (2000 turns of 10 milliseconds) before giving up, and stops as soon
  // as no count is above the yardstick. Frames are run in between so that the client can finish
  // its part.
  for (int turn = 0; turn < 2000 && hasMore(); ++turn) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    Player.Frames(1);
  }
  for (const auto& [what, count] : holdings()) EXPECT_LE(count, afterOne.at(what)) << what;
}

TEST_F(Installation, AReloadClosesASceneThatWasStillLoading) {
  Start();
  const std::size_t scenes = Application->World().Scenes().size();
  const auto load = Get<SceneManager>().OpenScene(SceneDescriptions::GetPathSceneDescription(""));
  // Makes sure that the reload really catches the scene half loaded. The count was taken before
  // the load began, so a scene left behind would show as one more.
  ASSERT_FALSE(load.IsCompleted());
  Get<ILobbyReloadController>().Reload();
  WaitUntilPlaying();
  EXPECT_EQ(Application->World().Scenes().size(), scenes);
}

}  // namespace
}  // namespace Zendrik::Game
