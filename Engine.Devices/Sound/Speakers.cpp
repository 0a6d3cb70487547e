#include "Engine.Devices/Sound/Speakers.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>

#include "Engine/Application/Application.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {
namespace {

constexpr float LoudestGain = 16;  // OpenAL's own limit is 1, and a mixer may amplify

}  // namespace

Speakers::Speakers(Kind kind) {
  constexpr ALCint recording[] = {
      ALC_FREQUENCY, RecordingRate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0};
  ALCdevice* const device = kind == Kind::System ? alcOpenDevice(nullptr) : alcLoopbackOpenDeviceSOFT(nullptr);
  ALCcontext* const context = device ? alcCreateContext(device, kind == Kind::System ? nullptr : recording) : nullptr;
  _device = device;
  _context = context;
  if (!context) return;
  alcMakeContextCurrent(context);
  alDistanceModel(AL_NONE);  // sources know their own
  _frames = FrameLoop::Current().At(FramePoint::EndOfFrame).Listen(Framework::On<&Speakers::Follow>(this));
}

Speakers::~Speakers() {
  for (const auto& [id, voice] : _voices) alDeleteSources(voice.Name != 0, &voice.Name);
  for (const auto& [id, buffer] : _buffers) alDeleteBuffers(buffer.Name != 0, &buffer.Name);
  alcMakeContextCurrent(nullptr);
  if (_context) alcDestroyContext(static_cast<ALCcontext*>(_context));
  if (_device) alcCloseDevice(static_cast<ALCdevice*>(_device));
}

void Speakers::Follow() {
  // A paused application goes on, and begins new sounds.
  alListenerf(AL_GAIN, Application::Current().IsPaused() ? 0 : 1);

  std::erase_if(_voices, [](const auto& entry) {
    const Voice& voice = entry.second;
    const Ref<AudioSource>& source = voice.Source;
    if (source && source->IsSounding() && source->Take() == voice.Take && source->Clip.InstanceId() == voice.ClipId) {
      return false;
    }
    if (voice.Name) alDeleteSources(1, &voice.Name);
    return true;
  });
  std::erase_if(_buffers, [](const auto& entry) {
    const auto& [clip, name] = entry.second;
    if (!clip && name) alDeleteBuffers(1, &name);
    return !clip;
  });

  for (AudioSource* source : AudioSource::Active()) {
    if (source->IsDestroyed() || !source->IsSounding()) continue;
    // One that was due between two frames, or is still being worked out, is heard late rather than without its
    // beginning.
    const float begin = std::max(source->PlayTime() - Time::UnscaledDelta() * source->Pitch(), 0.f);
    Voice& voice =
        _voices.try_emplace(source->InstanceId(), Voice{source, source->Clip.InstanceId(), source->Take(), begin})
            .first->second;
    const bool isNew = voice.Name == 0;
    if (isNew) {
      const unsigned buffer = BufferOf(*source->Clip);
      if (buffer == 0) continue;
      alGenSources(1, &voice.Name);
      alSourcei(voice.Name, AL_BUFFER, static_cast<ALint>(buffer));
      alSourcef(voice.Name, AL_SEC_OFFSET, voice.Begin);
      alSourcef(voice.Name, AL_MAX_GAIN, LoudestGain);
    }
    const float pan = source->Pan();
    alSource3f(voice.Name, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
    alSourcef(voice.Name, AL_GAIN, source->Gain());
    alSourcef(voice.Name, AL_PITCH, source->Pitch());
    alSourcei(voice.Name, AL_LOOPING, source->Loops);
    if (isNew) alSourcePlay(voice.Name);
  }
}

unsigned Speakers::BufferOf(AudioClip& clip) {
  constexpr float LongestOfAFrame = 2;  // seconds of sound that are worked out at once
  const auto [entry, isNew] = _buffers.try_emplace(clip.InstanceId(), Buffer{clip});
  if (!isNew) return entry->second.Name;
  if (clip.Length() > LongestOfAFrame) {
    _loading.Start(FillSoon(clip));
  } else {
    Fill(clip, clip.Samples());
  }
  return entry->second.Name;
}

Framework::Awaiter<> Speakers::FillSoon(Ref<AudioClip> clip) {
  const std::vector<float> samples = co_await clip->SamplesSoon();
  if (clip) Fill(*clip, samples);
}

void Speakers::Fill(const AudioClip& clip, const std::vector<float>& samples) {
  std::vector<std::int16_t> rounded(samples.size());
  std::ranges::transform(samples, rounded.begin(),
                         [](float sample) { return static_cast<std::int16_t>(32767 * std::clamp(sample, -1.f, 1.f)); });
  ALuint& name = _buffers.at(clip.InstanceId()).Name;
  alGenBuffers(1, &name);
  alBufferData(name, clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, rounded.data(),
               static_cast<ALsizei>(2 * rounded.size()), clip.Frequency());
}

std::vector<float> Speakers::Record(double seconds) {
  const auto count = static_cast<ALCsizei>(std::lround(seconds * RecordingRate));
  std::vector<float> samples(2 * static_cast<std::size_t>(count));
  alcRenderSamplesSOFT(static_cast<ALCdevice*>(_device), samples.data(), count);
  return samples;
}

}  // namespace Engine
