#pragma once

#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCardView.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryViewModel.h"

namespace Zendrik::Game {

class InventorySceneRoot;
class TopPanelUIPresenter;

struct InventoryUIViewComponent : ViewComponent {
  std::vector<Ref<ItemSlotUIViewComponent>> Slots;
  std::vector<Ref<EquipmentCardUIComponent>> EquipmentCards;
  Ref<Engine::Text> HealthStat, DamageStat;
  Ref<Engine::Button> CloseButton;
  Ref<Engine::CanvasGroup> Controls;  // everything that the player can press
  Ref<Engine::Animation> Animation;   // has the clips "Show" and "Hide"
  float CardsDelay = 0;               // the cards begin to appear this many seconds after "Show"
  // When the player gets power, particles fly from the middle of the emitter to PowerGoal.
  Ref<InterfaceParticles> InventoryResourcesEmitter;
  Ref<Engine::Rectangle> PowerGoal;
  int MaxParticles = 25;

  static void DeclareFields(Framework::Fields<InventoryUIViewComponent> fields);
};

// The objects of the screen are a part of the inventory's scene. So they exist before this view is created, and stay
// when it is disposed.
class InventoryUIView : public View<InventoryViewModel, InventoryUIViewComponent> {
 public:
  InventoryUIView(InventoryViewModel& inventory, InventorySceneRoot& scene, TopPanelUIPresenter& topPanel,
                  ScenariosService& scenarios);

 private:
  void BindViewModel() override;
  void UnbindViewModel() override;

  void FollowMoves();
  void BindItems();
  ItemSlotUIView& BindSlot(ItemSlotViewModel& slot, ItemSlotUIViewComponent& component);
  void BindCard(EquipmentCardViewModel& card, EquipmentCardUIComponent& component, ItemSlotUIView* slot);
  void TurnCharacterFor(std::string_view type) const;
  void SendPowerParticles(std::int64_t count, const std::function<void()>& onHit) const;
  void Move(bool isIn, bool withTopPanel);
  Awaiter<> MoveIn(bool withTopPanel);
  Awaiter<> MoveOut();

  const Ref<InventorySceneRoot> _scene;
  TopPanelUIPresenter& _topPanel;
  ScenariosService& _scenarios;
  std::vector<ICard*> _cards;
  Framework::Tasks _move;
};

}  // namespace Zendrik::Game
