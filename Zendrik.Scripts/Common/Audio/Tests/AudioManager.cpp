/*
 * Tests the audio by what can be heard: the fixture runs the application with recording speakers
 * and measures how loud the output is. Its constructor waits until Init has completed, and each
 * frame then updates the manager. Listen moves time on and measures, and Hear does so for one
 * sound. Many checks compare two measurements, so they don't depend on the exact level of a sound.
 * Uses shows whether a sound is still held in memory.
 */
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"

#include <gmock/gmock.h>

#include <set>

#include "Engine.Devices/Sound/Speakers.h"
#include "Engine/Application/Application.h"
#include "Engine/Interface/Button.h"
#include "Engine/Play/Player.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"
#include "Zendrik.Scripts/Common/Audio/AudioUiConst.h"
#include "Zendrik.Scripts/Common/Audio/ButtonParams.h"
#include "Zendrik.Scripts/Common/Audio/TweenParams.h"

namespace Zendrik::Game {
namespace {

using enum AudioGroupType;

// The game's own sounds, as they come out of the mixer.
class Hearing : public testing::Test {
 protected:
  Hearing() {
    Framework::Forget(Game.Assets().Instantiate("AudioContainer", nullptr));
    auto& container = *Me.Wait("AudioContainer").Find<AudioCore::AudioContainer>();
    const Framework::Awaiter<> init = Audio.Init(100, 100, container);
    // A second Init completes at once, and its volumes of 0 must have no effect, or the tests
    // would hear nothing.
    EXPECT_TRUE(Audio.Init(0, 0, container).IsCompleted());
    Me.WaitUntil([&] { return init.IsCompleted(); }, "the references");
  }

  // The root of the mean square over so long.
  double Listen(double seconds) {
    // Time advances in frames of 1/30 second, so 0.5 seconds are 15 frames. Ask for at least one
    // frame, because the sum is divided by the number of samples. Only every second sample is
    // measured.
    double sum = 0, count = 0;
    for (int frame = 0; frame < std::lround(seconds * 30); ++frame) {
      Me.Frames(1);
      const std::vector<float> samples = Ears.Record(1 / 30.0);
      for (std::size_t i = 0; i < samples.size(); i += 2, ++count) {
        float sample = samples[i];
        // Two filters in a row take away the low tones. Each first moves `low` towards the sample
        // and then subtracts it: from rest, a sample of 1 becomes 0.92 after the first and 0.8464
        // after the second. `Lows` outlives the call, so the filters run on smoothly between
        // frames.
        for (float& low : Lows) {
          if (IsPhone) sample -= low += 0.08f * (sample - low);
        }
        sum += sample * sample;
      }
    }
    return std::sqrt(sum / count);
  }
  double Hear(std::string_view key, double seconds) {
    Audio.Play(Tiles, key);
    const double loudness = Listen(seconds);
    Audio.Stop(Tiles, key);
    // Lets the stopped sound die away, so that it isn't part of the next measurement.
    Listen(0.2);
    return loudness;
  }
  void Tick() { Audio.Update(Engine::Time::Delta()); }
  long Uses(std::string_view key) const { return Audio.Model()->AudioLoadModel.UseCount(key); }

  static constexpr double Silence = 1e-5;
  bool IsPhone = false;  // its small speaker lets little be heard below 600 Hz
  std::array<float, 2> Lows{};

  // The order of these members matters, as they are destroyed in reverse. Ticks goes first, so no
  // frame can call Tick once Audio is gone, and References outlives the manager that refers to it.
  Engine::TemporaryFolder Data;
  Engine::Application Game{{Data, "Content"}};
  Engine::Speakers Ears{Engine::Speakers::Kind::Recording};
  Engine::Player Me;
  AudioReferences References;
  AudioManager Audio{References};
  Framework::Subscription Ticks =
      Game.Frames().At(Engine::FramePoint::Update).Listen(Framework::On<&Hearing::Tick>(this));
};

TEST_F(Hearing, ASoundHasTheVolumeOfItsChannelIsMuffledAndEnds) {
  const SoundField& coin = References.TileAudioDescription.TilePushResourcesCommonSound;
  const double full = Hear(coin, 0.5);
  EXPECT_GT(full, 0.01);
  Audio.SetVolumes(50, 0);
  EXPECT_NEAR(Hear(coin, 0.5) / full, 0.5, 0.01);
  // The music volume is 0 by now, which must silence music but not the coin.
  EXPECT_LT(Hear("music_board", 0.5), Silence);

  Audio.Model()->MuffleModel.MuffleEnable.SetValue(true);
  Listen(0.1);
  // The volume is still 50, so muffling brings the sound from 0.5 down to 0.1 of its full
  // loudness, a fifth.
  EXPECT_NEAR(Hear(coin, 0.5) / full, 0.1, 0.01);
  Audio.Model()->MuffleModel.MuffleEnable.SetValue(false);
  Listen(0.1);
  EXPECT_NEAR(Hear(coin, 0.5) / full, 0.5, 0.01);

  const Framework::Awaiter<> played = Audio.PlayAsync(StoryLine, coin);
  Listen(0.2);
  EXPECT_FALSE(played.IsCompleted());
  // The sound is still playing after 0.2 seconds and must have ended after 0.5.
  Listen(0.3);
  EXPECT_TRUE(played.IsCompleted());
  EXPECT_LT(Listen(0.2), Silence);
  EXPECT_EQ(Uses(coin), 0);

  Audio.PlayWithDelay(GlobalMap, coin, 0.5f);
  EXPECT_LT(Listen(0.4), Silence);
  // This covers 0.4 to 0.9 seconds after the call, and the sound starts at about 0.5. The limit is
  // low because the silent beginning counts too.
  EXPECT_GT(Listen(0.5), full / 4);
}

TEST_F(Hearing, MusicFadesOutAndPausesWithTheApplication) {
  const auto hearMusic = [&](bool isStopped) {
    Audio.Play(PathAreas, "music_board");
    Listen(2);
    if (isStopped) Audio.Stop(PathAreas);
    // Braces evaluate from left to right, so these are successive stretches: up to 0.2, 0.6, 0.9
    // and 1.2 seconds after the stop.
    return std::array{Listen(0.2), Listen(0.4), Listen(0.3), Listen(0.3)};
  };
  const auto fading = hearMusic(true);
  // The same part of the tune without a stop, so that the ratios show the fade alone. It must come
  // second, because its music is still needed for the pause below.
  const auto going = hearMusic(false);
  // The values fit an even fade of about 0.8 seconds: in the middle of the first stretch 1 - 0.1 /
  // 0.8 = 0.875 is left, and in the middle of the second 1 - 0.4 / 0.8 = 0.5.
  EXPECT_NEAR(fading[0] / going[0], 0.87, 0.08);
  EXPECT_NEAR(fading[1] / going[1], 0.5, 0.15);
  EXPECT_LT(fading[3], Silence);

  Game.SetPaused(true);
  Listen(0.1);
  EXPECT_LT(Listen(0.5), Silence);
  Game.SetPaused(false);
  EXPECT_GT(Listen(0.5), 0.005);
}

TEST_F(Hearing, WhatBeginsWhileTheApplicationIsPausedIsNotHeard) {
  const double loudness = Hear("sound_coins", 0.5);
  Game.SetPaused(true);
  EXPECT_LT(Hear("sound_coins", 0.5), Silence);
  Game.SetPaused(false);
  // The sound played during the pause must neither be heard late nor change this one.
  EXPECT_NEAR(Hear("sound_coins", 0.5) / loudness, 1, 0.01);
}

TEST_F(Hearing, ALoopFadesWhenStoppedAndTheNextIsStoppedMeanwhile) {
  const SoundField& boss = References.TileAudioDescription.TileBossSound;
  Audio.Play(Tiles, boss);
  Listen(0.3);
  Audio.Stop(Tiles, boss);
  Audio.Play(Tiles, boss);
  // Two sounds now have this key, and the first is already fading. The stop must reach the second,
  // or its loop would still be heard at the end.
  Audio.Stop(Tiles, boss);
  EXPECT_GT(Listen(0.1), 0.01) << "it fades";
  Listen(0.2);
  EXPECT_LT(Listen(1.5), Silence);
}

TEST_F(Hearing, APhoneLetsButtonsAndPrizesBeHeardOverEveryTune) {
  IsPhone = true;
  double loudest = 0, softest = 1;
  for (const char* tune : {"music_board", "music_base", "music_map", "music_heist", "ambience_danger"}) {
    Audio.Play(PathAreas, tune);
    Listen(2);
    // The first two seconds are left out, so that the start of a tune doesn't lower its average.
    const double loudness = Listen(8);
    loudest = std::max(loudest, loudness);
    softest = std::min(softest, loudness);
    Audio.Stop(PathAreas);
    Listen(1);
  }
  EXPECT_LT(loudest / softest, 2) << "no place is half as loud as another";
  for (const char* sound : {"sound_click", "sound_coin", "sound_popup", "sound_dice", "sound_reward", "sound_defeat"})
    EXPECT_GT(Hear(sound, 0.2), loudest) << sound;
}

TEST_F(Hearing, PreloadsAreCountedAndAnEmptyKeyIsAnError) {
  const RaidAudioDescription& raid = References.RaidAudioDescription;
  // The alert sound is loaded twice, once with the whole set and once by its own key. Freeing the
  // set therefore leaves it a count of 1, and the others 0.
  const Framework::Awaiter<> first = Audio.Preload(raid), second = Audio.Preload(raid.AllertSound);
  Me.WaitUntil([&] { return first.IsCompleted() && second.IsCompleted(); }, "the sounds");
  Audio.Free(raid);
  Audio.Free("sound_step");
  EXPECT_EQ(Uses(raid.FailedOpenChest), 0);
  EXPECT_EQ(Uses(raid.AllertSound), 1);
  EXPECT_TRUE(Audio.Preload(raid.AllertSound).IsCompleted());

  EXPECT_TRUE(Audio.PlayAsync(UI, "").IsCompleted());
  // This is the only error so far, so freeing "sound_step", which was never preloaded here, has
  // reported none.
  EXPECT_THAT(Me.Errors, testing::ElementsAre("[client_error] Try to play sound with null or empty audio key!"));

  const Framework::Awaiter<> cutShort = Audio.PlayAsync(UI, "music_map");
  const Framework::Awaiter<> neverLoaded = Audio.Preload("music_base");
  // Dispose comes while one sound is playing or loading and another is being preloaded. Whoever
  // awaits the playing one must not wait forever.
  Audio.Dispose();
  EXPECT_TRUE(cutShort.IsCompleted());
}

TEST_F(Hearing, AButtonClicksEachTimeAndEverySoundOfTheInterfaceCanBeHeard) {
  Engine::Object& object = Game.World().FirstScene().Add("Button");
  auto& button = object.Add<Engine::Button>();
  // The button is added first, because the click controller looks for it on activation. The
  // default names "basics_buttons" and "main_click" have no row in the table, so the fallback
  // supplies "sound_click".
  object.Add<ButtonParams>();
  for (int click = 0; click < 2; ++click) {
    Listen(0.1);
    EXPECT_LT(Listen(0.1), Silence);
    button.Clicked.Raise();
    EXPECT_GT(Listen(0.1), 0.01);
  }
  Destroy(object);
  Listen(0.1);
  EXPECT_EQ(Uses("sound_click"), 0);

  // A set, because many names share a key and each sound needs to be heard only once.
  std::set<std::string_view> keys;
  for (const std::string_view category : AudioUiConst::GetSoundGroups()) {
    for (const auto name : AudioUiConst::GetSoundGroupKeys(category))
      keys.insert(AudioUiConst::GetSoundId(category, name));
  }
  for (const std::string_view key : keys) {
    EXPECT_THAT(Hear(key, 0.2), testing::AllOf(testing::Gt(0.002), testing::Lt(0.2))) << key;
  }
  EXPECT_EQ(AudioUiConst::GetSoundId("shop", "sell"), "sound_click");
  EXPECT_EQ(AudioUiConst::GetSoundId("Shop", "buy"), "sound_click");
}

TEST_F(Hearing, ATweenSoundsFromItsFirstEndOn) {
  Engine::Object& object = Game.World().FirstScene().Add("Swipe");
  auto& tween = object.Add<DataBinding::AlphaAnimation>();
  object.Add<TweenParams>();
  // Unlike a button's sound, a tween's is not loaded in advance.
  ASSERT_EQ(Uses("sound_click"), 0) << "it is not loaded yet";
  for (int end = 0; end < 2; ++end) {
    // The second round shows that the sound can be repeated after it has ended.
    tween.Complete.Raise();
    EXPECT_GT(Listen(0.2), 0.005);
    EXPECT_LT(Listen(0.2), Silence);
  }
}

}  // namespace
}  // namespace Zendrik::Game
