// What the start brings along for later: dialogs, overlays, the intro, saved records.

#include "Engine/Interface/Text.h"
#include "Engine/Rendering/VideoPlayer.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Common/Saves/ClientSaveData.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Common/Texts/Casing.h"
#include "Zendrik.Scripts/Common/Texts/TextLines.h"
#include "Zendrik.Scripts/Features/FirstLaunch/IntroVideo.h"
#include "Zendrik.Scripts/Features/Hud/FeatureTutorialChecker.h"
#include "Zendrik.Scripts/Features/StoryLines/TutorialOverlays.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Session/Application/TextLists.h"
#include "Zendrik.Scripts/Session/Lobby/LoadContext.h"
#include "Zendrik.Scripts/Session/Lobby/StartStep.h"
#include "Zendrik.Scripts/Session/Social/SocialComponents.h"
#include "Zendrik.Scripts/Start/Dialogs/AsyncLoadComponent.h"
#include "Zendrik.Scripts/Start/Dialogs/SystemDialog.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;

TEST_F(Installation, TheIntroEndsByItselfByADoubleTapOrWhenItDoesNotCome) {
  enum class End { ByItself, ByDoubleTap, NeverComes };
  for (const End end : {End::ByItself, End::ByDoubleTap, End::NeverComes}) {
    SCOPED_TRACE(static_cast<int>(end));
    Restart();
    auto& intro = Get<IntroVideoViewModel>();
    const Awaiter<> ended = intro.WaitForEndOfVideo();
    intro.Show();
    auto& film = *Player.Wait("IntroVideo/Player").Find<Engine::VideoPlayer>();
    intro.Play();
    // A player that is switched off prepares nothing.
    film.SetEnabled(end != End::NeverComes);
    Player.Frames(30);
    ASSERT_FALSE(ended.IsCompleted());
    ASSERT_EQ(Player.Shown("IntroFilm") != nullptr, end != End::NeverComes);
    ASSERT_EQ(Player.Shown("music_film") != nullptr, end != End::NeverComes);
    if (end == End::ByDoubleTap) {
      // The first two taps lie 15 frames apart, too far for a double tap, so the check before the
      // third still finds the wait open. The third follows 3 frames after the second and completes
      // the pair, and the end is checked with no frame in between.
      for (const int pause : {15, 3, 0}) {
        ASSERT_FALSE(ended.IsCompleted());
        Player.Click("BackDoubleButton");
        Player.Frames(pause);
      }
      EXPECT_TRUE(ended.IsCompleted());
    }
    // After a double tap this returns at once; otherwise it waits for the film to run out, or for
    // the intro to give up on a film that never started.
    Player.WaitUntil([&] { return ended.IsCompleted(); }, "the end");
    Player.WaitUntilGone("IntroFilm");
    Player.Frames(60);
    EXPECT_FALSE(Player.Shown("music_film"));
  }
}

TEST_F(Installation, TheTutorialFramesWhatItPointsAt) {
  Start();
  EXPECT_FALSE(Get<FeatureTutorialChecker>().IsBlockedByStoryLine());
  Engine::Rectangle& dice = *Player.Wait("DiceButton").Rectangle();
  auto& frame = Get<TutorialFrameViewModel>();
  Get<TutorialFadeViewModel>().Show();
  frame.Show();
  Player.Wait("TutorialFrameOverlay");
  frame.SetMargin({40, 20});
  frame.SetTarget(&dice);
  const Engine::Rectangle& outline = *Player.Wait("TutorialFrameOverlay/MaskSprite").Rectangle();
  Player.Frames(2);
  Look("Tutorial");
  EXPECT_NEAR(outline.ScreenArea().Center().Y, dice.ScreenArea().Center().Y, 1);
  // The margin is the total for both sides, not for each: a target 200 wide gets an outline 240
  // wide. Widths are compared in the objects' own units, the centres above on the screen.
  EXPECT_NEAR(outline.Area().Size().X, dice.Area().Size().X + 40, 1);
}

TEST_F(Installation, TheLoadingScreenZoomsItsNearLayersAndNotTheSky) {
  AsksQuestions = true;
  Launch();
  const Engine::Object &sky = Player.Wait("LoadingScreen/Sky"), &ground = Player.Wait("LoadingScreen/Ground"),
                       &die = Player.Wait("LoadingScreen/Die");
  Player.Frames(120);
  const float zoom = sky.Parent()->Local().Scale.X;
  EXPECT_NEAR(zoom, 1.1f, 0.01f);
  // The zoom sits on the sky's parent, so the sky undoes it with the inverse: at 1.1 its own scale
  // is about 0.909, and the product is 1. The ground keeps a scale of 1 and so doesn't resist the
  // zoom.
  EXPECT_NEAR(sky.Local().Scale.X * zoom, 1, 1e-5f);
  EXPECT_EQ(ground.Local().Scale.X, 1);
  EXPECT_NEAR(ground.Local().Position.Y - sky.Local().Position.Y, -50, 1);
  EXPECT_NEAR(die.Local().Position.X, 390, 20);
}

TEST_F(Installation, ASystemMessageTellsHowItWasClosedAndMayComeBackWhileItGoes) {
  Start();
  AsyncLoadComponent<SystemMessageDialog> view(Get<AssetManagement::LoadModel>(), "system_message_dialog");
  const auto loaded = view.Get();
  Player.WaitUntil([&] { return loaded.IsCompleted(); }, "the dialog");
  SystemMessageDialog& dialog = *loaded.GetResult();
  dialog.SetText("Title", "Words", "Fine");
  // The first round closes the dialog with the back key and expects false. The second shows it
  // again with no wait for it to vanish, and confirms. The text set once above has to serve both
  // showings, while each showing gets an awaiter of its own, taken before Show.
  for (const bool confirms : {false, true}) {
    const Awaiter<bool> answer = dialog.OnSelect();
    dialog.Show();
    Player.Frames(20);
    EXPECT_EQ(Player.TextOf("system_message_dialog/Root"), "Title Words Fine");
    confirms ? Player.Click("ConfirmButton") : Player.Back();
    EXPECT_EQ(answer.GetResult(), confirms);
  }
  Player.WaitUntilGone("system_message_dialog/Root");
}

TEST_F(Installation, ADeveloperWhoChangesToOfflineLosesTheSavedFiles) {
  Start();
  LoadContext context;
  for (const char* choice : {"Online", "Online", "Offline"}) {
    // Checked at the start of each round: the file outlives both choices of Online and is still
    // there when Offline is chosen, so its absence below is the work of that last choice.
    EXPECT_TRUE(Application->Data().Has("GameSettings.json"));
    const auto step = RootScope()->Make<AsyncStartStep>(*Engine::ServiceClass::Find("DevelopSelectServerStep"));
    const Awaiter<> chosen = step->Execute(context, {});
    Player.Click(choice);
    EXPECT_TRUE(chosen.IsCompleted());
    Player.Frames(1);
  }
  // Reads the flag that Offline has set and puts it back at once, since a static would carry over
  // into tests run later in this process.
  EXPECT_TRUE(std::exchange(StaticOptions::IsOffline, false));
  EXPECT_FALSE(Application->Data().Has("GameSettings.json"));
}

TEST_F(Installation, ADeveloperWhoSkipsTheTutorialHasTheWholeDieAgainAfterAStep) {
  StartAt = "board+base";
  Start();
  LoadContext context;
  const auto step = RootScope()->Make<AsyncStartStep>(*Engine::ServiceClass::Find("DevelopSelectServerStep"));
  const Awaiter<> chosen = step->Execute(context, {});
  // SkipTutor has to come before Online, because the choice of a server completes the step.
  Player.Run("click SkipTutor\nclick Online\nframes 5");
  StaticOptions::TestEnvironment = false;
  Player.Run("click ShelterButton\nclick LeaveBaseButton\nwait DiceButton");
  WaitForServer();
  // Lowered on both sides, so that client and server still agree when the roll is made. One roll
  // then has to bring the limit from 1 back to 6.
  for (Shared::IUser* user : {&User(), &ServerUser()}) user->GetCounter("dice_roll_max").SetAmount(1);
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1);
  EXPECT_EQ(User().GetCounter("dice_roll_max").Amount(), 6);
}

struct Score {
  int Best = 1;
  static constexpr Framework::Members<&Score::Best> DeclareFields;
};
struct SavedScore final : ClientSaveData<Score> {
  std::string_view FileName() const override { return "Score.json"; }
  void OnLoadHandler(Score&) override { ++Loads; }
  int Loads = 0;
};

TEST_F(Installation, ASavedRecordKeepsItsValuesWhereItsFileIsOfNoUse) {
  Launch();
  SavedScore saved;
  saved.Load();
  saved.SaveData.Best = 7;
  saved.Save();
  saved.SaveData.Best = 2;
  // Memory says 2 and the file 7, so this load has to bring back 7. The two useless texts after it
  // must leave that value alone: of the four loads in this test two reach the handler, and one
  // error is reported.
  saved.Load();
  for (const char* text : {"null", "{broken"}) {
    Application->Data().Write("Score.json", text);
    saved.Load();
  }
  EXPECT_EQ(saved.SaveData.Best, 7);
  EXPECT_EQ(saved.Loads, 2);
  EXPECT_THAT(std::exchange(Player.Errors, {}), ElementsAre(testing::HasSubstr("Score failed")));
}

TEST_F(Installation, ABlobIsThereOnceLoadedAndTheTestLoginIsWhoeverIsNamed) {
  Launch();
  Player.Wait("LoadingScreen");
  BytesAsset blob("BotNames");
  const Awaiter<> loaded = blob.Load();
  Player.WaitUntil([&] { return loaded.IsCompleted(); }, "the file");
  EXPECT_EQ(std::string(blob.Bytes().begin(), blob.Bytes().end()),
            Engine::ReadWholeFile("Content/Settings/BotNames.txt"));

  TestSocialComponent login;
  EXPECT_FALSE(login.AuthorizationExists());
  // The id belongs to the class, so a component made before it was set sees it too.
  TestSocialComponent::SetLoginId("tester");
  EXPECT_TRUE(login.AuthorizationExists());
  EXPECT_EQ(login.LogIn().GetResult().AsRight().SocialUserId, "tester");
}

TEST_F(Installation, TheListsOfBotsAreThereOnceLoaded) {
  // One entry becomes two equal ones, so the list holds a duplicate when it is loaded.
  ChangeContent("Settings/BotAvatars.txt", "bot_avatar_0", "zed\nzed");
  Launch();
  Player.Wait("LoadingScreen");
  auto& names = Get<ClientBotNamesProvider>();
  auto& avatars = Get<ClientBotAvatarsProvider>();
  EXPECT_THROW(names.GetRandom(), Framework::InvalidOperationError);
  names.Load();
  const Awaiter<> loaded = avatars.Load();
  Player.WaitUntil([&] { return loaded.IsCompleted() && !names.GetAll().empty(); }, "the lists");
  EXPECT_THAT(names.GetAll(), testing::Contains(names.GetRandom()));
  EXPECT_TRUE(avatars.Contains("zed"));
  EXPECT_FALSE(avatars.Contains("bot_avatar_0"));
}

TEST(Texts, ListsAndNamesAreTakenApart) {
  EXPECT_THAT(EntriesOf("Alice\r\n \r\n Bob \nEve"), ElementsAre("Alice", "Bob", "Eve"));
  // A run of capitals counts as one word, but its last capital goes to the lower-case letters that
  // follow: XMLParser splits before the P, and ABC not at all.
  for (const auto& [camel, snake] :
       {std::pair{"camelCase", "camel_case"}, {"XMLParser", "xml_parser"}, {"ABC", "abc"}}) {
    EXPECT_EQ(CamelToSnakeCase(camel), snake);
  }
  // Underscores vanish together with the empty parts around them, and a part in capitals keeps
  // them: MY_ID becomes MYID, and _x becomes X.
  for (const auto& [snake, camel] :
       {std::pair{"snake_case", "SnakeCase"}, {"MY_ID", "MYID"}, {"_x", "X"}, {"my_iPad", "Myipad"}, {"_", ""}}) {
    EXPECT_EQ(SnakeToCamelCase(snake), camel);
  }
  EXPECT_EQ(LowerFirstLetter("XMLParser"), "xMLParser");
  EXPECT_EQ(LowerFirstLetter(""), "");
}

}  // namespace
}  // namespace Zendrik::Game
