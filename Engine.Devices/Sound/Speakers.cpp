#include "Engine.Devices/Sound/Speakers.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {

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
  for (const auto& [id, voice] : _voices) alDeleteSources(1, &voice.Name);
  for (const auto& [id, buffer] : _buffers) alDeleteBuffers(1, &buffer.Name);
  alcMakeContextCurrent(nullptr);
  if (_context) alcDestroyContext(static_cast<ALCcontext*>(_context));
  if (_device) alcCloseDevice(static_cast<ALCdevice*>(_device));
}

void Speakers::Follow() {
  std::erase_if(_voices, [](const auto& entry) {
    const auto& [source, clipId, take, name] = entry.second;
    if (source && source->IsSounding() && source->Take() == take && source->Clip.InstanceId() == clipId) return false;
    alDeleteSources(1, &name);
    return true;
  });
  std::erase_if(_buffers, [](const auto& entry) {
    if (!entry.second.Clip) alDeleteBuffers(1, &entry.second.Name);
    return !entry.second.Clip;
  });

  for (AudioSource* source : AudioSource::Active()) {
    if (source->IsDestroyed() || !source->IsSounding()) continue;
    const auto [entry, isNew] =
        _voices.try_emplace(source->InstanceId(), Voice{source, source->Clip.InstanceId(), source->Take()});
    ALuint& voice = entry->second.Name;
    if (isNew) alGenSources(1, &voice);
    const float pan = source->Pan();
    alSource3f(voice, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
    alSourcef(voice, AL_GAIN, source->Gain());
    alSourcef(voice, AL_PITCH, source->Pitch());
    alSourcei(voice, AL_LOOPING, source->Loops);
    if (!isNew) continue;
    alSourcei(voice, AL_BUFFER, static_cast<ALint>(BufferOf(*source->Clip)));
    // One that was due between two frames is heard late rather than without its beginning.
    alSourcef(voice, AL_SEC_OFFSET, std::max(source->PlayTime() - Time::UnscaledDelta() * source->Pitch(), 0.f));
    alSourcePlay(voice);
  }
}

unsigned Speakers::BufferOf(AudioClip& clip) {
  const auto [entry, isNew] = _buffers.try_emplace(clip.InstanceId(), Buffer{clip});
  if (isNew) {
    const std::span<const float> samples = clip.Samples();
    alGenBuffers(1, &entry->second.Name);
    alBufferData(entry->second.Name, clip.Channels() == 1 ? AL_FORMAT_MONO_FLOAT32 : AL_FORMAT_STEREO_FLOAT32,
                 samples.data(), static_cast<ALsizei>(samples.size_bytes()), clip.Frequency());
  }
  return entry->second.Name;
}

std::vector<float> Speakers::Record(double seconds) {
  const auto count = static_cast<ALCsizei>(std::lround(seconds * RecordingRate));
  std::vector<float> samples(2 * static_cast<std::size_t>(count));
  alcRenderSamplesSOFT(static_cast<ALCdevice*>(_device), samples.data(), count);
  return samples;
}

}  // namespace Engine
