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

void EquipmentCardUIComponent::DeclareFields(Framework::Fields<EquipmentCardUIComponent> fields) {
  using Self = EquipmentCardUIComponent;
  Members<&Self::Type, &Self::Item, &Self::Button, &Self::Presses, &Self::Stays, &Self::Progress, &Self::Price,
          &Self::Requirement, &Self::ActionStateGroup, &Self::PowerTooltip, &Self::Animation, &Self::ItemAnimation,
          &Self::SparksSystem, &Self::SwapDelay, &Self::Flight, &Self::FingerClipSettings>()(fields);
}

void EquipmentCardUIComponent::DeclareMethods(Engine::Methods<EquipmentCardUIComponent> methods) {
  methods("NextCardMayStart", &EquipmentCardUIComponent::NextCardMayStart);
}

void EquipmentCardView::BindViewModel() {
  EquipmentCardUIComponent& view = Instance();
  EquipmentCardViewModel& card = ViewModel();
  Follow(card.NextItem, [&view](const InventoryItem& item) { view.Item->Show(item); });
  Follow(card.UpgradePercent, view.Progress);
  Follow(card.IsLockByTutorial, [this](const auto&) { FollowConditions(); });
  Listen(card.Requirement.Changed, [this](auto&&...) { FollowConditions(); });
  Listen(card.Price.Changed, [this](auto&&...) { FollowConditions(); });

  Listen(view.Presses->Pressed, [this](auto&) {
    if (!CanBePressed()) return;
    _hold.Resume();
    _hold.StartHold();
    Press();
  });
  Listen(view.Presses->PointerUp, [this](auto&) { _hold.Stop(); });
  Listen(view.Stays->PointerEnter, [this](auto&) { _hold.Resume(); });
  Listen(view.Stays->PointerExit, [this](auto&) {
    if (!_hold.IsPaused()) _hold.Stop();
  });
  Listen(_hold.FireTrigger, [this] { Press(); });
  Listen(card.OnUpgradeFailure, [this] { _hold.Stop(); });
  Listen(card.OnUpgradeComplete, [this](bool) { OnUpgraded(); });
}

void EquipmentCardView::FollowConditions() {
  _conditions.ClearBindings();
  _requirementView.reset();
  _priceView.reset();
  if (const auto& requirement = ViewModel().Requirement.Value()) {
    _requirementView = RequirementViewFactory().Create(*requirement, *Instance().Requirement);
    _conditions.Listen(requirement->State.Changed, [this](auto&&...) { UpdateState(); });
  }
  if (const auto& price = ViewModel().Price.Value()) {
    _priceView = PriceViewFactory().Create(*price, *Instance().Price);
    _conditions.Listen(price->State.Changed, [this](auto&&...) { UpdateState(); });
  }
  UpdateState();
}

EquipmentCardState EquipmentCardView::State() const {
  using enum EquipmentCardState;
  const EquipmentCardViewModel& card = ViewModel();
  if (card.IsFullyUpgraded()) return MaxLevel;
  const auto fails = [](const auto& condition) { return condition.Value() && !condition.Value()->State.Value(); };
  if (const auto [isLocked, lacksPower] = card.IsLockByTutorial.Value(); !card.IsTutorialComplete()) {
    return lacksPower && fails(card.Requirement) ? NotEnoughPower : isLocked ? BlockedByTutor : Default;
  }
  return fails(card.Requirement) ? NotEnoughPower : fails(card.Price) ? NotEnoughSupply : Default;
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
  Instance().MayNextCardStart = false;
  const char* const clip = isIn ? "Show" : "Hide";
  if (!useAnimation) return DataBinding::AnimationExtension::SetLastFrame(*Instance().Animation, clip);
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, clip);
}

void EquipmentCardView::PrepareForSequenceHide() {
  _isIn = false;
  _hold.Stop();
}

bool EquipmentCardView::CanBePressed() const {
  return _isIn && IsStill() && !_isSwapping && Instance().Button->CanBeUsed() &&
         !ViewModel().IsLockByTutorial.Value().IsLocked && !ViewModel().IsFullyUpgraded();
}

void EquipmentCardView::Press() {
  if (CanBePressed()) return ViewModel().Upgrade();
  if (!_isSwapping) _hold.Stop();
}

void EquipmentCardView::OnUpgraded() {
  VibrationFeedbackComponent::Execute(HapticPreset::LightImpact);
  if (!_slot) Engine::Logger::LogWarning("Unable to get slotView for the specified type: " + ViewModel().Type);
  if (ViewModel().IsFirstGradeIndex()) return StartTask(Swap());
  DataBinding::AnimationExtension::PlayFromStart(*Instance().ItemAnimation, "IsDone");
  if (_slot) _slot->PlayUpgradeItemAnimation();
}

Awaiter<> EquipmentCardView::Swap() {
  _hold.Pause();
  _isSwapping = true;
  UpdateState();
  const float seconds = DataBinding::AnimationExtension::PlayFromStart(*Instance().ItemAnimation, "Swap");
  if (_slot && Instance().Flight) {
    StartTask(Instance().Flight->Play(ViewModel().NextItem.Value().Icon, *_slot->Root()));
  } else {
    Engine::Logger::LogWarning("[EquipmentLvlUpAnimationController] No slot found for type: " + ViewModel().Type);
  }
  if (_slot) _slot->PlayChangeItemAnimation();
  co_await Engine::Seconds(Instance().SwapDelay);
  Instance().SparksSystem->Play();
  ViewModel().UpdateNextItem();
  co_await Engine::Seconds(seconds - Instance().SwapDelay);
  _isSwapping = false;
  UpdateState();
}

}  // namespace Zendrik::Game
