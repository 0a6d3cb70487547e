/*
 * Checks what the vibration components play, and when. The fixture takes the place of the device
 * and writes down every call with the game's time, while Run moves that time on in frames of 50
 * ms. Tests compare the notes and empty them with Take. The components find the switch for
 * vibration through the GameManager, which points to the fixture's own settings.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "Engine/Content/ContentReader.h"
#include "Engine/Frames/FrameLoop.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationPattern.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

// A device that notes what it plays, with the time.
struct HapticsTest : testing::Test, IHaptics {
  HapticsTest() {
    // Vibration is off by default, and nothing would be noted.
    Settings.Settings.Vibration = true;
    Scene.Add("Game").Add<GameManager>().GameSettings = &Settings;
    Device = this;
  }
  // Device is shared by all tests and must not keep pointing to a destroyed fixture.
  ~HapticsTest() override { Device = nullptr; }

  void PlayConstant(float amplitude, float, float seconds) override {
    Note(fmt::format("{:g} for {:g}", amplitude, seconds));
  }
  void PlayEmphasis(float amplitude, float) override { Note(fmt::format("knock {:g}", amplitude)); }
  void PlayPreset(HapticPreset preset) override { Note(fmt::format("preset {}", static_cast<int>(preset))); }
  void PlayClip(const HapticClip& clip) override { Note("clip " + clip.Name()), IsPlaying = true; }
  // A clip counts as playing until Stop, or until a test clears the flag to act as its end.
  bool IsPlayingClip() const override { return IsPlaying; }
  void Stop() override { Note("stop"), IsPlaying = false; }

  void Note(const std::string& what) { Played.push_back(fmt::format("{:.2f} {}", Engine::Time::Now(), what)); }
  // Emptying the list lets the next expectation see new notes alone.
  std::vector<std::string> Take() { return std::exchange(Played, {}); }
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) Loop.Step(50ms);
  }

  Engine::FrameLoop Loop;
  Engine::World World;
  // Must be declared after World, from which it is initialized.
  Engine::Scene& Scene = World.FirstScene();
  Framework::Subscription Updates =
      Loop.At(Engine::FramePoint::Update).Listen(Framework::On<&Engine::World::Update>(&World));
  GameSettings Settings;
  std::vector<std::string> Played;
  bool IsPlaying = false;
};

TEST_F(HapticsTest, PlaysEachKindUnlessSwitchedOff) {
  auto& feedback = Scene.Add("Door").Add<VibrationFeedbackComponent>();
  const auto playAll = [&] {
    // The kinds begin below zero: these are eleven, from -2 to 8.
    for (int kind = -2; kind < 9; ++kind) {
      feedback.SetPreset(static_cast<CustomPresetType>(kind));
      feedback.Execute();
    }
    feedback.Execute(HapticPreset::Success);
    // The last note comes 0.3 s after the calls, so the half second here must pass before the
    // notes are taken.
    Run(10);
    return Take();
  };
  EXPECT_THAT(playAll(), ElementsAre("0.00 0.45 for 0.011", "0.00 preset 0", "0.00 0.5 for 0.01", "0.00 preset 2",
                                     "0.00 preset 3", "0.00 0.35 for 0.01", "0.00 0.55 for 0.0125", "0.00 preset 6",
                                     "0.00 preset 7", "0.00 0.25 for 0.009", "0.00 preset 1", "0.30 0.7 for 0.01"));
  Settings.Settings.Vibration = false;
  EXPECT_THAT(playAll(), IsEmpty());
}

TEST_F(HapticsTest, WidgetsAreFelt) {
  Engine::Object& object = Scene.Add("Name");
  auto& button = object.Add<Engine::Button>();
  auto& field = object.Add<Engine::InputField>();
  object.Add<VibrationButtonFeedback>();
  object.Add<VibrationInputFieldFeedback>().SetPreset(CustomPresetType::Warning);
  button.Clicked.Raise();
  field.Selected.Raise();
  field.Changed.Raise("a");
  field.Submitted.Raise("a");
  // The chosen preset, a warning, is for selecting the field; changing and submitting it keep
  // preset 0.
  EXPECT_THAT(Take(), ElementsAre("0.00 preset 0", "0.00 preset 2", "0.00 preset 0", "0.00 preset 0"));
}

TEST_F(HapticsTest, AnEmitterPlaysInBursts) {
  auto& emitter = Scene.Add("Engine").Add<VibrationFeedBackEmitter>();
  emitter.Count = 3;
  emitter.Delay = 1;
  emitter.Interval = 0.5f;
  emitter.IsActive = true;
  Run(21);
  // Switching on an emitter that is already on doesn't restart it: the burst goes on at 1.55.
  emitter.IsActive = true;
  Run(60);
  // The first update is at 0.05, and the delay of 1 s ends at 1.05. Two more follow at intervals
  // of 0.5 s. The next delay is counted from the update after the last one, 2.10, and ends at
  // 3.10.
  EXPECT_THAT(Take(), ElementsAre("1.05 preset 0", "1.55 preset 0", "2.05 preset 0", "3.10 preset 0", "3.60 preset 0"));

  // Switched off in the middle of a burst, it begins anew.
  emitter.Owner().SetActive(false);
  // While its object is inactive, the emitter plays nothing in these two seconds.
  emitter.IsActive = true;
  Run(40);
  emitter.Owner().SetActive(true);
  Run(22);
  // The third vibration of the old burst is dropped. The delay starts afresh with the update at
  // 6.10 and ends at 7.10.
  EXPECT_THAT(Take(), ElementsAre("7.10 preset 0"));
}

TEST_F(HapticsTest, ACycleLastsWhileItIsActive) {
  HapticClip purr;
  purr.SetName("purr");
  Engine::Content cat;
  // The component is read from JSON, and the function at the end answers every reference with the
  // clip from this test.
  Engine::ReadContent(nlohmann::ordered_json::parse(
                          R"({ "CycleVibrationFeedbackComponent": { "VibrationType": -1, "HapticClip": "purr" } })"),
                      "", "Cat", cat, [&](auto...) { return &purr; });
  auto& cycle = *Scene.Add(std::move(cat.Objects[0])).Find<CycleVibrationFeedbackComponent>();
  cycle.SetActiveVibration(true);
  Run(3);
  // The clip has ended, so the next update starts it again. As long as it was playing, the updates
  // at 0.10 and 0.15 left it alone.
  IsPlaying = false;
  Run(1);
  cycle.SetActiveVibration(false);
  Run(3);
  // Switching off takes effect with the next update, and the clip is stopped once.
  EXPECT_THAT(Take(), ElementsAre("0.05 clip purr", "0.20 clip purr", "0.25 stop"));
}

TEST_F(HapticsTest, AHeartbeatRepeatsUntilItIsCalledOff) {
  Framework::CancellationSource source;
  const auto heartbeat = RepeatVibration(HeartbeatVibration, source.Token());
  Run(50);
  // One round has four vibrations and lasts 2.3 s, so the fifth note is already the start of the
  // second round.
  EXPECT_THAT(Take(), ElementsAre("0.00 0.2 for 0.15", "0.35 0.1 for 0.1", "0.85 0.15 for 0.15", "1.20 0.1 for 0.1",
                                  "2.30 0.2 for 0.15"));
  source.Cancel();
  Run(50);
  // A cancelled repetition ends as failed, not as completed.
  EXPECT_TRUE(heartbeat.IsFailed());
  EXPECT_THAT(Take(), IsEmpty());
}

}  // namespace
}  // namespace Zendrik::Game
