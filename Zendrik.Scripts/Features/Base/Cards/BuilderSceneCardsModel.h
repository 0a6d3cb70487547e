#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"

namespace Zendrik::Game {

class BuilderSceneRoot;

// Lists the buildings of the base that the player is building or repairing now. Everywhere else in the game, the list
// is empty.
class BuilderSceneCardsModel {
 public:
  const std::vector<std::unique_ptr<BuildingModel>>& BuildingModels() const { return _buildingModels; }
  std::map<int, BuildingGroupModel> GroupModels;              // by the number of the group (BuildingView::CardGroup)
  std::map<int, std::vector<BuildingModel*>> SceneBuildings;  // by the number of their stage, from 0
  // The number of the first stage that isn't finished. When all stages are finished, it is the number of stages.
  const Tools::Property<int>& AvailableBuilding() const { return _availableBuilding; }

  void Add(std::unique_ptr<BuildingModel> model);
  // The buildings' cards leave the screen.
  void Clear();
  // Call this after each upgrade.
  void UpdateAvailableBuilding();

  // Returns whether all cards of a stage are finished. Returns false if the base has no such stage.
  bool IsBuildingFinalGrade(int buildingIndex) const;
  // Returns the first building that isn't finished, or null if the base is finished.
  BuildingModel* GetNextBuilding() const;
  // Moves the camera to the next part that the player can build, as soon as the scene's earlier animations are over.
  void FocusToNextBuilding(BuilderSceneRoot& root) const;

 private:
  std::vector<std::unique_ptr<BuildingModel>> _buildingModels;
  Tools::Property<int> _availableBuilding;
};

}  // namespace Zendrik::Game
