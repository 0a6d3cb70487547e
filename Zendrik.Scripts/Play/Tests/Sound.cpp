// What comes out of the speakers while the whole game is played.

#include <cmath>
#include <numeric>
#include <ranges>
#include <set>

#include "Engine.Devices/Sound/Speakers.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioSource.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"

namespace Zendrik::Game {
namespace {

using Samples = std::vector<float>;

constexpr int Rate = Engine::Speakers::RecordingRate / 2;  // that of recipes

// Writes down every other sample of the left speaker, and which sounds begin where in it.
class Recorder {
 public:
  struct Sound {
    std::size_t Begin;
    Samples Excerpt;
  };

  Samples Mix;
  std::multimap<std::string, Sound> Sounds;

  // From 0 to 1: how much the mix looks like an excerpt of the sound, where it is most alike.
  double Likeness(const std::string& key) const {
    double best = 0;
    for (auto [each, end] = Sounds.equal_range(key); each != end; ++each) {
      const auto& [begin, own] = each->second;
      // A tune begins a frame late, and the mixer's filters delay by a few samples.
      for (std::size_t at = begin; at < begin + Rate / 30 + 64 && at + own.size() <= Mix.size(); ++at) {
        const float* const heard = &Mix[at];
        const double both = std::inner_product(own.begin(), own.end(), heard, 0.0);
        best = std::max(best, both / std::sqrt(Energy(own) * Energy({heard, own.size()}) + 1e-12));
      }
    }
    return best;
  }
  float Peak(std::size_t from = 0) const {
    float peak = 0;
    for (const float sample : std::span(Mix).subspan(from)) peak = std::max(peak, std::abs(sample));
    return peak;
  }

 private:
  static double Energy(std::span<const float> samples) {
    return std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0);
  }

  void Record() {
    for (const Engine::AudioSource* source : Engine::AudioSource::Active()) {
      if (!source->IsSounding() || !_takes.emplace(source->InstanceId(), source->StartCount()).second) continue;
      // A loop fades in, and is known by what comes after that.
      const std::size_t from = source->Loops ? 2 * Rate : 0;
      const auto excerpt =
          source->Clip->Samples() | std::views::drop(from) | std::views::take(source->Loops ? Rate / 4 : 500);
      Sounds.emplace(source->Name(), Sound{Mix.size() + from, {excerpt.begin(), excerpt.end()}});
    }
    const Samples both = _speakers.Record(Engine::Time::UnscaledDelta());
    for (std::size_t i = 0; i < both.size(); i += 4) Mix.push_back(both[i]);
  }

  Engine::Speakers _speakers{Engine::Speakers::Kind::Recording};
  std::set<std::pair<std::uint64_t, int>> _takes;
  Framework::Subscription _frames =
      Engine::FrameLoop::Current().At(Engine::FramePoint::Cleanup).Listen(Framework::On<&Recorder::Record>(this));
};

TEST_F(GameTest, TheBoardsMusicAndTheSoundsOfARollAreHeard) {
  Launch();
  Recorder recorder;
  WaitUntilPlaying();
  Player.Frames(75);
  for (const Engine::AudioSource* source : Engine::AudioSource::Active()) {
    if (source->Name() != "music_board") continue;
    const Samples samples = source->Clip->Samples();
    const double power = std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0) / samples.size();
    RecordProperty("music_dbfs", std::to_string(10 * std::log10(power)));
    EXPECT_LT(std::ranges::max(samples), 0.99) << "the whole loop stays clear of clipping";
  }
  EXPECT_GT(recorder.Likeness("music_board"), 0.9);
  EXPECT_GT(recorder.Peak(), 0.1);
  // Under the music the softest sound is heard, but not told from it by this measure.
  Get<AudioManager>().SetVolumes(50, 7);

  Player.Click("DiceButton");
  Player.WaitUntil([&] { return recorder.Sounds.contains("sound_step") && recorder.Sounds.contains("sound_tick"); },
                   "the walk");
  Player.Frames(30);
  for (const char* key : {"sound_dice", "sound_step", "sound_tick"}) EXPECT_GT(recorder.Likeness(key), 0.5) << key;
  for (const char* key : {"music_board", "ambience_wind"}) EXPECT_EQ(recorder.Sounds.count(key), 1u) << key;
  Get<AudioManager>().SetVolumes(50, 50);
  Player.Frames(60);
  Player.Click("DiceButton");
  Player.Frames(60);
  EXPECT_LT(recorder.Peak(), 0.9) << "nothing clips";

  Application->SetPaused(true);
  Player.Frames(3);
  const std::size_t paused = recorder.Mix.size();
  Player.Frames(3);
  EXPECT_LT(recorder.Peak(paused), 0.001);
}

TEST_F(GameTest, TheBoardsTuneFadesInTheInventoryAndBeginsAnewAfterIt) {
  StartAt = "board+inventory";
  Start();
  const auto tunes = [] {
    std::map<std::string, float> times;
    for (const Engine::AudioSource* source : Engine::AudioSource::Active()) {
      if (source->Loops && source->IsSounding()) times[source->Name()] = source->PlayTime();
    }
    return times;
  };
  Player.Frames(150);
  EXPECT_GT(tunes()["music_board"], 4);
  Player.Run("click OpenInventoryButton\nwait InventoryScreen\nframes 60");
  EXPECT_THAT(tunes(), testing::IsEmpty());
  Player.Run("click InventoryScreen/CloseButton\nwait DiceButton\nframes 30");
  EXPECT_THAT(tunes(), testing::Contains(testing::Pair("music_board", testing::Lt(4))));
}

// The audio manager outlasts the session, and would go on playing what the old one has left behind.
TEST_F(GameTest, AReloadDoublesNoLoopingSound) {
  Start();
  Quit();
  auto& road = ServerUser().CurrentPath().GraphData;
  road.Tiles[road.GetTilesForwardWithDistance(3).back().TileId].Tile.SetValue(
      &ServerUser().Metadata().Tiles.Get("boss"));
  const auto expectLoops = [&] {
    Player.Frames(40);
    std::vector<std::string> loops;
    for (const Engine::AudioSource* source : Engine::AudioSource::Active()) {
      if (source->Loops && source->IsSounding()) loops.push_back(source->Name());
    }
    EXPECT_THAT(loops, testing::UnorderedElementsAre("music_board", "ambience_wind", "sound_boss_near"));
  };
  Start();
  expectLoops();
  Get<ILobbyReloadController>().Reload();
  WaitUntilPlaying();
  expectLoops();
}

}  // namespace
}  // namespace Zendrik::Game
