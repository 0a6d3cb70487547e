#pragma once

#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCard.h"
#include "Zendrik.Scripts/World/Cards/CardsAnimationHelper.h"
#include "Zendrik.Scripts/World/Cards/FingerClipHelper.h"

namespace Engine {
class Animation;
}

namespace DataBinding {
class EventSystemClickHandlerComponent;
class EventSystemStayHandlerComponent;
}  // namespace DataBinding

namespace Zendrik::Game {

class InterfaceParticles;
class ItemSlotUIView;
struct LevelUpFlight;
class TooltipInstancer;

// What the card's button shows: Default if the item can be upgraded, and otherwise why not.
enum class EquipmentCardState { Default, NotEnoughSupply, NotEnoughPower, MaxLevel, BlockedByTutor };

struct EquipmentCardUIComponent : ViewComponent {
  std::string Type;  // the id of the item that this card upgrades, such as "equipment_hat"
  Ref<InventoryItemUIComponent> Item;
  Ref<Engine::Button> Button;
  Ref<DataBinding::EventSystemClickHandlerComponent> Presses;  // tells when the finger presses, and when it lets go
  Ref<DataBinding::EventSystemStayHandlerComponent> Stays;     // tells when the finger enters or leaves the card
  Ref<Engine::Image> Progress;
  Ref<PriceUIComponent> Price, SecondPrice;  // the second one is for an upgrade that costs two things
  Ref<Engine::Object> Free;
  Ref<RequirementUIComponent> Requirement;
  Ref<DataBinding::StateGroup> ActionStateGroup;
  Ref<TooltipInstancer> PowerTooltip;
  Ref<Engine::Animation> Animation;      // has the clips "Show" and "Hide", which call NextCardMayStart
  Ref<Engine::Animation> ItemAnimation;  // has the clips "IsDone" for an upgrade, and "Swap" for a new look
  Ref<InterfaceParticles> SparksSystem;
  float SwapDelay = 0.2f;  // after this many seconds of "Swap", the picture can't be seen, and is replaced
  Ref<LevelUpFlight> Flight;
  FingerClipSetting FingerClipSettings;

  bool MayNextCardStart = false;  // the cards appear one after the other: the next one can begin now

  void NextCardMayStart() { MayNextCardStart = true; }

  static void DeclareFields(Framework::Fields<EquipmentCardUIComponent> fields);
  static void DeclareMethods(Engine::Methods<EquipmentCardUIComponent> methods);
};

// Shows a card, and reacts to the player's finger. A press upgrades the item, and as long as the finger stays on the
// card, the upgrade is repeated. When the item gets a new look, the upgrades stop until the finger leaves the card and
// comes back.
class EquipmentCardView : public View<EquipmentCardViewModel, EquipmentCardUIComponent>, public ICard {
 public:
  EquipmentCardView(EquipmentCardViewModel& card, EquipmentCardUIComponent& component, ItemSlotUIView* slot,
                    ScenariosService& scenarios)
      : View(card, component), _slot(slot), _hold(component.FingerClipSettings, scenarios) {}

  bool IsDoneAnimationShowAction() const override { return Instance().MayNextCardStart || IsStill(); }
  bool IsDoneAnimationHideAction() const override { return IsDoneAnimationShowAction(); }
  bool IsDoneAnimationHideEndAction() const override { return IsStill(); }
  void ShowCard(bool useAnimation) override { Move(/*isIn=*/true, useAnimation); }
  void HideCard(bool useAnimation) override { Move(/*isIn=*/false, useAnimation); }
  void PrepareForSequenceHide() override;
  void FinishSequenceHide() override {}

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _hold.Stop(); }

  void FollowFinger();
  bool IsStill() const;
  void Move(bool isIn, bool useAnimation);
  EquipmentCardState State() const;
  void UpdateState();
  void ShowRequirementAndPrice();
  bool CanBePressed() const;
  void Press();
  void OnUpgraded();
  Awaiter<> Swap();
  void SendPictureToSlot();

  ItemSlotUIView* const _slot;  // the place beside the character that shows the item; null if there is none
  FingerClipHelper _hold;       // repeats the upgrade while the finger stays on the card
  std::unique_ptr<ViewBase> _requirementView;
  std::vector<std::unique_ptr<ViewBase>> _priceViews;
  Bindings _conditions;
  bool _isIn = false;        // the card has been shown, and not hidden again
  bool _isSwapping = false;  // the item is getting a new look
};

}  // namespace Zendrik::Game
