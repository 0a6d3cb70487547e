/*
 * Describes one of the game's own avatars by its sprite references; ViewDescriptionsAvatarLoader
 * looks it up by avatar id and loads the sprite behind Icon.
 */
#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"

namespace Zendrik::Game {

// One of the game's own avatars.
struct AvatarViewDescription : ViewDescription, IIconViewDescription {
  SpriteReference Icon;
  SpriteReference BigIcon;
  SpriteReference SmallIcon;

  using Self = AvatarViewDescription;
  static constexpr Members<&Self::Icon, &Self::BigIcon, &Self::SmallIcon, &Self::Icons> DeclareFields;
};

}  // namespace Zendrik::Game
