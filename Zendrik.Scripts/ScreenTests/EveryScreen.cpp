// Tries the screen of every row. With SCREENS=Gift only those whose class or template has that in its name, and with
// SCREEN_PICTURES=FOLDER it writes a picture of each in each language; tools/screens does both.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <nlohmann/json.hpp>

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

// An unset variable reads as the empty string, since a std::string must not be made from null.
// Both callers build on that: an empty SCREENS is found in every name, so all rows run, and an
// empty SCREEN_PICTURES leaves the camera off.
std::string Setting(const char* name) {
  const char* const value = std::getenv(name);
  return value ? value : "";
}

class EveryScreen : public testing::Test {
 protected:
  // What a screen could leave behind.
  std::string Holdings() {
    // Every object below the owner of the layers is counted, inactive ones too if the walk reaches
    // them. The result is a text and not a number, so a failed comparison of two Holdings tells
    // which count has changed.
    const ScreenContext& context = ScreenContext::Current();
    std::size_t objects = 0;
    context.Layers().Owner().ForTree([&](const Engine::Object&) { ++objects; });
    return fmt::format("{} objects, {} load handles, {}", objects, Engine::Assets::Current().HoldCount(), Claims());
  }
  // These are the counts that must be back at once when a screen goes, even one that was stopped
  // while it loaded. Objects and load handles are left to Holdings, which is compared only between
  // finished rounds.
  std::string Claims() {
    const ScreenContext& context = ScreenContext::Current();
    const auto& blur = Game.Session().Resolve<BlurController>();
    return fmt::format("{} back handlers, {} blur demands, {} blockers of widgets, {} of popups",
                       context.BackButton.Handlers().size(), blur.DemandCount(),
                       blur.Feedback().GlobalWidgetsFlag.Count(), context.Popups.GetBlockersList().size());
  }

  // At rest; of a message that goes by itself, at its best moment.
  void Look(const ScreenRow& row, const Subject& screen) {
    // Looks at frames 0, 5, 10 and so on up to 40, and stops early if the screen goes away by
    // itself. On a tie the later look is kept. The best look needs a screen that is shown on
    // entry, or there is none to fall back on; ShowAndClose waits for that first.
    const Engine::Language& language = Engine::Localization::CurrentLanguage();
    std::optional<std::vector<std::string>> best;
    for (int frames = 0; frames < FramesToSettle && IsShown(screen); frames += 5) {
      const std::vector<std::string> problems = Inspect(*screen.View());
      if (!best || problems.size() <= best->size()) best = problems;
      Game.Player().Frames(5);
    }
    // A screen that is still there is judged as it is now, at rest, so faults seen only while it
    // came in are forgiven. One that has gone is judged by its best look.
    EXPECT_THAT(IsShown(screen) ? Inspect(*screen.View()) : best.value(), IsEmpty()) << "in " << language.Name;
    // English pictures carry no code: "GiftViewModel.Gift.png" beside "GiftViewModel.Gift.de.png".
    const std::string ending = language.Code == "en" ? ".png" : "." + language.Code + ".png";
    if (Camera) Camera->Take().SaveAsPng(Pictures / (row.Class + "." + row.Template + ending));
  }

  // False where it has no such way out.
  bool TryCloseButton(const Subject& screen) {
    // "CloseButton" is tried only if no part named "Close" can be pressed. Among several parts of
    // one name the last in the walk wins, since each overwrites the place.
    for (const char* name : {"Close", "CloseButton"}) {
      std::optional<Engine::Vector2> place;
      Engine::Player::ForEachShown(*screen.View(), [&](const Engine::Object& part) {
        if (part.Name() == name && Engine::Player::CanBePressed(part)) place = Engine::Player::PlaceOf(part);
      });
      // True means only that the click was made. The caller has to wait for the screen to go.
      if (place) return Game.Player().ClickAt(*place), true;
    }
    return false;
  }

  // It is closed by its owner, then by its button, then by the back key. The second round is in German.
  void ShowAndClose(const ScreenRow& row, Subject& screen) {
    Engine::Player& player = Game.Player();
    const auto isHidden = [&] { return !IsShown(screen); };
    std::string afterFirstRound;
    for (int round = 0; round < 3; ++round) {
      // Counted before the show, so that the last round can tell whether this screen has added a
      // handler of its own. Without one the back key would go to something else, or to nobody.
      const std::size_t backHandlers = ScreenContext::Current().BackButton.Handlers().size();
      ASSERT_TRUE(Engine::Localization::SetLanguage(round == 1 ? "de" : "en"));
      screen.Show();
      player.WaitUntil([&] { return IsShown(screen); }, "it to be shown");
      // The third round is in English again, so there is nothing new to inspect. It still lets the
      // frames pass, so that the back key meets a screen at rest.
      round < 2 ? Look(row, screen) : player.Frames(FramesToSettle);
      // Asked again, since a message may have gone by itself during the look.
      if (IsShown(screen) && screen.ClosesItself()) {
        if (round == 1 && TryCloseButton(screen)) player.WaitUntil(isHidden, "its button to close it");
        if (round == 2 && ScreenContext::Current().BackButton.Handlers().size() > backHandlers &&
            screen.HeedsBackKey()) {
          player.Back();
          player.WaitUntil(isHidden, "the back key to close it");
        }
      }
      // Runs in every round, also after the button or the back key has closed the screen, so
      // Release always follows a screen that is hidden.
      screen.Hide();
      player.WaitUntil(isHidden, "it to be hidden");
      screen.Release();
      player.Frames(FramesToSettle);
      if (round == 0) afterFirstRound = Holdings();
    }
    // The first round is the measure, not the state before it: what a first show loads and keeps
    // is allowed, but nothing may grow in the two rounds after it.
    EXPECT_EQ(Holdings(), afterFirstRound);
  }

  // The view is null while nothing is loaded, hence the check before its state is asked.
  static bool IsShown(const Subject& screen) { return screen.View() && screen.View()->IsActiveInScene(); }

  // Each test gets a fixture of its own, and so a fresh stage. The camera is declared after it and
  // is therefore destroyed before it.
  Stage Game;
  std::filesystem::path Pictures = Setting("SCREEN_PICTURES");
  std::optional<Engine::Photographer> Camera;
};

// "Class.Template", read from the files, since cases are listed before any game runs.
std::vector<std::string> NamesOfRows() {
  std::vector<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator("Content/Screens")) {
    // The last two flags let a broken file throw and allow comments in the files. A file without
    // "ScreenRows" yields null here, which has no elements to loop over, so it adds no rows.
    const auto lists = nlohmann::json::parse(Engine::ReadWholeFile(file.path()), nullptr, true, true)["ScreenRows"];
    for (const auto& rows : lists) {
      for (const auto& row : rows) {
        // A row is either a list, ["GiftViewModel", "Gift"], or an object with "Class" and
        // "Template". Both give "GiftViewModel.Gift". Without a template the dot stays,
        // "GiftViewModel.", just as Row() joins the two when it looks the row up.
        const bool isList = row.is_array();
        const std::string type = isList ? row[0] : row["Class"];
        const std::string view = isList ? (row.size() > 1 ? row[1].get<std::string>() : "") : row.value("Template", "");
        if ((type + "." + view).find(Setting("SCREENS")) != std::string::npos) names.push_back(type + "." + view);
      }
    }
  }
  // A directory is listed in no particular order; sorting keeps the order of the cases the same
  // from run to run.
  std::ranges::sort(names);
  return names;
}

class EveryRow : public EveryScreen, public testing::WithParamInterface<std::string> {
 protected:
  // Finds the row in the running game by the joined name that NamesOfRows took from the files. The
  // primary rows are searched first and win if both lists have the name. A name that only the
  // files know throws, so a row that the game skipped fails its test.
  const ScreenRow& Row() const {
    const ScreenStorage& storage = ScreenContext::Current().Rows;
    for (const auto* rows : {&storage.Primary(), &storage.Rows()}) {
      for (const ScreenRow* row : *rows) {
        if (row->Class + "." + row->Template == GetParam()) return *row;
      }
    }
    throw Framework::Error("The game has not read this row.");
  }
  // Runs after the body even if an assertion has ended it early, so errors gathered during the
  // whole test are reported with it.
  void TearDown() override { EXPECT_THAT(Game.Player().Errors, IsEmpty()); }
};

// First the screen is put away to get a clean measure of its claims, then it goes through the
// three full rounds, and at last it is interrupted twice while loading. Disposal comes last
// because the screen can't be used after it.
TEST_P(EveryRow, IsShownAndClosedAndLeavesNothingBehind) {
  if (!Pictures.empty()) {
    std::filesystem::create_directories(Pictures);
    Camera.emplace();
  }
  const ScreenRow& row = Row();
  // Casting null gives null, so a missing asset and one of another type fail alike. The test goes
  // on either way.
  EXPECT_TRUE(dynamic_cast<DialogAudioDescriptionSo*>(Engine::Assets::Current().LoadForGood(row.AudioContainerKey)))
      << "There are no sounds \"" << row.AudioContainerKey << "\"";
  const std::unique_ptr<Subject> screen = Subject::Of(row, Game);
  // A row without a subject is done here, with only its sounds checked.
  if (!screen) return;
  const auto putAway = [&] {
    screen->Hide();
    screen->Release();
    Game.Player().Frames(FramesToSettle);
  };
  // Whatever the screen holds when it is handed over must be let go before the claims are counted,
  // or the later comparisons would start too high.
  putAway();
  const std::string claimsBefore = Claims();
  ShowAndClose(row, *screen);

  // Both while it loads.
  for (const bool isDisposed : {false, true}) {
    // No frame passes between this and the Hide or Dispose that follows, which is what catches the
    // screen halfway. After a disposal only frames are stepped, since putAway would call the
    // disposed screen again. Either way no view may turn up late.
    screen->BeginToShow();
    if (isDisposed) screen->Dispose();
    isDisposed ? Game.Player().Frames(FramesToSettle) : putAway();
    EXPECT_EQ(screen->View(), nullptr);
    EXPECT_EQ(Claims(), claimsBefore);
  }
}

// GoogleTest allows only letters, digits and underscores in a name, so "GiftViewModel.Gift"
// becomes "GiftViewModel_Gift". It also refuses equal names, so two rows must differ in more than
// their punctuation. The letter is unsigned because std::isalnum is undefined for negative values.
INSTANTIATE_TEST_SUITE_P(, EveryRow, testing::ValuesIn(NamesOfRows()), [](const auto& row) {
  std::string name = row.param;
  std::ranges::replace_if(name, [](unsigned char letter) { return !std::isalnum(letter); }, '_');
  return name;
});

// Measures the edges of some parts, puts an unsafe margin of 120 at the top and 60 at the bottom,
// and measures again. Y grows upwards, so an upper edge at 1900 has to come down to 1780 and a
// lower one at 40 has to rise to 100, give or take 1.
TEST_F(EveryScreen, TheHudAndWholeScreenWindowsKeepClearOfANotch) {
  const Engine::Object& layers = ScreenContext::Current().Layers().Owner();
  const auto areaOf = [&](const char* name) { return Engine::Ref(layers.FindChild(name))->Rectangle()->ScreenArea(); };
  Forget(Engine::Assets::Current().Instantiate("Page", &Game.Parent()));
  const std::vector<const char*> high{"GameLayer/TopPanel/Content/SupplyPill", "ForeLayer/Parent/Page/Window/Close"};
  const char* const low = "GameLayer/BottomPanel/Content/EnergyPanel";
  Game.Player().Frames(FramesToSettle);
  std::vector<float> before;
  for (const char* name : high) before.push_back(areaOf(name).Max.Y);
  const float lowBefore = areaOf(low).Min.Y;
  Engine::Screen::Unsafe = {.Left = 0, .Bottom = 60, .Right = 0, .Top = 120};
  Game.Player().Frames(2);
  // The margin is shared by the whole process, so it is taken back before any check can fail. No
  // frame runs from here on, and the checks rely on the areas still being those laid out with the
  // notch.
  Engine::Screen::Unsafe = {};
  for (std::size_t i = 0; i < high.size(); ++i) EXPECT_NEAR(areaOf(high[i]).Max.Y, before[i] - 120, 1) << high[i];
  EXPECT_NEAR(areaOf(low).Min.Y, lowBefore + 60, 1);
}

// Builds a view with one fault of each of five kinds and expects exactly these, in the order of
// the walk. A new check in Inspect that also strikes one of these parts will break the list.
TEST_F(EveryScreen, TheInspectionFindsWhatIsWrong) {
  Engine::Object& view = Game.Parent().AddChild("View");
  const auto add = [&](const char* name, const char* place) -> Engine::Object& {
    Engine::Object& part = view.AddChild(name);
    Engine::Rectangle::Of(part).SetPlace(place);
    return part;
  };
  // It lies under Cover, which has the same place and comes later, so a touch at its middle meets
  // Cover. It has no image and so isn't also reported as silent.
  add("Covered", "200x100").Add<Engine::Button>();
  Engine::Object& cover = add("Cover", "200x100");
  cover.Add<Engine::Image>();
  cover.Add<Engine::Button>();
  add("Long", "top 60x20").Add<Engine::Text>().SetText("Far more words than there is room for");
  Engine::Object& hidden = add("Hidden", "bottom 60x20");
  // Terms and clip events are checked on inactive objects too, and this part proves it.
  hidden.SetActive(false);
  hidden.Add<Engine::Text>();
  hidden.Add<Engine::Localize>().SetTerm("no_such_term");
  Engine::AnimationClip clip;
  clip.Events.emplace_back().Method = "Explode";
  hidden.Add<Engine::Animation>().AddClip(clip, "Show");
  Game.Player().Frames(2);
  EXPECT_THAT(Inspect(view),
              testing::ElementsAre(HasSubstr("Covered is out of"), HasSubstr("Cover is pressed without"),
                                   HasSubstr("Long is cut off"), HasSubstr("no_such_term"), HasSubstr("Explode")));
}

}  // namespace
}  // namespace Zendrik::Game
