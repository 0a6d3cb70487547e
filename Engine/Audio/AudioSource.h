#pragma once

#include <span>
#include <string>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

// An AudioSource plays a sound at the place of its object, and an AudioListener is the player's ears.
//
// How far a sound has played follows from the time of the frame loop, Time::UnscaledNow, and not from a sound device.
// So it also ends at the right time if there is none. The device (Engine.Devices/Sound) only plays what the sources
// say.
namespace Engine {

class AudioClip;
class AudioMixer;

// How a sound becomes quieter with its distance. Logarithmic is how it is in nature. With Linear and Custom, nothing is
// heard from MaxDistance on. Until there, Linear gets quieter evenly, and Custom quickly at first and slowly in the
// end.
enum class AudioRolloffMode { Logarithmic, Linear, Custom };

// Sounds are heard from the place of this object. Without an active listener, they are heard from the middle of the
// world, (0, 0, 0).
class AudioListener : public Component {
 public:
  void OnEnabled() override;
};

class AudioSource : public Component {
 public:
  Ref<AudioClip> Clip;
  float Volume = 1;
  bool Loops = false;
  bool IsMuted = false;
  bool PlaysAutomatically = false;  // if true, it plays whenever it becomes active
  float SpatialBlend = 0;           // 0 sounds the same everywhere; at 1, place and distance count fully
  float Spread = 0;                 // how wide the sound is, in degrees; at 180, it comes from all sides
  AudioRolloffMode Rolloff = AudioRolloffMode::Logarithmic;
  float MinDistance = 1, MaxDistance = 500;  // loudest within the first, and not quieter beyond the second
  Ref<AudioMixer> Mixer;
  std::string MixerGroup;  // the path of one of the mixer's groups, such as "Master/Music"

  // Plays the clip from its beginning, or from the time that SetPlayTime has set while the clip wasn't playing. Does
  // nothing if the source isn't active.
  void Play();
  // Plays the clip later, when Time::UnscaledNow has reached this time. Until then, IsPlaying already returns true.
  void PlayScheduled(double clockTime);
  void Stop();
  bool IsPlaying() const;
  float PlayTime() const;  // in seconds
  void SetPlayTime(float seconds);
  float Pitch() const { return _pitch; }
  // How fast and high the clip plays: 2 is twice as fast.
  void SetPitch(float pitch);

  // Also returns silent sources. This function and those below are for a sound device.
  static std::span<AudioSource* const> Active();
  // Unlike IsPlaying, this is false while a scheduled clip still waits.
  bool IsSounding() const;
  // This number changes whenever the clip starts again or jumps to another place, so that the sound device does the
  // same.
  int StartCount() const { return _startCount; }
  // How loud the listener hears this source. If several sources start the same clip at the same moment, they are
  // together only as loud as one.
  float Gain() const;
  // The side from which the listener hears the source: -1 is the left one, 0 the middle, and 1 the right one.
  float Pan() const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<AudioSource> fields);

 private:
  double Played() const;
  std::ptrdiff_t SoundingAlike() const;
  Vector3 FromListener() const;
  float ShareAtDistance(float distance) const;

  float _pitch = 1;
  bool _isStarted = false;
  double _since = 0;  // at this time, it was or will be at _from
  double _from = 0;   // how many seconds of the clip had played at that time
  int _startCount = 0;
};

}  // namespace Engine
