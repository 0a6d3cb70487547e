#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/World/Characters/Weapons/ContainerWeaponSettings.h"

namespace Zendrik::Game {

// A weapon, under the id of its set of equipment, or of the building that makes it.
struct WeaponViewDescription : ViewDescription {
  Ref<WeaponAudioDescriptionSo> AudioDescription;
  std::string LocaleId;
  std::string DescriptionLocaleId;
  SpriteReference Icon;
  Ref<Game::ContainerWeaponSettings> ContainerWeaponSettings;
  TemplateReference CraftPrefab;  // shown while the weapon is upgraded

  // Null where there is no such weapon or icon. The icon stays for as long as the description.
  static Framework::Awaiter<Engine::Sprite*> LoadIconWeaponAsync(std::string_view weaponId);

  using Self = WeaponViewDescription;
  static constexpr Members<&Self::AudioDescription, &Self::LocaleId, &Self::DescriptionLocaleId, &Self::Icon,
                           &Self::ContainerWeaponSettings, &Self::CraftPrefab>
      DeclareFields;

 private:
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

}  // namespace Zendrik::Game
