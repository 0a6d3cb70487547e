/*
 * Names the fields through which haptic clips and their points are read, and hands out the
 * vibration device only while the player's settings allow it.
 */
#include "Zendrik.Scripts/Haptics/Haptics.h"

#include "Orvane.Framework/Fields/FieldType.h"
#include "Zendrik.Scripts/Application/GameManager.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<HapticClip> classes;

}  // namespace

void HapticPoint::DeclareFields(Framework::Fields<HapticPoint> fields) {
  fields("Amplitude", &HapticPoint::Amplitude);
  fields("Frequencies", &HapticPoint::Frequencies);
  fields("Time", &HapticPoint::Time);
  fields("SilenceTime", &HapticPoint::SilenceTime);
  fields("IsEmphasis", &HapticPoint::IsEmphasis);
}

void HapticClip::DeclareFields(Framework::Fields<HapticClip> fields) {
  fields("Points", &HapticClip::Points);
}

// Null without a game manager, without settings or with Vibration off, so callers must check the
// result. The setting is read anew at each call.
IHaptics* IHaptics::IfWanted() {
  const GameManager* game = GameManager::Instance();
  const GameSettings* settings = game ? game->GameSettings.Get() : nullptr;
  return settings && settings->Settings.Vibration ? Device : nullptr;
}

}  // namespace Zendrik::Game
