/*
 * Plays a small town of bells twice for the same number of frames and expects the same trace,
 * character for character. A Bell starts a routine that goes through the actions of its Melody,
 * waiting on time, points of the frame, a condition or a worker, and Note writes down each result
 * with frame and time. Meanwhile PlayTown changes the time scale and opens, activates, destroys
 * and closes things at fixed frames. A few lines of the trace are checked by value too, so that
 * two equal but empty runs don't pass.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

#include "Engine/Application/Application.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Content/DataAsset.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Tests/TemporaryFolder.h"

namespace Engine {
namespace {

using Framework::Awaiter;
using testing::HasSubstr;

// Everything that happens in a run, with its frame and time.
std::string Trace;

void Note(const Entity& who, std::string_view what) {
  Trace += fmt::format("{} {:.3f} {}: {}\n", Time::Frame(), Time::Now(), who.Name(), what);
}

// What a bell does in turn: steps of several classes, some within others.
struct Action {
  virtual ~Action() = default;
  // Const because the actions belong to the Melody, which several bells play at once: what a
  // running action remembers has to live in its routine. Action and bell must both outlast the
  // wait.
  virtual Awaiter<> Do(Component& bell) const = 0;
  static void DeclareFields(Framework::Fields<Action>) {}
  static void DeclareVariants(Framework::Variants<std::unique_ptr<Action>> variants) { AddRegistered(variants); }
};

struct Pause : Action {
  float Length = 0;
  bool IsReal = false;

  Awaiter<> Do(Component& bell) const override {
    co_await (IsReal ? UnscaledSeconds(Length) : Seconds(Length));
    Note(bell, fmt::format("paused for {}", Length));
  }
  static void DeclareFields(Framework::Fields<Pause> fields) {
    fields("Length", &Pause::Length);
    fields("IsReal", &Pause::IsReal);
  }
};

struct WaitForPoints : Action {
  Awaiter<> Do(Component& bell) const override {
    co_await AfterLateUpdate();
    Note(bell, "after late update");
    co_await EndOfFrame();
    Note(bell, "end of frame");
    co_await NextFrame();
    Note(bell, "next frame");
    // The frame is kept so that the wait can't end in the frame in which it begins, even if that
    // is a multiple of 5. Begun in frame 17, it ends in frame 20.
    co_await Until([frame = Time::Frame()] { return Time::Frame() % 5 == 0 && Time::Frame() > frame; });
    Note(bell, "condition");
  }
  static void DeclareFields(Framework::Fields<WaitForPoints>) {}
};

struct Compute : Action {
  int Number = 0;

  Awaiter<> Do(Component& bell) const override {
    // The worker gets a copy of the number and touches neither the action nor the Trace, which has
    // no lock.
    const int square = co_await OnWorker([number = Number] { return number * number; });
    Note(bell, fmt::format("computed {}", square));
  }
  static void DeclareFields(Framework::Fields<Compute> fields) { fields("Number", &Compute::Number); }
};

struct Twice : Action {
  std::vector<std::unique_ptr<Action>> Actions;

  Awaiter<> Do(Component& bell) const override {
    for (int i = 0; i < 2; ++i) {
      // Each action is awaited before the next begins, so the inner ones run one after the other,
      // and the whole list twice.
      for (const auto& action : Actions) co_await action->Do(bell);
    }
  }
  static void DeclareFields(Framework::Fields<Twice> fields) { fields("Actions", &Twice::Actions); }
};

struct Melody : DataAsset {
  std::vector<std::unique_ptr<Action>> Actions;
  static void DeclareFields(Framework::Fields<Melody> fields) { fields("Actions", &Melody::Actions); }
};

struct Bell : Component {
  // The references come from the content: "chime" is the address of an asset, "#Small" an object
  // in the same tower.
  Ref<Melody> Song;
  Ref<Bell> Answer;
  int Swings = 0;

  void OnStarted() override { StartRoutine(Ring()); }
  void Update() override {
    // Counts the updates the bell really had, so a bell that was inactive for a while lags behind
    // the frames.
    if (++Swings % 100 == 0) Note(*this, fmt::format("swung {}", Swings));
  }
  void OnDestroyed() override { Note(*this, "gone"); }

  Awaiter<> Ring() {
    // At least one action of the song has to wait. With an empty list this loop would go round
    // without giving the frame back.
    while (true) {
      for (const auto& action : Song->Actions) co_await action->Do(*this);
      // Written under the name of the bell that answers, hence "Small: answers Great".
      if (Answer) Note(*Answer, "answers " + Name());
    }
  }
  static void DeclareFields(Framework::Fields<Bell> fields) {
    fields("Song", &Bell::Song);
    fields("Answer", &Bell::Answer);
  }
};

const Register<Pause, WaitForPoints, Compute, Twice, Melody, Bell> classes;

// Nested on purpose: the town is made of towers, and a tower of bells. In the south tower one part
// is renamed and starts inactive, and the small bells replace the song of their template.
constexpr std::pair<const char*, const char*> ContentFiles[] = {
    {"chime.json", R"({ "Melody": { "Actions": [
        { "Pause": { "Length": 0.25 } }, "WaitForPoints",
        { "Twice": { "Actions": [{ "Compute": { "Number": 7 } }, { "Pause": { "Length": 0.1, "IsReal": true } }] } } ] } })"},
    {"tune.json", R"({ "Melody": { "Actions": [{ "Pause": { "Length": 1.5 } }, { "Compute": { "Number": 3 } }] } })"},
    {"Bell.json", R"({ "Bell": { "Song": "chime" } })"},
    {"Tower.json", R"({ "children": [
        { "template": "Bell", "name": "Great", "Bell": { "Answer": "#Small" } },
        { "template": "Bell", "name": "Small", "Bell": { "Song": "tune" } } ] })"},
    {"Town.json", R"([
        { "template": "Tower", "name": "North" },
        { "template": "Tower", "name": "South", "parts": { "Great": { "name": "Cracked", "active": false } } } ])"},
};

std::string PlayTown(const std::filesystem::path& folder, int frames) {
  Trace.clear();
  // Declared first and so destroyed last, after the listener and the scene handles that depend on
  // it.
  Application application({folder / "data", folder / "content"});
  const LoadHandle<Scene> town = application.Assets().OpenScene("Town");
  LoadHandle<Scene> second;
  Framework::Listener events(application.Frames().At(FramePoint::Update), [&] {
    // The changes hang on the frame number and not on a clock, so that they fall in the same place
    // in both runs.
    switch (Time::Frame()) {
      case 200:
        Time::SetScale(0.5);
        break;
      case 300:
        second = application.Assets().OpenScene("Town");
        break;
      case 400:
        // Root 1 is the south tower. Its large bell starts its routine only now, as it was
        // inactive before.
        town.Result()->Roots()[1]->FindChild("Cracked")->SetActive(true);
        break;
      case 500:
        Destroy(*town.Result()->Roots()[0]);
        break;
      case 600:
        // The scene closes while the run goes on; nobody waits for it here.
        Forget(application.Assets().Close(*second.Result()));
        break;
      default:
        break;
    }
  });
  application.Run(frames);
  Note(*town.Result(), "end");
  return Trace;
}

TEST(Run, IsTheSameEachTime) {
  const TemporaryFolder folder;
  std::filesystem::create_directories(folder / "content");
  // The temporary stream closes at the end of the statement, so the files are complete before the
  // application reads them.
  for (const auto& [name, text] : ContentFiles) std::ofstream(folder / "content" / name) << text;

  const std::string trace = PlayTown(folder, 1000);
  // Both runs share the data folder, so whatever the first leaves there must not change the
  // second.
  EXPECT_EQ(PlayTown(folder, 1000), trace);
  // The bell starts in frame 1, and 0.25 s are 15 frames, hence frame 16. The small bell that
  // reaches 900 swings must be the one in the south tower: the north one is destroyed at frame
  // 500, and the second town exists from frame 300 to about 600.
  for (const char* part :
       {"16 0.267 Great: paused for 0.25\n16 0.267 Great: after late update\n16 0.267 Great: end of frame\n"
        "17 0.283 Great: next frame\n20 0.333 Great: condition\n21 0.350 Great: computed 49\n"
        "27 0.450 Great: paused for 0.1\n",
        "Small: answers Great\n", "Small: computed 9\n", "Cracked: paused for 0.25\n", "Great: gone\n",
        "Small: swung 900\n", "1000 "}) {
    EXPECT_THAT(trace, HasSubstr(part));
  }
}

}  // namespace
}  // namespace Engine
