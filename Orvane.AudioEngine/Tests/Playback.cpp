/*
 * Drives the audio engine through a small scene and a set of described sounds, and checks what is
 * heard by reading the gain of the active sources after each step. The fixture builds the scene,
 * the audio model and one group, and its tests then move time on by hand, so the expected numbers
 * follow from clip lengths, fades, delays and volumes. Several tests also look at use counts and
 * group contents, because a finished sound must give back its source and its memory. The recipe
 * test needs no scene and measures computed samples directly.
 */
#include <gmock/gmock.h>

#include <complex>
#include <set>

#include "Engine/Animation/Animation.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Tests/ContentTest.h"
#include "Orvane.AudioEngine/AnimationParams.h"
#include "Orvane.AudioEngine/AudioSnapshots.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"
#include "Orvane.AudioEngine/PlaybackGates.h"

namespace AudioCore {
namespace {

using Engine::AudioSource;
using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;
using testing::Pointwise;

// A tenth of a second with 8000 samples a second, half way up.
std::string WavFile() {
  using namespace std::string_literals;
  // The suffix s keeps the zero bytes of the header. A plain C string would end at the first of
  // them.
  return "RIFF\x44\x03\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x40\x1F\0\0\x40\x1F\0\0\x01\0\x08\0data\x20\x03\0\0"s +
         std::string(800, '\xC0');
}

class Playback : public Engine::ContentTest {
 protected:
  // Clip "a" lasts one second, and "b" and "c" are copies of it under other names, so that a test
  // can tell which one a radio chose. Most timings below rest on that one second.
  Playback()
      : ContentTest({{"horn.wav", WavFile()}, {"torn.ogg", "OggS and no more"}, {"Sounds.set.json", R"({
      "Stage": [{ "AudioContainer": {}, "children": {
        "Pool": { "AudioSourcePoolComponent": { "Mixer": { "Groups": { "Master": 1, "Master/Far": 0.5 },
                    "Snapshots": { "Idle": { "Master": 0.2 }, "Rain": { "Master": 0.8 } } } },
                  "children": { "Template": { "active": false, "AudioSource": {} } } },
        "Listener": { "AudioListener": {}, "AudioListenerComponent": {} } } }],
      "a": { "AudioClip": { "Tones": [{ "Length": 1 }] } },
      "b": { "AudioClip": { "template": "a" } },
      "c": { "AudioClip": { "template": "a" } },
      "auto": { "AudioElement": { "AssetReference": "a", "AudioElementType": "Sound" } },
      "manual": { "AudioElement": { "template": "auto", "StartupState": "Manual" } },
      "late": { "AudioElement": { "template": "auto", "StartupState": "Scheduled" } },
      "far": { "AudioElement": { "template": "auto", "Bus": "Far", "AudioRolloffMode": "Linear", "MaxDistance": 21 } },
      "music": { "AudioElement": { "AssetReference": "a", "IsLoop": true, "FadeInEnabled": true, "FadeInEffect": 2,
                                   "FadeOutEnabled": true, "FadeOutEffect": 1 } },
      "abrupt": { "AudioElement": { "template": "music", "FadeInEffect": 0, "FadeOutEffect": 0 } },
      "files": { "AudioElement": { "AssetState": "Random", "AssetReferences": ["horn", "torn", "a"] } },
      "radio": { "AudioElement": { "AssetState": "Radio", "AssetReferences": ["a", "b", "c"], "AvoidRepeatingCount": 2 } },
      "slow radio": { "AudioElement": { "template": "radio", "MinDelay": 1, "MaxDelay": 1, "FadeOutEnabled": true,
                                        "FadeOutEffect": 5 } },
      "Door": { "AnimationParams": {}, "Animation": { "Clips": {
        "Open": { "Length": 1, "Events": [[0, "PlayAudio", "manual"], [0.9, "PlayAudio", "manual"]] },
        "Shut": { "Length": 1, "Events": [[0, "PlayAudio", "late"], [0.5, "SetActive", "auto"]] },
        "Sing": { "Length": 1, "Events": [[0, "PlayAudio", "music"], [0, "PlayAudio", "manual"]] } } } } })"}}) {
    // The audio model takes its pool and listener from the scene's container, so the scene must be
    // open before Audio can be built. This is why Audio is an optional.
    Application->Assets().OpenScene("Stage");
    Step();
    Audio.emplace(*Application->World().Find<AudioContainer>());
    // Different levels let a gain show its channel: 0.8 for music and 1 for sounds.
    Audio->MixersModel.ChangeGroupVolume(AudioElementType::Music, 80);
    Audio->MixersModel.ChangeGroupVolume(AudioElementType::Sound, 100);
    Group = &Audio->AudioGroups.CreateGroup(true);
  }

  // The engine steps before the audio model, and both get the same time. A step of 0 seconds lets
  // loading and starting go on while no sound moves forward.
  void Pass(float seconds, int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      Application->Frames().Step(std::chrono::milliseconds(std::lround(seconds * 1000)));
      Audio->Update(seconds);
    }
  }
  // The frame of no length completes the loading, so times in the tests count from the start of
  // the sound. The group keeps the element, and a caller may ignore the result.
  AudioGroup::Element Loaded(std::string_view key, AudioEmission emission = {}) {
    AudioGroup::Element element = Group->CreateFromGuid(key, true, emission);
    Pass(0);
    return element;
  }
  // After each of so many frames; -1 where nothing sounds.
  std::vector<float> Gains(float seconds, int frames) {
    // Looks at the first active source alone, so a test with several sounds must know which one
    // started first.
    std::vector<float> gains;
    for (int i = 0; i < frames; ++i) {
      Pass(seconds);
      gains.push_back(Source() && Source()->IsSounding() ? Source()->Gain() : -1);
    }
    return gains;
  }
  // Pointwise also demands equal lengths, so a missing or additional frame fails the test.
  static auto Are(std::vector<float> gains) { return Pointwise(FloatNear(1e-4f), std::move(gains)); }
  static AudioSource* Source() { return AudioSource::Active().empty() ? nullptr : AudioSource::Active().front(); }

  std::optional<BaseAudioModel> Audio;
  AudioGroup* Group;
};

TEST_F(Playback, EachStartupStateStartsAtItsTimeAndTheEndGivesEverythingBack) {
  // Frames end at 0.4, 0.8, 1.2, 1.6 and 2 seconds. "auto" and "manual" ignore the delay and are
  // over by 1.2. "late" sounds from 0.5 to 1.5, so it is heard at 0.8 and 1.2.
  const struct {
    const char* Key;
    bool IsPlayed;
    std::vector<float> Gains;
  } cases[] = {
      {"auto", false, {1, 1, -1, -1, -1}}, {"manual", true, {1, 1, -1, -1, -1}}, {"late", true, {-1, 1, 1, -1, -1}}};
  for (const auto& [key, isPlayed, gains] : cases) {
    const auto element = Loaded(key, {.Delay = 0.5f});
    EXPECT_EQ(Source() == nullptr, isPlayed) << key;
    // The second Play must not take a second source.
    for (int i = 0; i < 2 && isPlayed; ++i) element->Play();
    EXPECT_EQ(AudioSource::Active().size(), 1u) << key;
    EXPECT_THAT(Gains(0.4f, 5), Are(gains)) << key;
    EXPECT_TRUE(element->Ended().IsCompleted());
    EXPECT_TRUE(Group->Elements().empty());
    // The count falls to 0 although `element` is still held here: an ended element lets go of its
    // sound.
    EXPECT_EQ(Audio->AudioLoadModel.UseCount(key), 0);
  }
  EXPECT_EQ(Audio->Pool->Owner().Children().size(), 2u) << "the template, and one source for them all";
  EXPECT_THAT(Logged, ElementsAre());
}

TEST_F(Playback, FadesAreStraightAndOutliveTheClearingOfTheirGroup) {
  const auto music = Loaded("music");
  // The fade takes 2 seconds up to the music volume of 0.8, which makes 0.2 for each half second.
  EXPECT_THAT(Gains(0.5f, 5), Are({0.2f, 0.4f, 0.6f, 0.8f, 0.8f}));
  Audio->MixersModel.ChangeGroupVolume(AudioElementType::Sound, 10);
  Audio->MixersModel.ChangeGroupVolume(AudioElementType::Music, 100);
  // No frame has passed, so the new volume must reach the playing source directly.
  EXPECT_EQ(Source()->Gain(), 1);
  Group->Stop();
  Group->Clear();
  // The fade of one second goes on after Clear. The frame that reaches 0 still has its source, and
  // the next one finds it gone.
  EXPECT_THAT(Gains(0.25f, 5), Are({0.75f, 0.5f, 0.25f, 0, -1}));

  Audio->MixersModel.ChangeGroupVolume(AudioElementType::Music, 0);
  const auto abrupt = Loaded("abrupt");
  EXPECT_EQ(abrupt->Data.State, AudioState::Started);
  abrupt->Stop(false);
  EXPECT_THAT(Gains(0.1f, 2), Are({0, -1})) << "a fade of no length ends, at no volume too";
}

TEST_F(Playback, WhatIsStoppedEarlyOrCannotBeLoadedLeavesWithoutASound) {
  const std::function<void(AudioElementModel&)> stops[] = {[](AudioElementModel& element) { element.Stop(false); },
                                                           [&](AudioElementModel&) { Group->Dispose(); }};
  for (const auto& stop : stops) {
    // No frame follows the creation, so the element is stopped while its sound is still loading.
    // Neither the end of the loading nor a later Play may start it.
    const auto element = Group->CreateFromGuid("music", true);
    ASSERT_FALSE(element->Data.IsLoaded);
    stop(*element);
    EXPECT_THAT(Gains(0.1f, 2), Are({-1, -1}));
    element->Play();
    EXPECT_EQ(Source(), nullptr);
    EXPECT_EQ(Audio->AudioLoadModel.UseCount("music"), 0);
    Pass(0);
  }
  // No description has this key. The element must still end, or code that waits for Ended would
  // wait forever.
  EXPECT_TRUE(Loaded("lost")->Ended().IsCompleted());
  EXPECT_TRUE(Group->Elements().empty());
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("lost")));
}

TEST_F(Playback, ABrokenFileIsReportedByNameAndSilenceTakesItsPlace) {
  const auto sound = Audio->AudioLoadModel.Load("files");
  Pass(0);
  ASSERT_EQ(sound->AudioClips.size(), 3u);
  EXPECT_FLOAT_EQ(sound->AudioClips[0]->Length(), 0.1f);
  EXPECT_THAT(sound->AudioClips[0]->Samples(), testing::Each(0.5f));
  EXPECT_EQ(sound->AudioClips[1]->Name(), "EmptyAudioClip");
  EXPECT_THAT(Logged, testing::Contains(HasSubstr("torn.ogg")));
  EXPECT_EQ(Logged.back(), "[AUDIO ENGINE]: corrupted audio clips in asset files");

  const auto element = Loaded("files");
  std::set<std::string> heard;
  for (int seed = 0; seed < 20; ++seed) {
    // Seeds, plays and then reads the name, in this order. The same seed must give the same clip,
    // and twenty seeds are enough to reach all three, the silent one included.
    const auto choose = [&] { return element->SetSeed(seed), element->Play(), Source()->Clip->Name(); };
    EXPECT_EQ(choose(), choose());
    heard.insert(choose());
  }
  EXPECT_EQ(heard.size(), 3u);
}

TEST_F(Playback, ARecipeSoundsAtItsNotes) {
  const auto sound = Audio->AudioLoadModel.Load("auto");
  Pass(0);
  const std::vector<float> samples = sound->AudioClips[0]->Samples();
  int rises = 0;
  // A wave rises through zero once in each period, so the count over one second is the pitch in
  // hertz. The ends of the clip may cost one.
  for (std::size_t i = 1; i < samples.size(); ++i) rises += samples[i - 1] < 0 && samples[i] >= 0;
  EXPECT_NEAR(rises, 440, 1);
  EXPECT_NEAR(std::ranges::max(samples), 0.3, 0.01);
  // A clip that stopped away from zero would end with a click.
  EXPECT_NEAR(samples.back(), 0, 1e-4);
}

TEST(RecipeTest, RoundsColoursAndEchoesAreHeardWhereTheyBelong) {
  constexpr int Rate = 8000;
  // How loud so many hertz are, in a tenth of a second from there.
  const auto hear = [](const Engine::Recipe& recipe, float from, float hertz) {
    std::string mistakes;
    const auto length = static_cast<int>(std::lround(recipe.Seconds(mistakes) * Rate));
    const std::vector<float> samples = recipe.Play(length, Rate);
    std::complex<float> sum;
    const int begin = static_cast<int>(std::lround(from * Rate));
    // Picks out one frequency, as one term of a Fourier transform does. The 800 samples hold whole
    // periods of 440, 880 and 1320 hertz, so these don't leak into one another. Dividing by half
    // the number of samples gives the amplitude of a sine.
    for (int i = begin; i < std::min(begin + Rate / 10, length); ++i)
      sum += samples[i] * std::polar(1.f, 6.2831853f * hertz * static_cast<float>(i) / Rate);
    return std::abs(sum) / (Rate / 20);
  };
  const Engine::Tone beep{.Notes = "A4 - A5", .Times = 2, .Step = 0.1f, .Length = 0.1f, .Volume = 1};
  const Engine::Tone bell{.Notes = "A4", .Length = 0.1f, .Volume = 1, .Color = 1.5f, .Overtone = 2};
  // A round of beep has three steps of 0.1 seconds: A4, a rest and A5. The second round therefore
  // has A4 at 0.3, the rest at 0.4 and A5 at 0.5, and anything heard at 0.6 is an echo. 1320 hertz
  // is three times A4, where a plain note has nothing. In the last case the note ends with the
  // recipe at 0.5, so its echo can be heard only at the start.
  const struct {
    const char* What;
    Engine::Recipe Recipe;
    float From, Hertz, Least, Most;
  } cases[] = {
      {"the second round", {{beep}}, 0.3f, 440, 0.25f, 0.4f},
      {"its rest", {{beep}}, 0.4f, 440, 0, 0.01f},
      {"its last note", {{beep}}, 0.5f, 880, 0.25f, 0.4f},
      {"a plain note", {{beep}}, 0, 1320, 0, 0.01f},
      {"a coloured one", {{bell}}, 0, 1320, 0.05f, 0.3f},
      {"a coloured one beside a plain one", {{beep, bell}}, 0, 1320, 0.05f, 0.3f},
      {"no room", {{beep}, 0.7f}, 0.6f, 880, 0, 0.001f},
      {"a room", {{beep}, 0.7f, 0.3f}, 0.6f, 880, 0.02f, 0.4f},
      {"the end of a loop at its beginning",
       {{{.Notes = "A5", .Length = 0.1f, .At = 0.4f}}, 0.5f, 0.3f},
       0,
       880,
       0.005f,
       1},
  };
  for (const auto& [what, recipe, from, hertz, least, most] : cases)
    EXPECT_THAT(hear(recipe, from, hertz), testing::AllOf(testing::Ge(least), testing::Le(most))) << what;
}

TEST_F(Playback, ARadioAvoidsItsLastClipsPausesAndStaysStopped) {
  const auto radio = Loaded("radio");
  std::string heard;
  // Clips last 1 second and a step 1.1, so each step finds the next clip. Their names have one
  // letter, which makes `heard` a list of plays.
  for (int i = 0; i < 12; ++i, Pass(1.1f)) heard += Source()->Clip->Name();
  for (std::size_t i = 0; i + 3 <= heard.size(); ++i) EXPECT_EQ(std::set(&heard[i], &heard[i] + 3).size(), 3u) << heard;
  // Otherwise Source() could still return the first radio.
  Group->RemoveItem(radio);

  const auto slow = Loaded("slow radio");
  // The first clip ends at 1 second, which the frame at 1.2 notices. After a pause of one second
  // the next clip starts in the frame at 2.4, so it is still heard at 3.2 and gone at 3.6.
  EXPECT_THAT(Gains(0.4f, 9), Are({0.8f, 0.8f, -1, -1, -1, 0.8f, 0.8f, 0.8f, -1}));
  slow->Stop(false);
  // These 6 seconds outlast both the pause and the fade of 5 seconds.
  EXPECT_THAT(Gains(0.4f, 15), testing::Each(-1)) << "the end of the pause starts nothing";
  EXPECT_TRUE(Group->Elements().empty());
}

TEST_F(Playback, APauseKeepsThePlaceAndALimitDropsThePlay) {
  const auto element = Loaded("auto");
  Pass(0.3f);
  Audio->AudioGroups.PauseGame();
  EXPECT_THAT(Gains(1, 3), testing::Each(-1));
  // A paused source is silent, but that must not be taken for its end.
  EXPECT_FALSE(element->Data.IsEnded.Value());
  Audio->AudioGroups.UnPauseGame();
  // 0.3 seconds were played before the pause, so the clip is heard at 0.6 and 0.9 and is over at
  // 1.2.
  EXPECT_THAT(Gains(0.3f, 4), Are({1, 1, -1, -1}));

  const auto limited = Loaded("manual");
  BaseAudioImplementModel gate;
  gate.Play(*limited, 0.25f);
  // A play through the closed gate is dropped, not kept for later.
  EXPECT_EQ(Source(), nullptr);
  gate.SoundsCreated = true;
  gate.Play(*limited, 0.25f);
  EXPECT_THAT(Gains(0.1f, 5), Are({1, 1, 1, -1, -1}));
  EXPECT_TRUE(Group->Elements().empty());
}

TEST_F(Playback, ASoundThatGetsDeeperGoesOnFromItsPlaceAndLastsLonger) {
  Loaded("auto");
  Pass(0.4f);
  Source()->SetPitch(0.5f);
  std::vector<float> times;
  for (; Source(); Pass(0.4f)) times.push_back(Source()->PlayTime());
  // At half the pitch, a frame of 0.4 seconds moves the place by 0.2. The old place of 0.4 stays,
  // and the clip is over at 1.
  EXPECT_THAT(times, Are({0.4f, 0.6f, 0.8f}));
}

TEST_F(Playback, ASoundIsWhereItsGroupOrItsObjectIsAndIsHeardFromTheListener) {
  AudioGroup& fixed = Audio->AudioGroups.CreateGroup(false, Engine::Vector3{11, 0, 0});
  fixed.CreateFromGuid("far", true);
  EXPECT_THAT(Gains(0, 1), Are({0.25f})) << "half by its bus, half by its distance";
  EXPECT_EQ(Source()->Pan(), 1);
  // Keeps the two "far" sounds from counting as started together, which would make them quieter.
  Pass(0.1f);

  Engine::Object& walker = AddObject("Walker");
  const auto steps = fixed.CreateFromGuid("far", true, {.Transform = walker});
  AddObject("Eye").Add<Engine::Camera>().Owner().SetRotation(Engine::Rotation::FromEuler({30, 90, 0}));
  Audio->Listener->SetFollow(walker);
  walker.SetPosition({11, 0, 1});
  // The listener is now 1 away from the first sound, so distance takes nothing and the bus leaves
  // 0.5. The sound lies towards negative z, which is to the right only because the camera is
  // turned by 90 degrees.
  EXPECT_THAT(Gains(0, 1), Are({0.5f}));
  EXPECT_NEAR(Source()->Pan(), 1, 1e-4);
  Destroy(walker);
  Pass(0, 2);
  // With its object gone, the element stays at the last place it had.
  EXPECT_EQ(steps->Data.CurrentPosition, (Engine::Vector3{11, 0, 1}));

  Loaded("auto");
  Audio->AudioGroups.ClearGroups();
  EXPECT_EQ(AudioSource::Active().size(), 1u) << "that of the indestructible group";
}

TEST_F(Playback, TheSameSoundStartedTogetherIsAsLoudAsOnce) {
  const AudioGroup::Element sounds[] = {Loaded("manual"), Loaded("manual"), Loaded("manual")};
  sounds[0]->Play();
  sounds[1]->Play();
  Pass(0.1f);
  sounds[2]->Play();
  std::vector<float> gains;
  for (const AudioSource* source : AudioSource::Active()) gains.push_back(source->Gain());
  // The first two share the loudness of one. The third starts a tenth of a second later and counts
  // alone.
  EXPECT_THAT(gains, Are({0.5f, 0.5f, 1}));
}

TEST_F(Playback, SnapshotsBlendOverTheirTime) {
  Engine::AudioMixer& mixer = *Audio->Pool->Mixer;
  AudioSnapshotsModel snapshots(mixer, {{.IdleSnapshot = "Idle", .TimeToIdleSnapshot = 2}}, 0);
  snapshots.ChangeState(AudioActivitySnapshotState::Idle);
  Pass(1);
  // Halfway from 1 to 0.2, Master is at 0.6, and Far halves it.
  EXPECT_FLOAT_EQ(mixer.Gain("Master/Far"), 0.3f);
  snapshots.AddAdditiveSnapshot("Rain", 0.5f);
  snapshots.AddAdditiveSnapshot("Rain", 9);
  snapshots.ResetSnapshots();
  // The weights are 1 for Idle and 0.5 for Rain: (0.2 + 0.8 * 0.5) / 1.5 = 0.4. The second Rain is
  // ignored, since a snapshot enters the blend once.
  EXPECT_FLOAT_EQ(mixer.Gain("Master"), 0.4f);
  snapshots.ChangeActivity(7);
  // Activity 7 isn't described, so the default one returns in its Active state, which takes no
  // time. Rain stays mixed in.
  EXPECT_FLOAT_EQ(mixer.Gain("Master"), 1.4f / 1.5f);
  EXPECT_THROW(AudioSnapshotsModel(mixer, {{}, {}}, 0), Framework::DuplicateKeyError);
  EXPECT_THROW(AudioSnapshotsModel(mixer, {{}}, 1), Framework::KeyNotFoundError);
}

TEST_F(Playback, ClipsPlayTheirSoundsWhichStayLoadedWithTheirObject) {
  AnimationParamsRegistrarController registrar(*Audio, *Group);
  registrar.Activate();
  const auto made = Application->Assets().Instantiate("Door", nullptr);
  Pass(0);
  Engine::Object& door = Application->World().Find<AnimationParams>()->Owner();
  // Each key that a PlayAudio event names is listed once. "auto" is missing because it belongs to
  // a SetActive event.
  EXPECT_THAT(door.Find<AnimationParams>()->AudioIds, ElementsAre("manual", "late", "music"));
  EXPECT_EQ(Audio->AudioLoadModel.UseCount("manual"), 1);
  door.Find<Engine::Animation>()->Play("Open");
  Pass(0.5f, 2);
  // The events at 0 and 0.9 have both fired after 1 second, and the first sound isn't over yet.
  EXPECT_EQ(AudioSource::Active().size(), 2u);
  Destroy(door);
  Pass(1, 3);
  EXPECT_EQ(Audio->AudioLoadModel.UseCount("manual"), 0);
}

TEST_F(Playback, ATuneEndsWithTheObjectWhoseClipPlaysItAndASoundGoesOn) {
  AnimationParamsRegistrarController registrar(*Audio, *Group);
  registrar.Activate();
  const auto made = Application->Assets().Instantiate("Door", nullptr);
  Pass(0);
  Engine::Object& door = Application->World().Find<AnimationParams>()->Owner();
  door.Find<Engine::Animation>()->Play("Sing");
  Pass(0.1f);
  EXPECT_EQ(AudioSource::Active().size(), 2u);
  Destroy(door);
  Pass(0.4f);
  // The music is a loop, so it would never end by itself. Destroying the object starts its fade of
  // one second, while "manual" plays to its own end.
  EXPECT_EQ(AudioSource::Active().size(), 2u) << "the tune fades";
  Pass(0.4f, 3);
  EXPECT_EQ(AudioSource::Active().size(), 0u);
}

}  // namespace
}  // namespace AudioCore
