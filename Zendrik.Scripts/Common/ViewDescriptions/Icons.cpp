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
    std::string keys;
    for (const IconData& icon : Sizes) keys += (keys.empty() ? "" : ", ") + icon.Icon.Key;
    Engine::Logger::LogError(fmt::format("{0}: {1} in {2} not found!", "IconDataCollection",
                                         Framework::EnumName(iconType), "[" + keys + "]"));
  }
  return Icon;
}

Framework::Awaiter<Engine::Sprite*> IconDataCollection::GetIconByType(IconSizeType iconType) const {
  const SpriteReference icon = GetIconReferenceByType(iconType);
  if (icon.Key.empty()) return Framework::ToAsync<Engine::Sprite*>(nullptr);
  if (!_assetLoader) _assetLoader = std::make_shared<AssetManagement::AssetLoader<Engine::Sprite>>();
  return _assetLoader->LoadAssetAsync(icon);
}

bool IconDataCollection::HasIcon(std::string_view spriteName) const {
  if (spriteName.empty()) return false;
  return Icon.Key == spriteName ||
         std::ranges::any_of(Sizes, [&](const IconData& icon) { return icon.Icon.Key == spriteName; });
}

}  // namespace Zendrik::Game
