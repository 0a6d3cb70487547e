#include "Zendrik.Scripts/Features/Inventory/BoundItems/BoundItems.h"

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Services<BindingInventoryItemViewModel, ItemCostsCounterOverrideViewModel> services;

std::string UnlessZero(int number) {
  return number == 0 ? "" : std::to_string(number);
}

}  // namespace

void BindingInventoryItemViewModel::SetCount(int count) {
  if (count == _count) return;
  _count = count;
  Model().Count.SetValue(UnlessZero(count));
}

void BindingInventoryItemViewModel::SetLevel(int level) {
  _level = level;
  Model().Level.SetValue(UnlessZero(level));
}

void BindingInventoryItemViewModel::SetIndex(int index) {
  if (Model().Index.Value() != index) Model().Index.SetValue(index);
}

void BindingInventoryItemViewModel::ChangeParent(Engine::Rectangle& newParent) {
  if (Engine::Object* const view = TemplateInstance()) view->SetParent(&newParent.Owner());
}

BindingInventoryItemViewModel& BindingInventoryItemViewModel::ShowCounter(std::string id, std::int64_t amount) {
  SetLevel(0);  // counters have no level
  SetCount(static_cast<int>(amount));
  Id = std::move(id);
  StartTask(LoadCounterIcon());
  return *this;
}

Awaiter<> BindingInventoryItemViewModel::LoadCounterIcon() {
  Model().ItemIcon.SetValue(co_await Game::LoadCounterIcon(Id));
}

Awaiter<> BindingInventoryItemViewModel::LoadIcon(SpriteReference icon, bool show) {
  Model().ItemIcon.SetValue(co_await _sprites.LoadAssetAsync(icon));
  if (show) Show();
}

// Shows a price, such as 50 supplies. `amountId` is the id of the counter with which the player pays.
Awaiter<> ItemCostsCounterOverrideViewModel::SetupOrUpdate(std::string amountId, const Shared::Amount& cost,
                                                           Shared::IUser& user) {
  // The price is read before the wait, because `cost` may be destroyed during the wait.
  const std::int64_t price = cost.GetLong(user);
  const std::int64_t owned = user.GetCounter(amountId).Amount();
  const bool hasTooLittle = owned < price;
  Model().Icon.SetValue(co_await Game::LoadCounterIcon(amountId));

  constexpr int shortenedFrom = 10000;  // smaller prices are shown with all their digits
  Model().Count.SetValue(NumberFormatter::AsPrice(price, shortenedFrom));
  Model().CounterEnoughtState.SetValue(hasTooLittle ? 1 : 0);  // 1 marks the price as too high
}

}  // namespace Zendrik::Game
