#include "Zendrik.Scripts/Play/ControllerHaptics.h"

#include "Zendrik.Scripts/Common/Haptics/VibrationPattern.h"

namespace Zendrik::Game {

// Game controllers have no ready-made vibrations, so each preset is replaced by one that feels similar. The numbers are
// its strength from 0 to 1, its frequency from 0 (a slow shaking) to 1 (a fast buzzing), and its seconds. With 0
// seconds, it is a single short knock.
void ControllerHaptics::PlayPreset(HapticPreset preset) {
  switch (preset) {
    case HapticPreset::Selection:
      return PlayConstant(0.3f, 1, 0);
    case HapticPreset::Success:
      return PlayConstant(0.7f, 0, 0.1f);
    case HapticPreset::Warning:
      return PlayConstant(0.7f, 0, 0.2f);
    case HapticPreset::Failure:
      return PlayConstant(1, 0, 0.3f);
    case HapticPreset::LightImpact:
      return PlayConstant(0.35f, 0, 0);
    case HapticPreset::MediumImpact:
      return PlayConstant(0.55f, 0, 0);
    case HapticPreset::HeavyImpact:
      return PlayConstant(1, 0, 0);
    case HapticPreset::RigidImpact:
      return PlayConstant(1, 1, 0);
    case HapticPreset::SoftImpact:
      return PlayConstant(0.25f, 0, 0);
  }
}

void ControllerHaptics::PlayClip(const HapticClip& clip) {
  Stop();
  _clip = Engine::Routine(PlayVibration(clip.Points));
}

void ControllerHaptics::Stop() {
  _clip.Stop();
  _controllers.Rumble(0, 0, 0);
}

}  // namespace Zendrik::Game
