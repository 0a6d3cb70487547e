/*
 * Gets a weapon's icon in two awaited steps: first the description for the id, then its sprite.
 */
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ContainerWeaponSettings, WeaponViewDescription> classes;

}  // namespace

Framework::Awaiter<Engine::Sprite*> WeaponViewDescription::LoadIconWeaponAsync(std::string_view weaponId) {
  const auto weapon = co_await ViewDescriptionManager::GetViewDescription<WeaponViewDescription>(weaponId);
  // Without a description there is nothing to load from, so the result is null.
  co_return weapon ? co_await weapon->_sprites.LoadAssetAsync(weapon->Icon) : nullptr;
}

}  // namespace Zendrik::Game
