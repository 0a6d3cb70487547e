// Every story of the game's own, disturbed at each of its commands. That takes too long under the sanitizers, so it is
// a program of the optimised client. --gtest_random_seed=N disturbs them at other moments.
#include <fmt/format.h>

#include <map>
#include <random>

#include "Engine/Application/Screen.h"
#include "Engine/Input/EventSystem.h"
#include "Engine/Interface/Rectangle.h"
#include "LocalGame/GameConfiguration.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Zendrik.Scripts/Features/StoryLines/Bubble.h"
#include "Zendrik.Scripts/Features/StoryLines/Tests/StoryTest.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

struct Stretch {
  std::string From;  // a start point
  std::string Last;  // the step that ends it

  friend void PrintTo(const Stretch& stretch, std::ostream* out) { *out << stretch.From << " to " << stretch.Last; }
};

std::vector<Stretch> AllStretches() {
  std::vector<Stretch> stretches{{"", "tutor_step_3"},
                                 {"tutor_step_4", "tutor_step_8"},
                                 {"tutor_step_10", "tutor_step_30"},
                                 {"tutor_step_40", "tutor_step_55"},
                                 {"tutor_step_60", "tutor_step_65"},
                                 {"main_1", "main_1"},
                                 {"main_2", "main_3"}};
  const std::unique_ptr<Shared::Metadata> metadata = LocalGame::LoadConfiguration();
  for (std::string line; const Shared::StoryLineStepDescription& step : metadata->StoryLineSteps) {
    if (step.StoryLine == "tutorial" || step.StoryLine == "main") continue;
    if (std::exchange(line, step.StoryLine) != step.StoryLine) stretches.push_back({step.Id(), ""});
    stretches.back().Last = step.Id();
  }
  return stretches;
}

int Seed() {
  return GTEST_FLAG_GET(random_seed);
}

// Somebody new, to whom it is told.
class Listener : Engine::TemporaryFolder, public SteppedGame {
 public:
  explicit Listener(const Stretch& stretch)
      : SteppedGame(static_cast<const TemporaryFolder&>(*this)), Commands(*this), _stretch(stretch) {
    Play.AlsoServe = [this, watch = Play.AlsoServe] {
      watch();
      HearServer();
    };
    if (stretch.From != "sets_1") StartAt = stretch.From;
    Start();
    if (stretch.From == "main_2") FinishFarm();
    if (stretch.From == "sets_1") CompleteSet();
  }
  ~Listener() { Quit(); }

  CommandWatch Commands;

  bool IsOver() const { return User().GetStoryLineStep(_stretch.Last).Value() && !IsTelling(*this); }
  void PlayOn(const std::function<bool()>& isThere) {
    const auto isDone = [&] { return isThere() || IsOver(); };
    // The bot enters no base by itself while it is calm. A lesson on the board may lead there.
    const auto isOutside = [&] {
      const Engine::Object* const way = Engine::Player::Shown("ShelterButton");
      return _stretch.From.starts_with("main") && Get<GameStateMachineModel>().IsIn<PathState>() && way &&
             Engine::Player::CanBePressed(*way) && !IsTelling(*this);
    };
    for (int visits = 0; visits < 5 && !isDone(); ++visits) {
      if (isOutside()) EnterBase(*this);
      PlayCalmly(*this, [&] { return isDone() || isOutside(); }, 30);
    }
  }

  // Closes the game. Whoever opens it again does so at once, or days later, or presses what is there before the guide
  // has said a word.
  void ComeBack(std::mt19937& random) {
    Quit();
    if (random() % 3 == 0) Play.Pass(std::chrono::hours(random() % 240));
    if (random() % 2 == 0) return Start();
    Launch();
    const char* const buttons[] = {"DiceButton", "DiceButton", "ShelterButton", "FlaggedGlobalMapButton", "BetButton"};
    const char* const button = buttons[random() % std::size(buttons)];
    for (int frame = 0; frame < Player.FramesOf(8); ++frame) {
      Player.Frames(1);
      const Engine::Object* const shown = Engine::Player::Shown(button);
      if (!shown || !Engine::Player::CanBePressed(*shown)) continue;
      Player.ClickAt(*Engine::Player::PlaceOf(*shown), 0);
      break;
    }
    WaitUntilPlaying();
  }

  void ExpectGoodEnd() {
    ASSERT_TRUE(IsOver());
    ExpectEqualStates(*this);
    EXPECT_EQ(_payments[_stretch.Last], 1);
    for (const auto& [step, count] : _payments) EXPECT_EQ(count, 1) << step;
    Bot(*this, {.Restarts = false}).Play(2);
    Player.Frames(10);  // a bubble may just be fading
    ExpectNothingOfStoryLeft();
    EXPECT_THAT(Player.Errors, testing::Each(testing::HasSubstr("Network error received")));
  }

 private:
  // Whose state is made anew at each sign-in.
  void HearServer() {
    if (Play.Services.Room.Online().empty() || std::exchange(_serverUser, &ServerUser()) == &ServerUser()) return;
    _heard.clear();
    for (auto&& [description, line] : ServerUser().StoryLines())
      _heard.push_back(line.OnStepCompleted.Listen(Framework::On<&Listener::OnStepCompleted>(this)));
  }
  void OnStepCompleted(const Shared::StoryLineStepDescription& step) { ++_payments[step.Id()]; }

  // But for its last piece, with which the step begins.
  void FinishFarm() {
    BuildUpTo(*this, "base_1_3_4");
    Quit();
    ServerUser().GetStoryLine("main").Step.SetValue(nullptr);
    ServerUser().GetCounter("supply").Add(3000);
    Start();
  }
  void CompleteSet() {
    Quit();
    ServerUser().GetCounter("inventory_open").SetAmount(1);
    ServerUser().GetCounter("supply").SetAmount(750);  // its price
    Start();
    Player.Run("click OpenInventoryButton\nwait InventoryScreen\nframes 30");
    for (const std::string card : {"HatCard", "TorsoCard", "LegsCard", "BootsCard"})
      Player.Run("pressing " + card + "/Body\nuntil " + card + "/Requirement");
    Player.Run("pressing BackpackCard/Body\nuntil StoryBubble/WaitClick");
  }

  const Stretch _stretch;
  std::map<std::string, int> _payments;  // by step, as the server has made them
  const Shared::IUser* _serverUser = nullptr;
  std::vector<Framework::Subscription> _heard;
};

struct Story : testing::TestWithParam<Stretch> {};

TEST_P(Story, OutlastsARestartAtEachCommand) {
  std::mt19937 random(Seed());
  int restarts = 0;
  for (int command = 1;; ++command, ++restarts) {
    Listener listener(GetParam());
    // The bot looks up at other frames each time.
    listener.Player.Frames(random() % 6);
    listener.PlayOn([&] { return listener.Commands.Count >= command; });
    if (listener.Commands.Count < command) break;
    command = listener.Commands.Count;
    SCOPED_TRACE(fmt::format("command {}: {}", command, listener.Commands.Latest));
    listener.Player.Frames(random() % 6);

    listener.ComeBack(random);
    listener.PlayOn([] { return false; });
    listener.ExpectGoodEnd();
    if (HasFailure()) return;
  }
  EXPECT_GT(restarts, 1);
}

TEST_P(Story, OutlastsACutLineAtEachCommand) {
  Listener listener(GetParam());
  listener.Player.ExpectsErrors = true;
  int cuts = 0;
  listener.PlayOn([&] {
    if (std::exchange(listener.Commands.Count, 0) > 0 && ++cuts) listener.Play.Services.Game.Cut();
    return false;
  });
  EXPECT_GT(cuts, 1);
  listener.ExpectGoodEnd();
}

// Who drums on the glass and presses the back key at each command, and closes the game when they like.
TEST_P(Story, LetsAnImpatientPlayerThrough) {
  std::mt19937 random(Seed());
  Listener listener(GetParam());
  Bot bot(listener, {.Seed = static_cast<unsigned>(Seed()), .HasUnevenFrames = true});
  bot.StopAt([&] {
    if (std::exchange(listener.Commands.Count, 0) > 0) {
      const Engine::Vector2 screen = Engine::Screen::Extent();
      for (int taps = 0; taps < 6; ++taps)
        listener.Player.ClickAt({screen.X * (random() % 100) / 100, screen.Y * (random() % 100) / 100});
      listener.Player.Back();
    }
    return listener.IsOver() || bot.EventCounts()["Roll"] > 60;
  });
  listener.ExpectGoodEnd();
}

// What lies under it must not answer: a price, for one.
TEST_P(Story, TakesEveryTapOnItsBubble) {
  Listener listener(GetParam());
  const auto& speech = listener.Get<StoryLineBubbleViewModel>();
  int bubbles = 0;
  std::string words;
  listener.PlayOn([&] {
    const Engine::Object* const bubble = Engine::Player::Shown("StoryBubble/Animation");
    if (!bubble || words == listener.Player.TextOf("StoryBubble") || !Engine::Player::PlaceOf(*bubble)) return false;
    words = listener.Player.TextOf("StoryBubble");
    ++bubbles;
    listener.Player.Frames(15);
    const Engine::Rect area = bubble->Rectangle()->ScreenArea();
    constexpr int side = 20;
    // Once it fades, touches are for what lies under it.
    for (int i = 0; i < side * side && speech.IsShowed(); ++i) {
      const Engine::Vector2 part{(0.5f + static_cast<float>(i % side)) / side,
                                 (0.5f + static_cast<float>(i / side)) / side};
      const Engine::Object* const hit = Engine::EventSystem::HitAt(area.At(part));
      EXPECT_TRUE(!hit || hit->IsInside(*bubble)) << words << ": " << hit->Name() << " answers";
      if (HasFailure()) return true;
    }
    return false;
  });
  EXPECT_GT(bubbles, 0);
}

INSTANTIATE_TEST_SUITE_P(All, Story, testing::ValuesIn(AllStretches()),
                         [](const auto& stretch) { return stretch.param.Last; });

struct NewPlayer : GameTest, testing::WithParamInterface<int> {};

TEST_P(NewPlayer, MeetsEveryFeatureAndLessonIn200Rolls) {
  StartAt = "";
  Bot bot(*this, {.Seed = static_cast<unsigned>(GetParam() + Seed()), .HasUnevenFrames = GetParam() % 2 == 1});
  // The last lesson is due after 150, and may have to wait for ten minutes, until the next tournament.
  bot.Play(200);
  bot.PlayUntil([&] { return !IsTelling(*this); });
  for (const auto& step : User().Metadata().StoryLineSteps) {
    // That of the bases is only for whoever turns back before the second one.
    if (step.StoryLine != "main" && step.StoryLine != "bases")
      EXPECT_TRUE(User().GetStoryLineStep(step.Id()).Value()) << step.Id();
  }
  for (const auto& counter : User().Metadata().Counters) {
    if (counter.Id().ends_with("_open")) EXPECT_EQ(User().GetCounter(counter.Id()).Amount(), 1) << counter.Id();
  }
  std::cout << bot.EventCounts().ToString();
}

INSTANTIATE_TEST_SUITE_P(Seeds, NewPlayer, testing::Values(1, 2, 3));

}  // namespace
}  // namespace Zendrik::Game
