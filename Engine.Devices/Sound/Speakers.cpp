#include "Engine.Devices/Sound/Speakers.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cstdlib>
#include <system_error>
#include <thread>

#include "Engine/Application/Application.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {
namespace {

constexpr float LoudestGain = 16;  // OpenAL's own limit is 1, and a mixer may amplify

ALCdevice* DeviceOf(void* context) {
  return alcGetContextsDevice(static_cast<ALCcontext*>(context));
}

// Returns null if the system has no sound device.
void* OpenDevice() {
  ALCdevice* const device = alcOpenDevice(nullptr);
  ALCcontext* const context = device ? alcCreateContext(device, nullptr) : nullptr;
  if (device && !context) alcCloseDevice(device);
  return context;
}

void CloseDevice(void* context) {
  ALCdevice* const device = DeviceOf(context);
  alcDestroyContext(static_cast<ALCcontext*>(context));
  alcCloseDevice(device);
}

// The sound device is opened and closed in a thread of its own: if the system's sound server hangs, these calls may
// never return, and the game must go on. If the system allows no more threads, returns a future that isn't valid.
template <class F>
std::future<std::invoke_result_t<F>> RunAside(F function) {
  std::packaged_task<std::invoke_result_t<F>()> task(std::move(function));
  std::future<std::invoke_result_t<F>> result = task.get_future();
  try {
    std::thread(std::move(task)).detach();
  } catch (const std::system_error&) {
    return {};
  }
  return result;
}

}  // namespace

Speakers::Speakers(Kind kind) {
  // OpenAL notices that PipeWire was restarted only if it uses it as a PulseAudio server. The comma means that all
  // other drivers follow if there is no such server.
  setenv("ALSOFT_DRIVERS", "pulse,", /*overwrite=*/0);
  constexpr ALCint recording[] = {
      ALC_FREQUENCY, RecordingRate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0};
  if (kind == Kind::Recording) {
    // Nobody hears a recording: this device only mixes the game's sound, and Record returns it.
    Use(alcCreateContext(alcLoopbackOpenDeviceSOFT(nullptr), recording));
  } else {
    _opening = RunAside(&OpenDevice);  // HasDevice takes the device when it is open
  }
  _frames = FrameLoop::Current().At(FramePoint::EndOfFrame).Listen(Framework::On<&Speakers::FollowSources>(this));
}

// If the system's sound server hangs, gives up after some seconds, so that the game can end.
Speakers::~Speakers() {
  constexpr std::chrono::seconds patience(3);
  if (_opening.valid()) {
    const bool hangs = _opening.wait_for(patience) == std::future_status::timeout;
    if (hangs) return;
    _context = _opening.get();  // is closed below
  }
  if (!_context) return;
  DeleteSounds();
  const std::future<void> closing = RunAside([context = _context] { CloseDevice(context); });
  if (closing.valid()) closing.wait_for(patience);
}

// From now on, sounds are played with this context. Without one, the game is silent.
void Speakers::Use(void* context) {
  _context = context;
  if (!context) return;
  _isWorthRetrying = true;  // if this device is lost, it may come back
  alcMakeContextCurrent(static_cast<ALCcontext*>(context));
  alDistanceModel(AL_NONE);  // an AudioSource works out itself how loud it is at its distance
}

// Deletes all sounds and their samples, so that their device can be closed.
void Speakers::DeleteSounds() {
  _loading.Stop();
  // The first argument says how many are deleted. It is 0 for a sound that hasn't begun yet, and so has no Name.
  for (const auto& [id, voice] : _voices) alDeleteSources(voice.Name != 0, &voice.Name);
  for (const auto& [id, buffer] : _buffers) alDeleteBuffers(buffer.Name != 0, &buffer.Name);
  _voices.clear();
  _buffers.clear();
  alcMakeContextCurrent(nullptr);
}

// Returns true if sounds can be played now. If the device was lost, tries every 10 s to open it anew.
bool Speakers::HasDevice() {
  const double now = Time::UnscaledNow();
  if (_opening.valid()) {
    const bool isOver = _opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    if (!isOver) return false;  // every call of OpenAL might have to wait for the other thread
    Use(_opening.get());
    // If there is a device, Use has set _isWorthRetrying. If there is none, trying again makes sense only if opening
    // has taken very long: the system's sound server must have hung, so there may be a device after all.
    _isWorthRetrying |= now >= _nextTry;
  }

  ALCint isConnected = ALC_FALSE;
  if (_context) alcGetIntegerv(DeviceOf(_context), ALC_CONNECTED, 1, &isConnected);
  if (isConnected) return true;

  const bool triesAgain = _isWorthRetrying && now >= _nextTry;
  if (triesAgain) {
    _nextTry = now + 10;
    if (_context) DeleteSounds();
    _opening = RunAside([lost = std::exchange(_context, nullptr)] {
      if (lost) CloseDevice(lost);
      return OpenDevice();
    });
  }
  return false;
}

// Called in each frame. Makes OpenAL play what the AudioSources of the application play.
void Speakers::FollowSources() {
  if (!HasDevice()) return;

  // In a paused application, sounds go on and new ones begin, but nobody hears them.
  alListenerf(AL_GAIN, Application::Current().IsPaused() ? 0 : 1);
  ForgetEnded();
  for (AudioSource* source : AudioSource::Active()) {
    if (!source->IsDestroyed() && source->IsSounding()) StartOrAdjust(*source);
  }
}

// Ends the sounds whose source has stopped or plays something else now, and deletes the samples of destroyed clips.
void Speakers::ForgetEnded() {
  std::erase_if(_voices, [](const auto& entry) {
    const Voice& voice = entry.second;
    const Ref<AudioSource>& source = voice.Source;
    const bool isStillPlaying = source && source->IsSounding() && source->StartCount() == voice.Take &&
                                source->Clip.InstanceId() == voice.ClipId;
    if (isStillPlaying) return false;
    if (voice.Name) alDeleteSources(1, &voice.Name);
    return true;
  });
  std::erase_if(_buffers, [](const auto& entry) {
    const auto& [clip, name] = entry.second;
    if (!clip && name) alDeleteBuffers(1, &name);
    return !clip;
  });
}

// Starts the sound of a source if it isn't playing yet, and then adjusts it to what the source says now. If the source
// has played something else before, ForgetEnded has already removed that voice.
void Speakers::StartOrAdjust(AudioSource& source) {
  // Where in the clip the sound begins. A source that has just started may already count some milliseconds as played.
  // So the time of one frame is subtracted, and the sound begins at 0.
  const float begin = std::max(source.PlayTime() - Time::UnscaledDelta() * source.Pitch(), 0.f);
  const Voice newVoice{
      .Source = source, .ClipId = source.Clip.InstanceId(), .Take = source.StartCount(), .Begin = begin};
  // If the source has a voice already, this keeps the old one. So a sound whose samples are computed for some frames
  // still starts at the place where it had to begin in the first one.
  Voice& voice = _voices.try_emplace(source.InstanceId(), newVoice).first->second;

  const bool isNew = voice.Name == 0;
  if (isNew) {
    const unsigned buffer = BufferOf(*source.Clip);
    if (buffer == 0) return;  // the samples aren't ready yet
    alGenSources(1, &voice.Name);
    alSourcei(voice.Name, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcef(voice.Name, AL_SEC_OFFSET, voice.Begin);
    alSourcef(voice.Name, AL_MAX_GAIN, LoudestGain);
  }

  // The sound comes from a point at the distance 1 in front of the listener. `pan` says how far to the left or right.
  const float pan = source.Pan();
  alSource3f(voice.Name, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
  alSourcef(voice.Name, AL_GAIN, source.Gain());
  alSourcef(voice.Name, AL_PITCH, source.Pitch());
  alSourcei(voice.Name, AL_LOOPING, source.Loops);
  if (isNew) alSourcePlay(voice.Name);
}

// Returns OpenAL's number for the samples of a clip, or 0 as long as they are still computed.
unsigned Speakers::BufferOf(AudioClip& clip) {
  constexpr float longestAtOnce = 2;  // the samples of a clip of so many seconds are computed within the frame
  const auto [entry, isNew] = _buffers.try_emplace(clip.InstanceId(), Buffer{clip});
  if (!isNew) return entry->second.Name;
  if (clip.Length() > longestAtOnce) {
    _loading.Start(FillSoon(clip));
  } else {
    Fill(clip, clip.Samples());
  }
  return entry->second.Name;
}

Framework::Awaiter<> Speakers::FillSoon(Ref<AudioClip> clip) {
  const std::vector<float> samples = co_await clip->SamplesSoon();
  if (clip) Fill(*clip, samples);  // it may have been destroyed meanwhile
}

// Copies the samples of a clip to OpenAL, as whole numbers.
void Speakers::Fill(const AudioClip& clip, const std::vector<float>& samples) {
  const auto toWholeNumber = [](float sample) {
    return static_cast<std::int16_t>(32767 * std::clamp(sample, -1.f, 1.f));
  };
  std::vector<std::int16_t> rounded(samples.size());
  std::ranges::transform(samples, rounded.begin(), toWholeNumber);
  ALuint& name = _buffers.at(clip.InstanceId()).Name;
  alGenBuffers(1, &name);
  alBufferData(name, clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, rounded.data(),
               static_cast<ALsizei>(2 * rounded.size()), clip.Frequency());
}

std::vector<float> Speakers::Record(double seconds) {
  const auto count = static_cast<ALCsizei>(std::lround(seconds * RecordingRate));
  std::vector<float> samples(2 * static_cast<std::size_t>(count));  // left and right in turn
  alcRenderSamplesSOFT(DeviceOf(_context), samples.data(), count);
  return samples;
}

}  // namespace Engine
