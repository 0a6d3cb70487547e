#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zendrik::Game {
namespace {

const Engine::Register<EquipmentViewDescription, EquipmentCollectionViewDescription,
                       InventoryCraftWindowViewDescription>
    classes;

}  // namespace

Framework::Awaiter<Engine::Sprite*> EquipmentView::SetupIcon(Ref<Engine::Image> image,
                                                             Framework::CancellationToken token) const {
  Engine::Sprite* const sprite = co_await _sprites->LoadAssetAsync(Icon);
  if (!token.IsCancelled() && image) image->SetSprite(sprite);
  co_return sprite;
}

const EquipmentView& EquipmentCollectionViewDescription::GetView(std::string_view equipmentId) const {
  const auto found = std::ranges::find(Views, equipmentId, &EquipmentView::EquipmentId);
  if (found != Views.end()) return *found;

  // The configuration may be newer than this client, and have a set for which there is no look
  // (GetViewDescriptionOrPlain).
  static const EquipmentView plain;
  if (Views.empty()) return plain;
  throw Framework::ArgumentRangeError(
      fmt::format("{} does not contain equipment: {}", ViewDescription::Name(), equipmentId));
}

}  // namespace Zendrik::Game
