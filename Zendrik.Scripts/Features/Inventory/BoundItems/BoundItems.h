#pragma once

#include <cstdint>
#include <string>

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Zendrik::Shared {
struct Amount;
class IUser;
}  // namespace Zendrik::Shared

// Cells for lists of bound screens; their templates are in Content/Inventory/BoundItems.set.json.
namespace Zendrik::Game {

struct InventotyItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset ItemIcon;
  StringReactivePropertyAsset Level, Count;
  Int32ReactivePropertyAsset Index;

  using Self = InventotyItemModel;
  static constexpr Members<&Self::IsActive, &Self::ItemIcon, &Self::Level, &Self::Count, &Self::Index> DeclareFields{};
};

// A picture with a level and a count, each left out where it is 0. It shows itself as soon as its view is there.
class BindingInventoryItemViewModel : public MultipleViewModel<InventotyItemModel> {
 public:
  using MultipleViewModel::MultipleViewModel;

  std::string Id;

  int Count() const { return _count; }
  void SetCount(int count);
  int Level() const { return _level; }
  void SetLevel(int level);
  void SetIndex(int index);
  // Of the view that it has.
  void ChangeParent(Engine::Rectangle& newParent);

  BindingInventoryItemViewModel& ShowCounter(std::string id, std::int64_t amount);
  Awaiter<> LoadIcon(SpriteReference icon, bool show);

 private:
  void HandleInstanceCreation() override { Show(); }
  void HandleInstanceRelease() override { _count = _level = 0; }
  Awaiter<> LoadCounterIcon();

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  int _count = 0, _level = 0;
};

struct ItemCounterOverrideModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Count;
  Int32ReactivePropertyAsset CounterEnoughtState;  // 1 where the player has too little

  using Self = ItemCounterOverrideModel;
  static constexpr Members<&Self::IsActive, &Self::Icon, &Self::Count, &Self::CounterEnoughtState> DeclareFields{};
};

// What an item costs of one counter, as it is at the moment of the call.
class ItemCostsCounterOverrideViewModel : public MultipleViewModel<ItemCounterOverrideModel> {
 public:
  using MultipleViewModel::MultipleViewModel;

  Awaiter<> SetupOrUpdate(std::string amountId, const Shared::Amount& cost, Shared::IUser& user);
};

}  // namespace Zendrik::Game
