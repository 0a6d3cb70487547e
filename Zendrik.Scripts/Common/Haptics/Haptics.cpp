/*
 * Decides from the game's settings whether callers get the haptics device.
 */
#include "Zendrik.Scripts/Common/Haptics/Haptics.h"

#include "Orvane.Framework/Fields/FieldType.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<HapticClip> classes;

}  // namespace

IHaptics* IHaptics::IfWanted() {
  const GameManager* game = GameManager::Instance();
  // Without a game or its settings, the result is null, as with vibration off.
  const GameSettings* settings = game ? game->GameSettings.Get() : nullptr;
  return settings && settings->Settings.Vibration ? Device : nullptr;
}

}  // namespace Zendrik::Game
