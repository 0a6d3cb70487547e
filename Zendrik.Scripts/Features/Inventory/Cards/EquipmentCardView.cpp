#include "Zendrik.Scripts/Features/Inventory/Cards/EquipmentCardView.h"

#include <algorithm>
#include <array>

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

void EquipmentCardUIComponent::DeclareFields(Framework::Fields<EquipmentCardUIComponent> fields) {
  using Self = EquipmentCardUIComponent;
  Members<&Self::Type, &Self::Item, &Self::Button, &Self::Presses, &Self::Stays, &Self::Progress, &Self::Price,
          &Self::SecondPrice, &Self::Free, &Self::Requirement, &Self::ActionStateGroup, &Self::PowerTooltip,
          &Self::Animation, &Self::ItemAnimation, &Self::SparksSystem, &Self::SwapDelay, &Self::Flight,
          &Self::FingerClipSettings>()(fields);
}

void EquipmentCardUIComponent::DeclareMethods(Engine::Methods<EquipmentCardUIComponent> methods) {
  methods("NextCardMayStart", &EquipmentCardUIComponent::NextCardMayStart);
}

void EquipmentCardView::BindViewModel() {
  EquipmentCardUIComponent& view = Instance();
  EquipmentCardViewModel& card = ViewModel();
  Follow(card.NextItem, [&view](const InventoryItem& item) { view.Item->Show(item); });
  Follow(card.UpgradePercent, view.Progress);

  // These three decide whether the player can make the next upgrade now.
  Follow(card.IsLockByTutorial, [this](const auto&) { ShowRequirementAndPrice(); });
  Listen(card.Requirement.Changed, [this](auto&&...) { ShowRequirementAndPrice(); });
  Listen(card.Prices.Changed, [this](auto&&...) { ShowRequirementAndPrice(); });

  FollowFinger();  // a press upgrades the item
  Listen(card.OnUpgradeFailure, [this] { _hold.Stop(); });
  Listen(card.OnUpgradeComplete, [this](bool) { OnUpgraded(); });
}

// While the finger stays on the card, `_hold` repeats the upgrade. When the item gets a new look, Swap pauses this, so
// that the player sees the look first. The upgrades go on when the finger leaves the card and comes back.
void EquipmentCardView::FollowFinger() {
  EquipmentCardUIComponent& view = Instance();
  Listen(view.Presses->Pressed, [this](auto&) {
    if (!CanBePressed()) return;
    _hold.Resume();  // the last press may have ended in a pause
    _hold.StartHold();
    Press();
  });
  Listen(_hold.FireTrigger, [this] { Press(); });  // raised again and again while the finger stays on the card
  Listen(view.Presses->PointerUp, [this](auto&) { _hold.Stop(); });

  // A hold that is paused doesn't end here, because the finger may come back.
  Listen(view.Stays->PointerExit, [this](auto&) {
    if (!_hold.IsPaused()) _hold.Stop();
  });
  Listen(view.Stays->PointerEnter, [this](auto&) { _hold.Resume(); });
}

void EquipmentCardView::ShowRequirementAndPrice() {
  _conditions.ClearBindings();
  _requirementView.reset();
  _priceViews.clear();

  // The requirement is power, and the price is usually supplies. Their `State` tells whether the player has enough.
  if (const auto& requirement = ViewModel().Requirement.Value()) {
    _requirementView = RequirementViewFactory().Create(*requirement, *Instance().Requirement);
    _conditions.Listen(requirement->State.Changed, [this](auto&&...) { UpdateState(); });
  }

  const auto& prices = ViewModel().Prices.Value();
  const std::array places{Instance().Price, Instance().SecondPrice};
  for (std::size_t i = 0; i < places.size(); ++i) {
    const bool isNeeded = i < prices.size();
    places[i]->Owner().SetActive(isNeeded);
    if (!isNeeded) continue;
    _priceViews.push_back(PriceViewFactory().Create(*prices[i], *places[i]));
    _conditions.Listen(prices[i]->State.Changed, [this](auto&&...) { UpdateState(); });
  }
  Instance().Free->SetActive(prices.empty());  // isn't seen on an item that has all its upgrades
  UpdateState();
}

EquipmentCardState EquipmentCardView::State() const {
  using enum EquipmentCardState;
  const EquipmentCardViewModel& card = ViewModel();
  if (card.IsFullyUpgraded()) return MaxLevel;

  // The requirement and the prices have a `State`, which is true while the player has enough.
  const auto isUnmet = [](const auto& condition) { return !condition->State.Value(); };
  const auto& requirement = card.Requirement.Value();
  const bool lacksPower = requirement && isUnmet(requirement);
  if (card.IsTutorialComplete()) {
    if (lacksPower) return NotEnoughPower;
    return std::ranges::any_of(card.Prices.Value(), isUnmet) ? NotEnoughSupply : Default;
  }

  // During the tutorial, only locked cards show why the item can't be upgraded. Some of them may say that the player
  // lacks the power (`maySayLacksPower`, which is never true for other cards). The rest say that it isn't their turn.
  const auto [isLocked, maySayLacksPower] = card.IsLockByTutorial.Value();
  if (maySayLacksPower && lacksPower) return NotEnoughPower;
  return isLocked ? BlockedByTutor : Default;
}

void EquipmentCardView::UpdateState() {
  const EquipmentCardState state = State();
  Instance().ActionStateGroup->SetState(static_cast<int>(state));
  Instance().PowerTooltip->SetEnabled(state == EquipmentCardState::NotEnoughPower && !_isSwapping);
}

bool EquipmentCardView::IsStill() const {
  return !Instance().Animation->IsPlaying();
}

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

// The player may still lack the power or the supplies for the upgrade.
bool EquipmentCardView::CanBePressed() const {
  // While the item gets a new look (`_isSwapping`), the player has to wait too.
  const bool isReady = _isIn && IsStill() && !_isSwapping;
  return isReady && Instance().Button->CanBeUsed() && !ViewModel().IsLockByTutorial.Value().IsLocked &&
         !ViewModel().IsFullyUpgraded();
}

// Called when the finger presses the card, and again and again while it stays there.
void EquipmentCardView::Press() {
  if (CanBePressed()) return ViewModel().Upgrade();

  // While the item is getting a new look (Swap), let _hold repeat the press: an upgrade is possible again in a moment.
  if (!_isSwapping) _hold.Stop();
}

// `_slot` is the item's place beside the character.
void EquipmentCardView::OnUpgraded() {
  VibrationFeedbackComponent::Execute(HapticPreset::LightImpact);
  if (!_slot) Engine::Logger::LogWarning("Unable to get slotView for the specified type: " + ViewModel().Type);

  // After several upgrades, the item gets another look, which has a longer animation.
  const bool hasNewLook = ViewModel().IsFirstGradeIndex();
  if (hasNewLook) return StartTask(Swap());
  DataBinding::AnimationExtension::PlayFromStart(*Instance().ItemAnimation, "IsDone");
  if (_slot) _slot->PlayUpgradeItemAnimation();
}

// Shows that the item has got a new look. The item's picture flies from the card to the item's place beside the
// character, and the card then shows the next look.
Awaiter<> EquipmentCardView::Swap() {
  // While the finger stays on the card, `_hold` repeats the upgrade. Pause this, so that the player sees the new look
  // first. FollowFinger resumes it when the finger presses the card again, or leaves it and comes back.
  _hold.Pause();
  _isSwapping = true;
  UpdateState();  // switches off the card's tooltip during the animation
  const float seconds = DataBinding::AnimationExtension::PlayFromStart(*Instance().ItemAnimation, "Swap");
  SendPictureToSlot();

  // The card's picture is replaced at the moment in which the animation hides it.
  co_await Engine::Seconds(Instance().SwapDelay);
  Instance().SparksSystem->Play();
  ViewModel().UpdateNextItem();

  co_await Engine::Seconds(seconds - Instance().SwapDelay);
  _isSwapping = false;
  UpdateState();
}

// The slot is the item's place beside the character. It also plays an animation, in which its own picture is replaced.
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
