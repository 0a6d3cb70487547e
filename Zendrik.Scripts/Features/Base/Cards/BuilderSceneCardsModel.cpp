#include "Zendrik.Scripts/Features/Base/Cards/BuilderSceneCardsModel.h"

#include <algorithm>

#include "Engine/Scopes/ServiceClass.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderSceneRoot.h"

namespace Zendrik::Game {

const Engine::Services<BuilderSceneCardsModel> services;

void BuilderSceneCardsModel::Add(std::unique_ptr<BuildingModel> model) {
  const BuildingView& view = model->BuildingView;
  SceneBuildings[view.BuildingIndex].push_back(model.get());
  BuildingGroupModel& group = GroupModels[view.CardGroup];
  if (group.BuildingInfos.empty()) group.BuildingIndex = view.BuildingIndex;
  group.BuildingInfos.push_back(model.get());
  _buildingModels.push_back(std::move(model));
}

void BuilderSceneCardsModel::Clear() {
  GroupModels.clear();
  SceneBuildings.clear();
  _buildingModels.clear();
}

void BuilderSceneCardsModel::UpdateAvailableBuilding() {
  int index = 0;
  while (IsBuildingFinalGrade(index)) ++index;
  _availableBuilding.SetValue(index);
}

bool BuilderSceneCardsModel::IsBuildingFinalGrade(int buildingIndex) const {
  const auto found = SceneBuildings.find(buildingIndex);
  return found != SceneBuildings.end() &&
         std::ranges::all_of(found->second, [](const BuildingModel* model) { return model->Data.IsFinalGrade(); });
}

BuildingModel* BuilderSceneCardsModel::GetNextBuilding() const {
  for (const auto& model : _buildingModels) {
    if (!model->Data.IsFinalGrade()) return model.get();
  }
  return nullptr;
}

void BuilderSceneCardsModel::FocusToNextBuilding(BuilderSceneRoot& root) const {
  if (const BuildingModel* const next = GetNextBuilding()) {
    root.EnqueueFocusToPart(next->BuildingView.BuildingIndex, next->BuildingView.CardIndex,
                            next->Data.GradeIndex.Value());
  }
}

}  // namespace Zendrik::Game
