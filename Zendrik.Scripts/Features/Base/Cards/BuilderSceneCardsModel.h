#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"

namespace Zendrik::Game {

class BuilderSceneRoot;

// The buildings of the base, while it is built or repaired; empty otherwise. A building index is a stage of the base.
class BuilderSceneCardsModel {
 public:
  const std::vector<std::unique_ptr<BuildingModel>>& BuildingModels() const { return _buildingModels; }
  // By card group.
  std::map<int, BuildingGroupModel> GroupModels;
  // By building index.
  std::map<int, std::vector<BuildingModel*>> SceneBuildings;
  // The first stage that is not finished; one past the last when all are.
  const Tools::Property<int>& AvailableBuilding() const { return _availableBuilding; }

  void Add(std::unique_ptr<BuildingModel> model);
  // Gives the cards back.
  void Clear();
  void UpdateAvailableBuilding();

  // False for an index that the base doesn't have.
  bool IsBuildingFinalGrade(int buildingIndex) const;
  // The first that is not finished, or null.
  BuildingModel* GetNextBuilding() const;
  // Adds the way to its next part to the animations.
  void FocusToNextBuilding(BuilderSceneRoot& root) const;

 private:
  std::vector<std::unique_ptr<BuildingModel>> _buildingModels;
  Tools::Property<int> _availableBuilding;
};

}  // namespace Zendrik::Game
