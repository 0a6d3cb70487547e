// Tries the screen of every row. With SCREENS=Gift only those whose class or template has that in its name, and with
// SCREEN_PICTURES=FOLDER it writes a picture of each; tools/screens does both.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>

#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Animation/Animation.h"
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localize.h"
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/ScreenTests/Inspection.h"
#include "Zendrik.Scripts/ScreenTests/Subject.h"

namespace Zendrik::Game {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

// Whatever comes in or goes out is at rest after so many frames.
constexpr int FramesToSettle = 45;

std::string Setting(const char* name) {
  const char* const value = std::getenv(name);
  return value ? value : "";
}

class EveryScreen : public testing::Test {
 protected:
  // What a screen could leave behind.
  std::string Holdings() {
    const ScreenContext& context = ScreenContext::Current();
    std::size_t objects = 0;
    context.Layers().Owner().ForTree([&](const Engine::Object&) { ++objects; });
    return fmt::format("{} objects, {} load handles, {}", objects, Engine::Assets::Current().HoldCount(), Claims());
  }
  std::string Claims() {
    const ScreenContext& context = ScreenContext::Current();
    const auto& blur = Game.Session().Resolve<BlurController>();
    return fmt::format("{} back handlers, {} blur demands, {} blockers of widgets, {} of popups",
                       context.BackButton.Handlers().size(), blur.DemandCount(),
                       blur.Feedback().GlobalWidgetsFlag.Count(), context.Popups.GetBlockersList().size());
  }

  void Try(const ScreenRow& row, Subject& screen) {
    Engine::Player& player = Game.Player();
    const auto isShown = [&] { return screen.View() && screen.View()->IsActiveInScene(); };
    screen.Hide();
    screen.Release();
    player.Frames(FramesToSettle);
    const std::string claimsBefore = Claims();

    std::string afterFirstRound;
    for (int round = 0; round < 3; ++round) {
      screen.Show();
      player.WaitUntil(isShown, "it to be shown");
      player.Frames(FramesToSettle);
      // A message may have gone by itself.
      if (round == 0 && isShown()) {
        EXPECT_THAT(Inspect(*screen.View()), IsEmpty());
      }
      if (round == 0 && Camera) Camera->Take().SaveAsPng(Pictures / (row.Class + "." + row.Template + ".png"));
      screen.Hide();
      player.WaitUntil([&] { return !isShown(); }, "it to be hidden");
      screen.Release();
      player.Frames(FramesToSettle);
      if (round == 0) afterFirstRound = Holdings();
    }
    EXPECT_EQ(Holdings(), afterFirstRound);

    screen.BeginToShow();
    screen.Hide();
    screen.Release();
    player.Frames(FramesToSettle);
    EXPECT_EQ(screen.View(), nullptr);
    EXPECT_EQ(Claims(), claimsBefore);
  }

  void ForRows(const std::function<void(const ScreenRow&, Subject&)>& step) {
    const ScreenStorage& storage = ScreenContext::Current().Rows;
    const std::string wanted = Setting("SCREENS");
    int found = 0;
    for (const auto* rows : {&storage.Primary(), &storage.Rows()}) {
      for (const ScreenRow* row : *rows) {
        if ((row->Class + " " + row->Template).find(wanted) == std::string::npos) continue;
        SCOPED_TRACE(row->Class + " " + row->Template);
        ++found;
        std::unique_ptr<Subject> screen;
        try {
          screen = Subject::Of(*row, Game);
          if (screen) step(*row, *screen);
        } catch (const std::exception& error) {
          ADD_FAILURE() << error.what();
          // It is not to cover the next one.
          if (screen) Engine::Guard([&] { screen->Hide(), screen->Release(); });
        }
        EXPECT_THAT(std::exchange(Game.Player().Errors, {}), IsEmpty());
      }
    }
    EXPECT_GT(found, 0) << "No row has \"" << wanted << "\" in it";
  }

  Stage Game;
  std::filesystem::path Pictures = Setting("SCREEN_PICTURES");
  std::optional<Engine::Photographer> Camera;
};

TEST_F(EveryScreen, IsShownAndClosedThreeTimesAndLeavesNothingBehind) {
  if (!Pictures.empty()) {
    std::filesystem::create_directories(Pictures);
    Camera.emplace();
  }
  ForRows([&](const ScreenRow& row, Subject& screen) {
    if (!row.AudioContainerKey.empty()) {
      EXPECT_TRUE(dynamic_cast<DialogAudioDescriptionSo*>(Engine::Assets::Current().LoadForGood(row.AudioContainerKey)))
          << "There are no sounds \"" << row.AudioContainerKey << "\"";
    }
    Try(row, screen);
  });
}

TEST_F(EveryScreen, CanBeDisposedWhileItLoads) {
  int caughtLoading = 0;
  ForRows([&](const ScreenRow& row, Subject& screen) {
    screen.Hide();
    screen.Release();
    Game.Player().Frames(2);
    const std::string claimsBefore = Claims();
    screen.BeginToShow();
    // A template that the running game holds is there at once.
    caughtLoading += !Engine::Assets::Current().Load<Engine::Object>(row.Template).IsDone();
    screen.Dispose();
    Game.Player().Frames(FramesToSettle);
    EXPECT_EQ(screen.View(), nullptr);
    EXPECT_EQ(Claims(), claimsBefore);
  });
  EXPECT_TRUE(caughtLoading > 0 || !Setting("SCREENS").empty());
}

TEST_F(EveryScreen, TheHudKeepsClearOfANotch) {
  const Engine::Object& layers = ScreenContext::Current().Layers().Owner();
  const auto areaOf = [&](const char* name) { return Engine::Ref(layers.FindChild(name))->Rectangle()->ScreenArea(); };
  const char *const top = "GameLayer/TopPanel/Content/SupplyPill", *const bottom =
                                                                       "GameLayer/BottomPanel/Content/EnergyPanel";
  Game.Player().Frames(FramesToSettle);
  const float topBefore = areaOf(top).Max.Y, bottomBefore = areaOf(bottom).Min.Y;
  Engine::Screen::Unsafe = {.Left = 0, .Bottom = 60, .Right = 0, .Top = 120};
  Game.Player().Frames(2);
  Engine::Screen::Unsafe = {};
  EXPECT_NEAR(areaOf(top).Max.Y, topBefore - 120, 1);
  EXPECT_NEAR(areaOf(bottom).Min.Y, bottomBefore + 60, 1);
}

TEST_F(EveryScreen, TheInspectionFindsWhatIsWrong) {
  Engine::Object& view = Game.Parent().AddChild("View");
  const auto add = [&](const char* name, const char* place) -> Engine::Object& {
    Engine::Object& part = view.AddChild(name);
    Engine::Rectangle::Of(part).SetPlace(place);
    return part;
  };
  add("Covered", "200x100").Add<Engine::Button>();
  add("Cover", "200x100").Add<Engine::Button>();
  add("Long", "top 60x20").Add<Engine::Text>().SetText("Far more words than there is room for");
  Engine::Object& hidden = add("Hidden", "bottom 60x20");
  hidden.SetActive(false);
  hidden.Add<Engine::Text>();
  hidden.Add<Engine::Localize>().SetTerm("no_such_term");
  Engine::AnimationClip clip;
  clip.Events.emplace_back().Method = "Explode";
  hidden.Add<Engine::Animation>().AddClip(clip, "Show");
  Game.Player().Frames(2);
  EXPECT_THAT(Inspect(view), testing::ElementsAre(HasSubstr("Covered is out of"), HasSubstr("Long is cut off"),
                                                  HasSubstr("no_such_term"), HasSubstr("Explode")));
}

}  // namespace
}  // namespace Zendrik::Game
