#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace AssetManagement {
template <class T>
class AssetLoader;
}

namespace Zendrik::Game {

enum class IconSizeType { Small, Medium, Large, Flat, Item, ExtraLarge };

struct IconData {
  IconSizeType SizeType = IconSizeType::Small;
  SpriteReference Icon;

  static constexpr Members<&IconData::SizeType, &IconData::Icon> DeclareFields;
};

// The icons of one thing, such as a currency. `Icon` is used for all sizes, except those for which `Sizes` has another
// one:
//
//   "Icons": "💎"      "Icons": { "Icon": "coin", "Sizes": [["Large", "coins"]] }
class IconDataCollection {
 public:
  SpriteReference Icon;
  std::vector<IconData> Sizes;

  // Returns the icon for this size. If there is none, logs an error and returns an empty reference.
  SpriteReference GetIconReferenceByType(IconSizeType iconType) const;
  // Loads the icon for this size, or gives null if there is none. The icon stays loaded until the collection is
  // destroyed.
  Framework::Awaiter<Engine::Sprite*> GetIconByType(IconSizeType iconType) const;
  // Returns true if one of the icons is the sprite with this name.
  bool HasIcon(std::string_view spriteName) const;

  static constexpr Members<&IconDataCollection::Icon, &IconDataCollection::Sizes> DeclareFields{};

 private:
  mutable std::shared_ptr<AssetManagement::AssetLoader<Engine::Sprite>> _assetLoader;
};

// A view description also derives from this class if it has icons, such as that of a counter.
struct IIconViewDescription {
  IconDataCollection Icons;
};

}  // namespace Zendrik::Game
