#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCardView.h"

#include "Engine/Classes/Methods.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/Inventory/Cards/LevelUpFlight.h"
#include "Zendrik.Scripts/Features/Inventory/Items/ItemSlots.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"

namespace Zendrik::Game {
namespace {
const Register<EquipmentCardUIComponent> classes;
}  // namespace

// Lists the members that the game's JSON files can set.
void EquipmentCardUIComponent::DeclareFields(Framework::Fields<EquipmentCardUIComponent> fields) {
  using Self = EquipmentCardUIComponent;
  Members<&Self::Type, &Self::Item, &Self::Button, &Self::Presses, &Self::Stays, &Self::Progress, &Self::Price,
          &Self::Requirement, &Self::ActionStateGroup, &Self::PowerTooltip, &Self::Animation, &Self::ItemAnimation,
          &Self::SparksSystem, &Self::SwapDelay, &Self::Flight, &Self::FingerClipSettings>()(fields);
}

// Lists the functions that animations can call.
void EquipmentCardUIComponent::DeclareMethods(Engine::Methods<EquipmentCardUIComponent> methods) {
  methods("NextCardMayStart", &EquipmentCardUIComponent::NextCardMayStart);
}

// Connects the card with its view: what it shows, and what happens when the player touches it.
void EquipmentCardView::BindViewModel() {
  EquipmentCardUIComponent& view = Instance();
  EquipmentCardViewModel& card = ViewModel();
  Follow(card.NextItem, [&view](const InventoryItem& item) { view.Item->Show(item); });
  Follow(card.UpgradePercent, view.Progress);

  // Show what the next upgrade requires and costs, and whether the player can make it now: they may have too little for
  // it, or the tutorial may have locked the card.
  Follow(card.IsLockByTutorial, [this](const auto&) { ShowRequirementAndPrice(); });
  Listen(card.Requirement.Changed, [this](auto&&...) { ShowRequirementAndPrice(); });
  Listen(card.Price.Changed, [this](auto&&...) { ShowRequirementAndPrice(); });

  FollowFinger();  // a press upgrades the item
  Listen(card.OnUpgradeFailure, [this] { _hold.Stop(); });
  Listen(card.OnUpgradeComplete, [this](bool) { OnUpgraded(); });
}

// Lets the player upgrade the item by pressing the card. While the finger stays on the card, _hold repeats the upgrade.
void EquipmentCardView::FollowFinger() {
  EquipmentCardUIComponent& view = Instance();
  Listen(view.Presses->Pressed, [this](auto&) {
    if (!CanBePressed()) return;
    _hold.Resume();  // Swap may have paused it during the last press
    _hold.StartHold();
    Press();
  });
  Listen(_hold.FireTrigger, [this] { Press(); });  // raised again and again while the finger stays on the card
  Listen(view.Presses->PointerUp, [this](auto&) { _hold.Stop(); });

  // When the finger leaves the card, the upgrades end. But when the item gets a new look, Swap only pauses them. They
  // then go on if the finger leaves the card and comes back, without a new press.
  Listen(view.Stays->PointerExit, [this](auto&) {
    if (!_hold.IsPaused()) _hold.Stop();
  });
  Listen(view.Stays->PointerEnter, [this](auto&) { _hold.Resume(); });
}

// Called when the requirement or the price on the card changes, for example after an upgrade. Shows both, and updates
// the card's button whenever the player begins or ceases to have enough for them.
void EquipmentCardView::ShowRequirementAndPrice() {
  _conditions.ClearBindings();
  _requirementView.reset();
  _priceView.reset();

  // The requirement is how much power the player needs for the next upgrade.
  if (const auto& requirement = ViewModel().Requirement.Value()) {
    _requirementView = RequirementViewFactory().Create(*requirement, *Instance().Requirement);
    _conditions.Listen(requirement->State.Changed, [this](auto&&...) { UpdateState(); });
  }

  // The price is how many supplies the upgrade costs.
  if (const auto& price = ViewModel().Price.Value()) {
    _priceView = PriceViewFactory().Create(*price, *Instance().Price);
    _conditions.Listen(price->State.Changed, [this](auto&&...) { UpdateState(); });
  }
  UpdateState();
}

// Returns what the card's button shows now: that the item can be upgraded (Default), or why not.
EquipmentCardState EquipmentCardView::State() const {
  using enum EquipmentCardState;
  const EquipmentCardViewModel& card = ViewModel();
  if (card.IsFullyUpgraded()) return MaxLevel;

  // An upgrade requires power, and costs supplies. Each of these two conditions has a `State`, which is true while the
  // player has enough. The condition is null if the upgrade requires no power, or costs nothing.
  const auto isUnmet = [](const auto& condition) { return condition.Value() && !condition.Value()->State.Value(); };
  if (card.IsTutorialComplete()) {
    if (isUnmet(card.Requirement)) return NotEnoughPower;
    if (isUnmet(card.Price)) return NotEnoughSupply;
    return Default;
  }

  // During the tutorial, only locked cards show why the item can't be upgraded. Some of them may say that the player
  // lacks power (`maySayLacksPower`), and the others say that the tutorial has locked them.
  const auto [isLocked, maySayLacksPower] = card.IsLockByTutorial.Value();
  if (maySayLacksPower && isUnmet(card.Requirement)) return NotEnoughPower;
  return isLocked ? BlockedByTutor : Default;
}

// Called whenever something has changed on which the card's button depends. Shows on the button whether the item can be
// upgraded, or why not. If the player lacks power, a tap on the button opens a tooltip.
void EquipmentCardView::UpdateState() {
  const EquipmentCardState state = State();
  Instance().ActionStateGroup->SetState(static_cast<int>(state));
  Instance().PowerTooltip->SetEnabled(state == EquipmentCardState::NotEnoughPower && !_isSwapping);
}

bool EquipmentCardView::IsStill() const {
  return !Instance().Animation->IsPlaying();
}

// Moves the card in (`isIn`) or out. Without an animation, it is there or gone at once.
void EquipmentCardView::Move(bool isIn, bool useAnimation) {
  _isIn = isIn;
  Instance().MayNextCardStart = false;  // the clip sets this when the next card can follow
  const char* const clip = isIn ? "Show" : "Hide";
  if (useAnimation) {
    DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, clip);
  } else {
    DataBinding::AnimationExtension::SetLastFrame(*Instance().Animation, clip);
  }
}

// Called before the cards disappear one after the other. From now on, the player can't press this card.
void EquipmentCardView::PrepareForSequenceHide() {
  _isIn = false;
  _hold.Stop();
}

// Returns whether the card reacts to a press now. This doesn't mean that the player has enough power and supplies for
// the upgrade.
bool EquipmentCardView::CanBePressed() const {
  // The card must have been shown, and must not be moving. While its item gets a new look, the player has to wait too.
  const bool isReady = _isIn && IsStill() && !_isSwapping;
  return isReady && Instance().Button->CanBeUsed() && !ViewModel().IsLockByTutorial.Value().IsLocked &&
         !ViewModel().IsFullyUpgraded();
}

// Upgrades the item if that is possible now. Called when the finger presses the card, and then again and again while
// the finger stays there.
void EquipmentCardView::Press() {
  if (CanBePressed()) return ViewModel().Upgrade();

  // The card can't be pressed now, so stop repeating the upgrade. But if the item is only getting a new look (Swap), go
  // on trying: the upgrade is possible again in a moment.
  if (!_isSwapping) _hold.Stop();
}

// Called when the player has upgraded the item. Shows that on the card, and at the item's place beside the character
// (_slot).
void EquipmentCardView::OnUpgraded() {
  VibrationFeedbackComponent::Execute(HapticPreset::LightImpact);
  if (!_slot) Engine::Logger::LogWarning("Unable to get slotView for the specified type: " + ViewModel().Type);

  // After several upgrades, the item looks different. An upgrade that changes the look has a longer animation than the
  // others.
  const bool hasNewLook = ViewModel().IsFirstGradeIndex();
  if (hasNewLook) return StartTask(Swap());
  DataBinding::AnimationExtension::PlayFromStart(*Instance().ItemAnimation, "IsDone");
  if (_slot) _slot->PlayUpgradeItemAnimation();
}

// Shows that the item has got a new look. The item's picture flies from the card to the item's place beside the
// character, and the card then shows the next look. During this animation, the item can't be upgraded.
Awaiter<> EquipmentCardView::Swap() {
  // A finger that stays on the card no longer repeats the upgrade. FollowFinger ends this pause when the player presses
  // the card again, or when the finger leaves the card and comes back.
  _hold.Pause();
  _isSwapping = true;
  UpdateState();  // during the animation, a tap on the button opens no tooltip
  const float seconds = DataBinding::AnimationExtension::PlayFromStart(*Instance().ItemAnimation, "Swap");
  SendPictureToSlot();

  // The card's picture is replaced at the moment in which the animation hides it.
  co_await Engine::Seconds(Instance().SwapDelay);
  Instance().SparksSystem->Play();
  ViewModel().UpdateNextItem();

  // Wait until the animation is over. From then on, the item can be upgraded again.
  co_await Engine::Seconds(seconds - Instance().SwapDelay);
  _isSwapping = false;
  UpdateState();
}

// Lets the picture of the item's new look fly from the card to the slot, which is the item's place beside the
// character. The slot also plays an animation, in which its own picture is replaced.
void EquipmentCardView::SendPictureToSlot() {
  const bool canFly = _slot && Instance().Flight;  // the picture needs a target, and an object that moves it
  if (canFly) {
    StartTask(Instance().Flight->Play(ViewModel().NextItem.Value().Icon, *_slot->Root()));
  } else {
    Engine::Logger::LogWarning("[EquipmentLvlUpAnimationController] No slot found for type: " + ViewModel().Type);
  }
  if (_slot) _slot->PlayChangeItemAnimation();
}

}  // namespace Zendrik::Game
