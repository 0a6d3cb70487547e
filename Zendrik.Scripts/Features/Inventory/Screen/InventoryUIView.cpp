#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryUIView.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/CharacterEffects.h"
#include "Zendrik.Scripts/Features/Inventory/Scene/InventoryState.h"
#include "Zendrik.Scripts/Interface/Effects/InterfaceParticles.h"

namespace Zendrik::Game {
namespace {

namespace Clips = DataBinding::AnimationExtension;

const Register<InventoryUIViewComponent> classes;

// Finds the slot or the card for an item of this type in the inventory's view. Returns null if there is none.
template <class T>
T* ComponentFor(const std::string& type, const std::vector<Ref<T>>& components, std::string_view kind) {
  const auto hasType = [&type](const Ref<T>& component) { return component->Type == type; };
  const auto found = std::ranges::find_if(components, hasType);
  if (found == components.end()) return nullptr;

  const bool isAmbiguous = std::ranges::count_if(components, hasType) > 1;
  if (isAmbiguous) {
    Engine::Logger::LogWarning(fmt::format("[Inventory] Attempted to add duplicate {} type: {}", kind, type));
  }
  return found->Get();
}

}  // namespace

void InventoryUIViewComponent::DeclareFields(Framework::Fields<InventoryUIViewComponent> fields) {
  using Self = InventoryUIViewComponent;
  Members<&Self::Slots, &Self::EquipmentCards, &Self::HealthStat, &Self::DamageStat, &Self::CloseButton,
          &Self::Controls, &Self::Animation, &Self::CardsDelay, &Self::InventoryResourcesEmitter, &Self::PowerGoal,
          &Self::MaxParticles>()(fields);
}

InventoryUIView::InventoryUIView(InventoryViewModel& inventory, InventorySceneRoot& scene,
                                 TopPanelUIPresenter& topPanel, ScenariosService& scenarios)
    : View(inventory, *scene.InventoryScreen), _scene(scene), _topPanel(topPanel), _scenarios(scenarios) {}

void InventoryUIView::BindViewModel() {
  InventoryUIViewComponent& view = Instance();
  InventoryViewModel& inventory = ViewModel();
  BindItems();
  Follow(inventory.HealthStat, view.HealthStat);
  Follow(inventory.DamageStat, view.DamageStat);
  Follow(inventory.CanShowCloseButton, Ref<Engine::Object>(view.CloseButton->Owner()));  // shows or hides this button
  Follow(inventory.IsInputEnabled, [&view](bool isEnabled) {
    view.Controls->BlocksRaycasts = isEnabled;
    view.Controls->Interactable = isEnabled;
  });
  OnClick(view.CloseButton, [&inventory] { inventory.Leave(); });
  FollowMoves();  // lets the screen move in and out

  // The top panel shows the player's power. When the power grows, the panel calls this function, which lets particles
  // fly to the number.
  _topPanel.InventoryResourcesEmitter = [this](std::int64_t count, auto onHit) { SendPowerParticles(count, onHit); };
}

// Called when the player leaves the inventory.
void InventoryUIView::UnbindViewModel() {
  _topPanel.InventoryResourcesEmitter = nullptr;  // it has let particles fly to the player's power on the top panel
  _move.Stop();                                   // the screen may still be moving in or out
  if (!_scene) return;                            // the scene has been removed already
  _scene->Animations.ForceDestroy();
  _scene->CardsAnimation.ForceDestroy();
}

void InventoryUIView::FollowMoves() {
  // For example, everything moves out while a new set of clothes is celebrated, and in again afterwards.
  Listen(ViewModel().MoveTrigger, [this](bool isIn) { Move(isIn, /*withTopPanel=*/true); });
  // IsShown changes when the player opens or leaves the inventory.
  Follow(ViewModel().IsShown(), [this](bool isShown) {
    Root()->SetActive(isShown);
    if (isShown) {
      Move(/*isIn=*/true, /*withTopPanel=*/false);  // the top panel is there already
    } else {
      _move.Stop();
    }
  });
}

// A slot is the place of an item beside the character. On a card, the player upgrades the item.
void InventoryUIView::BindItems() {
  std::map<std::string, ItemSlotUIView*> slots;
  for (const auto& slot : ViewModel().Slots) {
    const auto component = ComponentFor(slot->Type, Instance().Slots, "item");
    if (component) slots[slot->Type] = &BindSlot(*slot, *component);
  }

  // A card needs the slot for the same item, because its upgrades are also shown there.
  for (const auto& card : ViewModel().EquipmentCards) {
    const auto component = ComponentFor(card->Type, Instance().EquipmentCards, "card");
    if (component) BindCard(*card, *component, slots[card->Type]);
  }
}

// A slot is the place of an item beside the character.
ItemSlotUIView& InventoryUIView::BindSlot(ItemSlotViewModel& slot, ItemSlotUIViewComponent& component) {
  ItemSlotUIView& view = AddView<ItemSlotUIView>(slot, component);
  Listen(view.OnButtonClicked, [this, &slot] {
    ViewModel().OnSlotClicked.Call(&slot);  // opens the window about the item
    TurnCharacterFor(slot.Type);
  });
  return view;
}

// On a card, the player upgrades an item. `slot` is the item's place beside the character.
void InventoryUIView::BindCard(EquipmentCardViewModel& card, EquipmentCardUIComponent& component,
                               ItemSlotUIView* slot) {
  _cards.push_back(&AddView<EquipmentCardView>(card, component, slot, _scenarios));
  Listen(card.OnUpgradeBegin, [this, &card] { TurnCharacterFor(card.Type); });
  Listen(card.OnUpgradeComplete, [this, &card](bool hasNewLook) {
    ChangeEffectCharacterParts& effects = *_scene->CharacterEffects;
    if (hasNewLook) {
      effects.SetReadyChangeAnimation(card.Type);  // the character gets the new piece of clothing in a moment
    } else {
      effects.PlayUpgradeEffect(card.Type);
    }
  });
}

void InventoryUIView::TurnCharacterFor(std::string_view type) const {
  const bool isOnTheBack = type == "equipment_backpack";
  if (isOnTheBack) {
    _scene->RotateToBack();
  } else {
    _scene->RotateToFace();
  }
}

void InventoryUIView::SendPowerParticles(std::int64_t count, const std::function<void()>& onHit) const {
  const int particles = static_cast<int>(std::min<std::int64_t>(count, Instance().MaxParticles));
  Instance().InventoryResourcesEmitter->Send(particles, Instance().PowerGoal->ScreenArea().Center(), onHit);
}

void InventoryUIView::Move(bool isIn, bool withTopPanel) {
  _move.Stop();
  _scene->CardsAnimation.ForceDestroy();
  _move.Start(isIn ? MoveIn(withTopPanel) : MoveOut());
}

Awaiter<> InventoryUIView::MoveIn(bool withTopPanel) {
  for (ICard* card : _cards) card->HideCard(/*useAnimation=*/false);
  if (withTopPanel) Forget(_topPanel.PlayShowAnimation());
  Clips::PlayFromStart(*Instance().Animation, "Show");
  co_await Engine::Seconds(Instance().CardsDelay);
  CardsAnimationHelper::Show(_scene->CardsAnimation, _cards);
  while (!_scene->CardsAnimation.IsComplete()) co_await Engine::NextFrame();
  ViewModel().CompleteMove();  // somebody may wait until the screen is there
}

Awaiter<> InventoryUIView::MoveOut() {
  CardsAnimationHelper::Hide(_scene->CardsAnimation, _cards);
  while (!_scene->CardsAnimation.IsComplete()) co_await Engine::NextFrame();
  Forget(_topPanel.PlayHideAnimation());
  co_await Engine::Seconds(Clips::PlayFromStart(*Instance().Animation, "Hide"));
  ViewModel().CompleteMove();  // the celebration of a new set waits until the screen has moved out
}

}  // namespace Zendrik::Game
