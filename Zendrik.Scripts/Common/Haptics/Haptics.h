#pragma once

#include <vector>

#include "Engine/Content/DataAsset.h"

namespace Zendrik::Game {

enum class HapticPreset {
  Selection,
  Success,
  Warning,
  Failure,
  LightImpact,
  MediumImpact,
  HeavyImpact,
  RigidImpact,
  SoftImpact
};

// One step of a vibration pattern. The device vibrates for Time seconds, then rests for SilenceTime seconds. With
// IsEmphasis, it gives a single short knock instead of vibrating.
struct HapticPoint {
  float Amplitude = 0;
  float Frequencies = 0;
  float Time = 0;
  float SilenceTime = 0;
  bool IsEmphasis = false;

  using Self = HapticPoint;
  static constexpr Framework::Members<&Self::Amplitude, &Self::Frequencies, &Self::Time, &Self::SilenceTime,
                                      &Self::IsEmphasis>
      DeclareFields;
  bool operator==(const HapticPoint&) const = default;
};

class HapticClip : public Engine::DataAsset {
 public:
  std::vector<HapticPoint> Points;

  static constexpr Framework::Members<&HapticClip::Points> DeclareFields;
};

// Makes the device vibrate.
class IHaptics {
 public:
  virtual ~IHaptics() = default;
  // Amplitudes and frequencies are from 0 to 1.
  virtual void PlayConstant(float amplitude, float frequency, float seconds) = 0;
  virtual void PlayEmphasis(float amplitude, float frequency) = 0;
  virtual void PlayPreset(HapticPreset preset) = 0;
  virtual void PlayClip(const HapticClip& clip) = 0;
  virtual bool IsPlayingClip() const = 0;
  virtual void Stop() = 0;

  // Set by whoever implements this interface, and null if nobody does.
  static inline IHaptics* Device = nullptr;
  // Returns null if the player has switched vibration off.
  static IHaptics* IfWanted();
};

}  // namespace Zendrik::Game
