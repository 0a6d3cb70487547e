#pragma once

#include <span>
#include <string>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

// Sources keep their time by the frame loop's real time, which is the audio clock: they play and end alike with a sound
// device and without. A device only follows them.
namespace Engine {

class AudioClip;
class AudioMixer;

// Custom is a soft curve that reaches silence at the greatest distance.
enum class AudioRolloffMode { Logarithmic, Linear, Custom };

// Where sounds are heard from; without one, at the origin.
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
  bool PlaysAutomatically = false;  // whenever it becomes active
  float SpatialBlend = 0;           // from the same everywhere to wholly at its object's place
  float Spread = 0;                 // degrees; at 180 it comes from no side
  AudioRolloffMode Rolloff = AudioRolloffMode::Logarithmic;
  float MinDistance = 1, MaxDistance = 500;
  Ref<AudioMixer> Mixer;
  std::string MixerGroup;  // a path

  // From the time that was set, which is 0 after Stop and after the end. Does nothing unless the source is active.
  void Play();
  // It counts as playing while it waits.
  void PlayScheduled(double clockTime);
  void Stop();
  bool IsPlaying() const;
  // Seconds into the clip.
  float PlayTime() const;
  void SetPlayTime(float seconds);
  float Pitch() const { return _pitch; }
  // It goes on from where it is, and so ends earlier or later than it would have.
  void SetPitch(float pitch);

  // For a sound device.
  static std::span<AudioSource* const> Active();
  bool IsSounding() const;
  // Rises whenever it starts or jumps.
  int Take() const { return _take; }
  // With its group's volume and its distance. Several that start the same clip together are as loud as one.
  float Gain() const;
  // From -1, wholly to the listener's left, to 1.
  float Pan() const;

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<AudioSource> fields);

 private:
  double Played() const;
  std::ptrdiff_t SoundingAlike() const;
  Vector3 FromListener() const;

  float _pitch = 1;
  bool _isStarted = false;
  double _since = 0;  // the clock's time at which it was, or will be, at _from
  double _from = 0;
  int _take = 0;
};

}  // namespace Engine
