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

  // If there is no icon for this size, logs an error and returns an empty reference.
  SpriteReference GetIconReferenceByType(IconSizeType iconType) const;
  // The icon stays loaded until the collection is destroyed. Gives null if there is none.
  Framework::Awaiter<Engine::Sprite*> GetIconByType(IconSizeType iconType) const;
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
