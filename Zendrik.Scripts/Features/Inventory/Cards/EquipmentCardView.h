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

enum class EquipmentCardState { Default, NotEnoughSupply, NotEnoughPower, MaxLevel, BlockedByTutor };

struct EquipmentCardUIComponent : ViewComponent {
  std::string Type;
  Ref<InventoryItemUIComponent> Item;
  Ref<Engine::Button> Button;
  Ref<DataBinding::EventSystemClickHandlerComponent> Presses;
  Ref<DataBinding::EventSystemStayHandlerComponent> Stays;
  Ref<Engine::Image> Progress;
  Ref<PriceUIComponent> Price;
  Ref<RequirementUIComponent> Requirement;
  Ref<DataBinding::StateGroup> ActionStateGroup;
  Ref<TooltipInstancer> PowerTooltip;
  Ref<Engine::Animation> Animation;      // "Show" and "Hide", which call NextCardMayStart
  Ref<Engine::Animation> ItemAnimation;  // "IsDone" and "Swap"
  Ref<InterfaceParticles> SparksSystem;
  float SwapDelay = 0.2f;  // seconds into "Swap", when the picture is out of sight
  Ref<LevelUpFlight> Flight;
  FingerClipSetting FingerClipSettings;

  bool MayNextCardStart = false;

  void NextCardMayStart() { MayNextCardStart = true; }

  static void DeclareFields(Framework::Fields<EquipmentCardUIComponent> fields);
  static void DeclareMethods(Engine::Methods<EquipmentCardUIComponent> methods);
};

// A press upgrades, and holding repeats it. At a new look that pauses, until the finger comes in again.
class EquipmentCardView : public View<EquipmentCardViewModel, EquipmentCardUIComponent>, public ICard {
 public:
  EquipmentCardView(EquipmentCardViewModel& card, EquipmentCardUIComponent& component, ItemSlotUIView* slot,
                    ScenariosService& scenarios)
      : View(card, component), _slot(slot), _hold(component.FingerClipSettings, scenarios) {}

  bool IsDoneAnimationShowAction() const override { return Instance().MayNextCardStart || IsStill(); }
  bool IsDoneAnimationHideAction() const override { return IsDoneAnimationShowAction(); }
  bool IsDoneAnimationHideEndAction() const override { return IsStill(); }
  void ShowCard(bool useAnimation) override { Move(true, useAnimation); }
  void HideCard(bool useAnimation) override { Move(false, useAnimation); }
  void PrepareForSequenceHide() override;
  void FinishSequenceHide() override {}

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _hold.Stop(); }

  bool IsStill() const;
  void Move(bool isIn, bool useAnimation);
  EquipmentCardState State() const;
  void UpdateState();
  void FollowConditions();
  bool CanBePressed() const;
  void Press();
  void OnUpgraded();
  Awaiter<> Swap();

  ItemSlotUIView* const _slot;  // null for what is worn nowhere
  FingerClipHelper _hold;
  std::unique_ptr<ViewBase> _requirementView, _priceView;
  Bindings _conditions;
  bool _isIn = false, _isSwapping = false;
};

}  // namespace Zendrik::Game
