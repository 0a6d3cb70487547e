#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/World/Characters/Weapons/ContainerWeaponSettings.h"

namespace Zendrik::Game {

// A weapon that belongs to a set of equipment is found by the id of this set, and one from the workshop by its own id.
struct WeaponViewDescription : ViewDescription {
  Ref<WeaponAudioDescriptionSo> AudioDescription;
  std::string LocaleId;
  std::string DescriptionLocaleId;
  SpriteReference Icon;
  Ref<Game::ContainerWeaponSettings> ContainerWeaponSettings;
  TemplateReference CraftPrefab;  // shown while the weapon is upgraded

  // The icon stays loaded for as long as the weapon's description.
  static Framework::Awaiter<Engine::Sprite*> LoadIconWeaponAsync(std::string_view weaponId);

  using Self = WeaponViewDescription;
  static constexpr Members<&Self::AudioDescription, &Self::LocaleId, &Self::DescriptionLocaleId, &Self::Icon,
                           &Self::ContainerWeaponSettings, &Self::CraftPrefab>
      DeclareFields;

 private:
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

}  // namespace Zendrik::Game
