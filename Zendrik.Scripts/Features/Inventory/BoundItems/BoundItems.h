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

// Two kinds of items for lists on a screen: a picture with a level and a count, and a part of a price. Their templates
// are in Content/Inventory/BoundItems.set.json.
namespace Zendrik::Game {

struct InventotyItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset ItemIcon;
  StringReactivePropertyAsset Level, Count;
  Int32ReactivePropertyAsset Index;  // the item's place in its list, if the list has set it

  using Self = InventotyItemModel;
  static constexpr Members<&Self::IsActive, &Self::ItemIcon, &Self::Level, &Self::Count, &Self::Index> DeclareFields{};
};

// An item in a list: a picture with a level and a count, such as 50 energy. A number that is 0 isn't shown. The item
// appears by itself when its view has been created.
class BindingInventoryItemViewModel : public MultipleViewModel<InventotyItemModel> {
 public:
  using MultipleViewModel::MultipleViewModel;

  std::string Id;

  int Count() const { return _count; }
  void SetCount(int count);
  int Level() const { return _level; }
  void SetLevel(int level);
  void SetIndex(int index);
  // Does nothing if the view hasn't been created yet.
  void ChangeParent(Engine::Rectangle& newParent);

  BindingInventoryItemViewModel& ShowCounter(std::string id, std::int64_t amount);
  // If `show` is true, the item appears when its picture is loaded.
  Awaiter<> LoadIcon(SpriteReference icon, bool show);

 private:
  void HandleInstanceCreation() override { Show(); }
  void HandleInstanceRelease() override { _count = _level = 0; }
  Awaiter<> LoadCounterIcon();

  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  int _count = 0, _level = 0;
};

// A part of a price: the icon of a counter, with an amount.
struct ItemCounterOverrideModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Count;
  Int32ReactivePropertyAsset CounterEnoughtState;  // 1 if the player has too little

  using Self = ItemCounterOverrideModel;
  static constexpr Members<&Self::IsActive, &Self::Icon, &Self::Count, &Self::CounterEnoughtState> DeclareFields{};
};

class ItemCostsCounterOverrideViewModel : public MultipleViewModel<ItemCounterOverrideModel> {
 public:
  using MultipleViewModel::MultipleViewModel;

  // Call this again when the price, or what the player owns, may have changed.
  Awaiter<> SetupOrUpdate(std::string amountId, const Shared::Amount& cost, Shared::IUser& user);
};

}  // namespace Zendrik::Game
