/*
 * Fills the workshop's screen for the weapon on the bench and locks it once the weapon is
 * finished. FillView does the main work: it writes the title, sets the marks, and then either
 * shows the button with the price of the next part or starts the bar. While the bar fills,
 * IsCurrentProcess is true, and the workshop's controllers wait for that before they lead the
 * player away. The lock on the close button outlasts the bar, so ShowView has to take it off
 * again.
 */
#include "Zendrik.Scripts/Features/Base/Workshop/WeaponScreen.h"

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Prices/StructuralPrices.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgressBar.h"
#include "Zendrik.Scripts/Features/Store/Prices/PriceViews.h"

namespace Zendrik::Game {

const Register<WeaponGradesUIView, WeaponUpgradeSwitchUIView, WeaponScreenUIView> classes;
const Services<WeaponScreenUIPresenter> services;

// Each mark stands for one part of the weapon. `availableIndex` is the part that the player can make next.
void WeaponGradesUIView::SetGrade(int availableIndex) const {
  // With four marks and an `availableIndex` of 2, marks 0 and 1 are done, mark 2 is available and
  // mark 3 is inactive. An index equal to the number of marks turns them all to done.
  for (int index = 0; const auto& mark : WeaponGrades) {
    if (index < availableIndex) {
      mark->SetState(Done);
    } else if (index == availableIndex) {
      mark->SetState(Available);
    } else {
      mark->SetState(Inactive);
    }
    ++index;
  }
  VibrationFeedback->Execute();
}

void WeaponGradesUIView::DeclareFields(Framework::Fields<WeaponGradesUIView> fields) {
  MembersAfter<UIView, &WeaponGradesUIView::WeaponGrades, &WeaponGradesUIView::VibrationFeedback>()(fields);
}

void WeaponUpgradeSwitchUIView::SetUpgrading() {
  // Ends a bar that may still be running, so that IsCurrentProcess is false while the button is
  // shown.
  _progress = 0;
  _upgradeSwitchState->SetState(0);  // shows the upgrade button
}

void WeaponUpgradeSwitchUIView::SetDone() {
  _upgradeSwitchState->SetState(1);  // replaces the upgrade button by a bar
  const bool canBeSeen = IsActiveInScene();
  // A hidden view gets no time, so that the controllers don't wait for a bar that nobody can see.
  _progress = canBeSeen ? _doneAnimationDuration : 0;  // how many seconds are left until the bar is full
  // Depends on `_progress` from the line above: a running bar starts empty, a skipped one is full
  // at once.
  _doneProgressBar->SetFillAmount(IsCurrentProcess() ? 0 : 1);
}

void WeaponUpgradeSwitchUIView::Update() {
  if (!IsCurrentProcess()) return;
  // The time is cut off at 0, so the last step writes a fill of exactly 1 before the check above
  // ends the updates. With a duration of 1 and 0.25 seconds left, the fill is 0.75.
  _progress = std::max(_progress - Engine::Time::Delta(), 0.f);
  _doneProgressBar->SetFillAmount(1 - _progress / _doneAnimationDuration);
}

void WeaponUpgradeSwitchUIView::DeclareFields(Framework::Fields<WeaponUpgradeSwitchUIView> fields) {
  using Self = WeaponUpgradeSwitchUIView;
  MembersAfter<UIView, &Self::_upgradeSwitchState, &Self::_doneProgressBar, &Self::_doneAnimationDuration>()(fields);
}

void WeaponScreenUIView::DeclareFields(Framework::Fields<WeaponScreenUIView> fields) {
  using Self = WeaponScreenUIView;
  MembersAfter<UIView, &Self::FingerClipSetting, &Self::ProgressUIView, &Self::PriceUIView, &Self::GradesUIView,
               &Self::UpgradeSwitchUIView, &Self::CloseButton, &Self::UpgradeButton, &Self::Title>()(fields);
}

WeaponScreenUIPresenter::WeaponScreenUIPresenter(IUIFeedbackContext& feedback, Shared::IUser& user)
    : BlockerSingletonUIPresenter(feedback),
      _user(user),
      _progress(BindChild(std::make_unique<BuilderProgressUIPresenter>(user))),
      _price(BindChild(std::make_unique<PriceContainerUIPresenter>(user))) {}

void WeaponScreenUIPresenter::OnSetView() {
  _progress.SetView(View()->ProgressUIView);
  _price.SetView(View()->PriceUIView);
}

void WeaponScreenUIPresenter::Subscribe() {
  OnClick(View()->CloseButton, [this] { CloseUI(); });
}

void WeaponScreenUIPresenter::InitPresenters(const Shared::BuilderDescription& builder) {
  _progress.UpdateBuilder(builder);
}

void WeaponScreenUIPresenter::FillView(const Shared::BuildingData& weapon, const BuildingView& look) {
  WeaponScreenUIView& view = *View();
  const bool isUpgraded = look.IsUpgradedWeapon();
  view.Title->SetText(Translate(look.LocalizationNameKey) + (isUpgraded ? Translate("Weapons/item_upgraded") : ""));
  // The index also tells how many parts are made, because the first part belongs to grade 1. At
  // index 0, the first mark is the available one.
  view.GradesUIView->SetGrade(weapon.GradeIndex.Value());
  // A finished weapon has no next part, so its upgrade action must not be looked up.
  if (weapon.IsFinalGrade()) {
    ShowFinished();
  } else {
    ShowUpgradeButton(weapon, isUpgraded);
  }
}

// A bar fills, and then the player is taken back to the base. They can't leave before.
void WeaponScreenUIPresenter::ShowFinished() const {
  // HandleBackButton asks the same button, so this one lock blocks both ways out.
  View()->CloseButton->SetInteractable(false);
  View()->UpgradeSwitchUIView->SetDone();
}

// For an improved weapon (isUpgraded), the button has another text.
void WeaponScreenUIPresenter::ShowUpgradeButton(const Shared::BuildingData& weapon, bool isUpgraded) {
  const Shared::ActionDescription& nextPart = _user.Metadata().Actions.Get(weapon.Grade().UpgradeAction);
  // The button has a label for one amount. Only a price that consists of several needs copies of it.
  const bool hasSeveralAmounts = Shared::Exists<Shared::CompositePrice>(*nextPart.Price);
  _price.Set(*nextPart.Price, /*needInstantiate=*/hasSeveralAmounts, isUpgraded);
  View()->UpgradeSwitchUIView->SetUpgrading();
}

void WeaponScreenUIPresenter::SetCloseButtonActive(bool isActive) {
  if (View()) View()->CloseButton->Owner().SetActive(isActive);
}

void WeaponScreenUIPresenter::ShowView(bool useAnimation, Completion completion) {
  SetCloseButtonActive(true);
  // Takes off the lock from ShowFinished; otherwise the player couldn't close the screen for their
  // next weapon.
  if (View()) View()->CloseButton->SetInteractable(true);
  BlockerSingletonUIPresenter::ShowView(useAnimation, std::move(completion));
}

void WeaponScreenUIPresenter::HandleBackButton() {
  if (View()->CloseButton->CanBeUsed()) CloseUI();
}

}  // namespace Zendrik::Game
