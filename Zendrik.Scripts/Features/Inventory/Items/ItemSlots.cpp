#include "Zendrik.Scripts/Features/Inventory/Items/ItemSlots.h"

#include "Engine/Classes/Methods.h"
#include "Engine/Interface/Button.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/Looks/EquipCustomizeData.h"

namespace Zendrik::Game {
namespace {
const Register<ItemSlotUIViewComponent> classes;
}  // namespace

bool ItemSlotViewModel::IsTutorialComplete() const {
  return Game::IsTutorialComplete(_user);
}

void ItemSlotViewModel::UpdateSlotItem() {
  _load.Stop();
  _load.Start(ShowLoaded());
}

Awaiter<> ItemSlotViewModel::ShowLoaded() {
  ShowingItem.SetValue(co_await LoadItem());
}

Awaiter<> ItemSlotViewModel::Activate() {
  UpdateSlotItem();
  return ViewModel::Activate();
}

EquipmentSlotViewModel::EquipmentSlotViewModel(Shared::EquipmentData& data, Shared::IUser& user)
    : ItemSlotViewModel(data.Description.Id(), user), Data(data) {}

// Clothes are upgraded in the inventory, where an animation replaces their pictures. The weapon is upgraded elsewhere,
// so its picture is replaced as soon as the weapon changes.
Awaiter<> EquipmentSlotViewModel::Activate() {
  const bool isWeapon = Type == WeaponItemType;
  if (isWeapon) _observer.emplace(Data, [this] { UpdateSlotItem(); });
  return ItemSlotViewModel::Activate();
}

Awaiter<> EquipmentSlotViewModel::Deactivate() {
  _observer.reset();
  return ItemSlotViewModel::Deactivate();
}

Awaiter<InventoryItem> EquipmentSlotViewModel::LoadItem() {
  return _items.Load(Data, Data.GetIntervalIndex());
}

StorySlotItemViewModel::StorySlotItemViewModel(std::string_view type, std::string_view counterId, Shared::IUser& user)
    : ItemSlotViewModel(type, user), _counter(user.GetCounter(counterId)) {}

// The counter changes when the player finds the keepsake.
Awaiter<> StorySlotItemViewModel::Activate() {
  _observer.emplace(_counter, [this] { UpdateSlotItem(); });
  return ItemSlotViewModel::Activate();
}

Awaiter<> StorySlotItemViewModel::Deactivate() {
  _observer.reset();
  return ItemSlotViewModel::Deactivate();
}

// Even if the counter falls again, the player keeps the keepsake until the game is loaded anew.
Awaiter<InventoryItem> StorySlotItemViewModel::LoadItem() {
  const bool isCounterFull = _counter.Amount() == _counter.Description.MaxValue->GetLong(_user);
  if (isCounterFull) _isOwned = true;
  return _items.LoadKeepsake(Type, _isOwned);
}

void ItemSlotUIViewComponent::DeclareFields(Framework::Fields<ItemSlotUIViewComponent> fields) {
  using Self = ItemSlotUIViewComponent;
  Members<&Self::Type, &Self::Item, &Self::Button, &Self::Animation, &Self::TutorialTooltipInstancer>()(fields);
}

void ItemSlotUIViewComponent::DeclareMethods(Engine::Methods<ItemSlotUIViewComponent> methods) {
  methods("OnItemChangedAnimationTrigger", &ItemSlotUIViewComponent::OnItemChangedAnimationTrigger);
}

// The slots are the places around the character, each with an item.
void ItemSlotUIView::BindViewModel() {
  Follow(ViewModel().ShowingItem, [this](const InventoryItem& item) { Instance().Item->Show(item); });

  // When the item gets a new look, an animation raises this event at the moment when the picture has to be replaced.
  Listen(Instance().OnItemChanged, [this] {
    VibrationFeedbackComponent::Execute(HapticPreset::MediumImpact);
    ViewModel().UpdateSlotItem();
  });

  Instance().TutorialTooltipInstancer->SetEnabled(!ViewModel().IsTutorialComplete());
  OnClick(Instance().Button, [this] {
    const bool canBeOpened = ViewModel().IsTutorialComplete();  // the tutorial may have ended since
    Instance().TutorialTooltipInstancer->SetEnabled(!canBeOpened);
    if (canBeOpened) OnButtonClicked.Call();
  });
}

// While the item is getting a new look ("Change"), the upgrade is shown already.
void ItemSlotUIView::PlayUpgradeItemAnimation() const {
  const bool isChanging = Instance().Animation->IsPlaying("Change");
  if (!isChanging) DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, "Upgrade");
}

// The animation tells when the picture has to be replaced.
void ItemSlotUIView::PlayChangeItemAnimation() const {
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, "Change");
}

}  // namespace Zendrik::Game
