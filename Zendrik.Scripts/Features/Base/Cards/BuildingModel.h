#pragma once

#include <optional>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"

// Decides which buildings of a base have a card on the screen.
namespace Zendrik::Game {

class BuildingCardUIPresenter;
class BuildingCardsUIPresenter;

enum class BuildingWork { Upgrade, Repair };

// Watches one building of the player's base. It tells when the building has been upgraded, and whether the building
// needs a card now: because it can be upgraded, or because it has to be repaired.
class BuildingModel {
 public:
  BuildingModel(Shared::IUser& user, Shared::BuildingData& data, const Game::BuildingView& view,
                BuildingCardsUIPresenter& cards, BuildingWork work);
  ~BuildingModel() { Hide(); }

  Shared::BuildingData& Data;
  const Game::BuildingView BuildingView;
  Framework::Event<BuildingModel&> VisibilityChanged, BuildingGradeChanged;
  Framework::Event<int> Repaired;  // when the player has paid; the value is the number of the chest, from 0

  // Returns the building's present grade, which is the number of its upgrades. But while BuildingGradeChanged is being
  // raised, returns the grade before the upgrade.
  int PreviousGrade() const { return _previousGrade; }
  bool MustBeVisible() const { return _mustBeVisible; }  // the building needs a card now
  bool IsDamaged() const;
  BuildingCardUIPresenter* CardPresenter() const { return _card; }  // null if the building has no card

  // `Show` gives the building a card for upgrades, and ShowRepair gives it a card for repairs. The card stays hidden
  // until the screen shows it. `Hide` takes the card away.
  void Show();
  void ShowRepair(int chestNumber);
  void Hide();

 private:
  const Shared::Requirement& UpgradeRequirement() const;
  void OnBuildingDataChanged();
  void SetUpgradeRequirement();
  void UpdateCardVisibility();
  bool NeedsCard() const;
  void SetRepaired() { Repaired.Raise(_chestNumber); }

  Shared::IUser& _user;
  BuildingCardsUIPresenter& _cards;
  const BuildingWork _work;
  BuildingCardUIPresenter* _card = nullptr;
  int _previousGrade;
  int _chestNumber = 0;
  bool _mustBeVisible = false;
  Shared::SharedDataObserver _buildingObserver;
  std::optional<Shared::SharedDataObserver> _upgradeRequirementObserver;
  Framework::Subscription _repairClicks;
};

// Buildings whose cards appear and disappear together.
struct BuildingGroupModel {
  std::vector<BuildingModel*> BuildingInfos;
  bool VisibleWait = false;  // true if the cards were last told to appear, false if they were told to disappear

  bool MustBeVisible() const;
  void ShowCards() const;
  // The first building gets the card that repairs the first chest, and so on. If this chest isn't broken, the building
  // gets a card for upgrades instead, unless it is finished.
  void ShowDamageCards() const;
  void HideCards() const;
};

}  // namespace Zendrik::Game
