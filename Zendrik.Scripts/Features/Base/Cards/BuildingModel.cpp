#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"

#include <algorithm>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Raids/RaidChests.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"

namespace Zendrik::Game {

BuildingModel::BuildingModel(Shared::IUser& user, Shared::BuildingData& data, const Game::BuildingView& view,
                             BuildingCardsUIPresenter& cards, BuildingWork work)
    : Data(data),
      BuildingView(view),
      _user(user),
      _cards(cards),
      _work(work),
      _previousGrade(data.GradeIndex.Value()),
      _buildingObserver(data, [this] { OnBuildingDataChanged(); }) {
  SetUpgradeRequirement();
}

bool BuildingModel::IsDamaged() const {
  return Shared::IsDamaged(Data, _user);
}

const Shared::Requirement& BuildingModel::UpgradeRequirement() const {
  return *_user.Metadata().Actions.Get(Data.Grade().UpgradeAction).Requirement;
}

void BuildingModel::OnBuildingDataChanged() {
  // A reward can set the grade that the building has already.
  if (Data.GradeIndex.Value() == _previousGrade) return;
  BuildingGradeChanged.Raise(*this);  // meanwhile, PreviousGrade still returns the grade before the upgrade
  _previousGrade = Data.GradeIndex.Value();
  SetUpgradeRequirement();
}

// Each upgrade has a requirement of its own.
void BuildingModel::SetUpgradeRequirement() {
  if (_work == BuildingWork::Upgrade) {
    _upgradeRequirementObserver.emplace(UpgradeRequirement(), _user, [this] { UpdateCardVisibility(); });
  }
  UpdateCardVisibility();
}

void BuildingModel::UpdateCardVisibility() {
  const bool mustBeVisible = NeedsCard();
  if (mustBeVisible == _mustBeVisible) return;
  _mustBeVisible = mustBeVisible;
  VisibilityChanged.Raise(*this);
}

bool BuildingModel::NeedsCard() const {
  if (_work == BuildingWork::Repair) return IsDamaged();
  return UpgradeRequirement().IsMet(_user) && !IsDamaged();
}

void BuildingModel::Show() {
  if (!_card) _card = &_cards.PopCard(*this);
}

// The number of the chest that raiders have broken decides what the repair costs.
void BuildingModel::ShowRepair(int chestNumber) {
  // If raiders have come while the player is here to upgrade buildings, the repair waits for a later visit.
  if (_work != BuildingWork::Repair) return;
  _chestNumber = chestNumber;
  Show();
  _card->SetBroke(chestNumber);
  _repairClicks = _card->OnRepairClick.Listen(On<&BuildingModel::SetRepaired>(this));
}

void BuildingModel::Hide() {
  _repairClicks = {};
  BuildingCardUIPresenter* const card = std::exchange(_card, nullptr);
  if (card) _cards.PushCard(*card);  // from now on, another building can use it
}

bool BuildingGroupModel::MustBeVisible() const {
  return std::ranges::any_of(BuildingInfos, &BuildingModel::MustBeVisible);
}

void BuildingGroupModel::ShowCards() const {
  for (BuildingModel* building : BuildingInfos) building->Show();
}

// After a raid, each damaged building gets a card for its repair, and the others get the ordinary card for upgrades.
void BuildingGroupModel::ShowDamageCards() const {
  // Raiders break chests, and each chest stands for one building.
  const int chests = std::min(Shared::RaidChestDescription::Enum().Count(), static_cast<int>(BuildingInfos.size()));
  for (int chest = 0; chest < chests; ++chest) {
    BuildingModel& building = *BuildingInfos[static_cast<std::size_t>(chest)];
    if (building.IsDamaged()) {
      building.ShowRepair(chest);
    } else if (!building.Data.IsFinalGrade()) {
      building.Show();
    }
  }
}

void BuildingGroupModel::HideCards() const {
  for (BuildingModel* building : BuildingInfos) building->Hide();
}

}  // namespace Zendrik::Game
