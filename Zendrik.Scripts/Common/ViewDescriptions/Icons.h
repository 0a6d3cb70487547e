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

// The icons of one thing: one for every size, and those that differ.
//
//   "Icons": "💎"      "Icons": { "Icon": "coin", "Sizes": [["Large", "coins"]] }
class IconDataCollection {
 public:
  SpriteReference Icon;
  std::vector<IconData> Sizes;

  // A size that there is nothing for is logged, and refers to nothing.
  SpriteReference GetIconReferenceByType(IconSizeType iconType) const;
  // Null where there is none. The sprite stays loaded for as long as the collection lives.
  Framework::Awaiter<Engine::Sprite*> GetIconByType(IconSizeType iconType) const;
  bool HasIcon(std::string_view spriteName) const;

  static constexpr Members<&IconDataCollection::Icon, &IconDataCollection::Sizes> DeclareFields{};

 private:
  mutable std::shared_ptr<AssetManagement::AssetLoader<Engine::Sprite>> _assetLoader;
};

// For descriptions of what has an icon in several sizes.
struct IIconViewDescription {
  IconDataCollection Icons;
};

}  // namespace Zendrik::Game
