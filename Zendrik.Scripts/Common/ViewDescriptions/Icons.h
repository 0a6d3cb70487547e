#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

enum class IconSizeType { Small, Medium, Large, Flat, Item, ExtraLarge };

struct IconData {
  IconSizeType SizeType = IconSizeType::Small;
  SpriteReference Icon;

  static constexpr Members<&IconData::SizeType, &IconData::Icon> DeclareFields;
};

using IconDataCollection = std::vector<IconData>;

// For descriptions of what has an icon in several sizes.
struct IIconViewDescription {
  IconDataCollection Icons;
};

}  // namespace Zendrik::Game
