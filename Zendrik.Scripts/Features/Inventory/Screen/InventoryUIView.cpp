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

// Of several for one type, the first counts.
template <class T>
T& ComponentFor(const std::string& type, const std::vector<Ref<T>>& components, std::string_view kind) {
  const auto isForIt = [&type](const Ref<T>& one) { return one->Type == type; };
  const auto found = std::ranges::find_if(components, isForIt);
  if (found == components.end()) throw Framework::Error(fmt::format("The inventory has no {} for {}", kind, type));
  if (std::ranges::count_if(components, isForIt) > 1)
    Engine::Logger::LogWarning(fmt::format("[Inventory] Attempted to add duplicate {} type: {}", kind, type));
  return **found;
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
  std::map<std::string, ItemSlotUIView*> slots;
  for (const auto& slot : inventory.Slots) slots[slot->Type] = &BindSlot(*slot);
  for (const auto& card : inventory.EquipmentCards) BindCard(*card, slots[card->Type]);

  Follow(inventory.HealthStat, view.HealthStat);
  Follow(inventory.DamageStat, view.DamageStat);
  Follow(inventory.CanShowCloseButton, Ref<Engine::Object>(view.CloseButton->Owner()));
  Follow(inventory.IsInputEnabled,
         [&view](bool isEnabled) { view.Controls->Interactable = view.Controls->BlocksRaycasts = isEnabled; });
  OnClick(view.CloseButton, [&inventory] { inventory.Leave(); });
  Listen(inventory.MoveTrigger, [this](bool isIn) { Move(isIn, true); });
  Follow(inventory.IsShown(), [this](bool isShown) {
    Root()->SetActive(isShown);
    isShown ? Move(true, false) : _move.Stop();
  });
  _topPanel.InventoryResourcesEmitter = [this](std::int64_t count, auto onHit) { SendPower(count, onHit); };
}

void InventoryUIView::UnbindViewModel() {
  _topPanel.InventoryResourcesEmitter = nullptr;
  _move.Stop();
  if (!_scene) return;
  _scene->Animations.ForceDestroy();
  _scene->CardsAnimation.ForceDestroy();
}

ItemSlotUIView& InventoryUIView::BindSlot(ItemSlotViewModel& slot) {
  ItemSlotUIView& view = AddView<ItemSlotUIView>(slot, ComponentFor(slot.Type, Instance().Slots, "item"));
  Listen(view.OnButtonClicked, [this, &slot] {
    ViewModel().OnSlotClicked.Call(&slot);
    TurnCharacterFor(slot.Type);
  });
  return view;
}

void InventoryUIView::BindCard(EquipmentCardViewModel& card, ItemSlotUIView* slot) {
  EquipmentCardUIComponent& component = ComponentFor(card.Type, Instance().EquipmentCards, "card");
  _cards.push_back(&AddView<EquipmentCardView>(card, component, slot, _scenarios));
  Listen(card.OnUpgradeBegin, [this, &card] { TurnCharacterFor(card.Type); });
  // The character's look follows the equipment a frame later.
  Listen(card.OnUpgradeComplete, [this, &card](bool hasReachedSet) {
    ChangeEffectCharacterParts& effects = *_scene->CharacterEffects;
    hasReachedSet ? effects.SetReadyChangeAnimation(card.Type) : effects.PlayUpgradeEffect(card.Type);
  });
}

void InventoryUIView::TurnCharacterFor(std::string_view type) const {
  type == "equipment_backpack" ? _scene->RotateToBack() : _scene->RotateToFace();
}

void InventoryUIView::SendPower(std::int64_t count, const std::function<void()>& onHit) const {
  const int particles = static_cast<int>(std::min<std::int64_t>(count, Instance().MaxParticles));
  Instance().InventoryResourcesEmitter->Send(particles, Instance().PowerGoal->ScreenArea().Center(), onHit);
}

void InventoryUIView::Move(bool isIn, bool withTopPanel) {
  _move.Stop();
  _scene->CardsAnimation.ForceDestroy();
  _move.Start(isIn ? MoveIn(withTopPanel) : MoveOut());
}

Awaiter<> InventoryUIView::UntilCardsRest() const {
  while (!_scene->CardsAnimation.IsComplete()) co_await Engine::NextFrame();
}

Awaiter<> InventoryUIView::MoveIn(bool withTopPanel) {
  for (ICard* card : _cards) card->HideCard(false);
  if (withTopPanel) Forget(_topPanel.PlayShowAnimation());
  Clips::PlayFromStart(*Instance().Animation, "Show");
  co_await Engine::Seconds(Instance().CardsDelay);
  CardsAnimationHelper::Show(_scene->CardsAnimation, _cards);
  co_await _move.Own(UntilCardsRest());
  ViewModel().CompleteMove();
}

Awaiter<> InventoryUIView::MoveOut() {
  CardsAnimationHelper::Hide(_scene->CardsAnimation, _cards);
  co_await _move.Own(UntilCardsRest());
  Forget(_topPanel.PlayHideAnimation());
  co_await Engine::Seconds(Clips::PlayFromStart(*Instance().Animation, "Hide"));
  ViewModel().CompleteMove();
}

}  // namespace Zendrik::Game
