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

// One step of a pattern: it vibrates for a time, or gives one short knock, and is silent for a time.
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

// The vibration of the device.
class IHaptics {
 public:
  virtual ~IHaptics() = default;
  // Amplitudes and frequencies go from 0 to 1.
  virtual void PlayConstant(float amplitude, float frequency, float seconds) = 0;
  virtual void PlayEmphasis(float amplitude, float frequency) = 0;
  virtual void PlayPreset(HapticPreset preset) = 0;
  virtual void PlayClip(const HapticClip& clip) = 0;
  virtual bool IsPlayingClip() const = 0;
  virtual void Stop() = 0;

  // Set by whoever starts the device's vibration; null where there is none.
  static inline IHaptics* Device = nullptr;
  // Null as well while the player has vibration switched off.
  static IHaptics* IfWanted();
};

}  // namespace Zendrik::Game
