#pragma once

#include <optional>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"

// Which of a base's buildings have a card on the screen.
namespace Zendrik::Game {

class BuildingCardUIPresenter;
class BuildingCardsUIPresenter;

// What the cards are there for.
enum class BuildingWork { Upgrade, Repair };

class BuildingModel {
 public:
  BuildingModel(Shared::IUser& user, Shared::BuildingData& data, const Game::BuildingView& view,
                BuildingCardsUIPresenter& cards, BuildingWork work);
  ~BuildingModel() { Hide(); }

  Shared::BuildingData& Data;
  const Game::BuildingView BuildingView;
  Framework::Event<BuildingModel&> VisibilityChanged, BuildingGradeChanged;
  // With the number of the chest.
  Framework::Event<int> Repaired;

  // Still the old one while a change is reported.
  int PreviousGrade() const { return _previousGrade; }
  bool MustBeVisible() const { return _mustBeVisible; }
  bool IsDamaged() const;
  // Null while it holds none.
  BuildingCardUIPresenter* CardPresenter() const { return _card; }

  // These take a card, which is not shown yet, and give it back.
  void Show();
  void ShowRepair(int chestNumber);
  void Hide();

 private:
  const Shared::Requirement& UpgradeRequirement() const;
  void OnBuildingDataChanged();
  void SetUpgradeRequirement();
  void UpdateCardVisibility();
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

// The cards of a group come together as soon as one of them has to, and go when none has.
struct BuildingGroupModel {
  int BuildingIndex = 0;
  std::vector<BuildingModel*> BuildingInfos;
  bool VisibleWait = false;  // what was last asked for

  bool MustBeVisible() const;
  void ShowCards() const;
  // A building's place in the group is the number of its chest.
  void ShowDamageCards() const;
  void HideCards() const;
};

}  // namespace Zendrik::Game
