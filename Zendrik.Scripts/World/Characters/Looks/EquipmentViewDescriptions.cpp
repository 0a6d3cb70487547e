/*
 * Registers the equipment descriptions with the engine, loads an item's icon into an image, and
 * finds the look of an item in a set.
 */
#include "Zendrik.Scripts/World/Characters/Looks/EquipmentViewDescriptions.h"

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
  // Checked after the wait, because the image may disappear or the call be cancelled while the
  // sprite loads.
  if (!token.IsCancelled() && image) image->SetSprite(sprite);
  co_return sprite;
}

const EquipmentView& EquipmentCollectionViewDescription::GetView(std::string_view equipmentId) const {
  // Static, because the returned reference must outlive the call.
  static const EquipmentView plain;
  const auto found = std::ranges::find(Views, equipmentId, &EquipmentView::EquipmentId);
  return found == Views.end() ? plain : *found;
}

}  // namespace Zendrik::Game
