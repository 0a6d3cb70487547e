#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"

#include <fmt/format.h>

#include <algorithm>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Log/Logger.h"

namespace Zendrik::Game {

SpriteReference IconDataCollection::GetIconReferenceByType(IconSizeType iconType) const {
  const auto sized = std::ranges::find(Sizes, iconType, &IconData::SizeType);
  if (sized != Sizes.end()) return sized->Icon;

  if (Icon.Key.empty()) {
    // To help to find the mistake in the JSON file, the error names the icons that there are for other sizes.
    std::string keys;
    for (const IconData& icon : Sizes) keys += (keys.empty() ? "" : ", ") + icon.Icon.Key;
    Engine::Logger::LogError(fmt::format("{0}: {1} in {2} not found!", "IconDataCollection",
                                         Framework::EnumName(iconType), "[" + keys + "]"));
  }
  return Icon;  // the one for all sizes
}

Framework::Awaiter<Engine::Sprite*> IconDataCollection::GetIconByType(IconSizeType iconType) const {
  const SpriteReference icon = GetIconReferenceByType(iconType);
  if (icon.Key.empty()) return Framework::ToAsync<Engine::Sprite*>(nullptr);

  // The loader keeps the icon loaded for as long as this collection exists.
  if (!_assetLoader) _assetLoader = std::make_shared<AssetManagement::AssetLoader<Engine::Sprite>>();
  return _assetLoader->LoadAssetAsync(icon);
}

bool IconDataCollection::HasIcon(std::string_view spriteName) const {
  if (spriteName.empty()) return false;
  if (Icon.Key == spriteName) return true;
  return std::ranges::any_of(Sizes, [&](const IconData& icon) { return icon.Icon.Key == spriteName; });
}

}  // namespace Zendrik::Game
