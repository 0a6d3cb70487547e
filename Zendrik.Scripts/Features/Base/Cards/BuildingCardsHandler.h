#pragma once

#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

class BuilderSceneCardsModel;
struct BuilderSceneProvider;
class BuilderScreenUIPresenter;
class BuildingGroupQueue;
struct ClientData;
class GameStateMachineModel;
struct LastBuildBuilderData;
class NextBuilderDescriptionContext;

// When the player enters the base, makes a building model for each card and shows what has been built so far. After
// each upgrade, shows the new part in the scene, and decides which cards appear and disappear.
class BuildingCardsHandler final : public IWorkedBaseActivatable, Bindings {
 public:
  BuildingCardsHandler(Shared::IUser& user, BuilderSceneProvider& scene, BuilderSceneCardsModel& cards,
                       BuilderScreenUIPresenter& screen, BuildingGroupQueue& queue, ClientData& clientData,
                       NextBuilderDescriptionContext& context, LastBuildBuilderData& lastBuilt,
                       GameStateMachineModel& states);

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override;

 private:
  void ListenToStories();
  void CreateModels(BuildingWork work);
  void CreateModel(const BuildingView& view, BuildingWork work);
  void ShowBuiltParts(const BuildingView& view, int grade) const;
  void RememberLastPart(const BuildingView& view, int grade) const;
  void UpdateBuildingView(const BuildingModel& model);
  void UpdateAllCardsVisibility();
  void UpdateCardGroupVisibility(BuildingGroupModel& group);

  Shared::IUser& _user;
  BuilderSceneProvider& _scene;
  BuilderSceneCardsModel& _cards;
  BuilderScreenUIPresenter& _screen;
  BuildingGroupQueue& _queue;
  ClientData& _clientData;
  NextBuilderDescriptionContext& _context;
  LastBuildBuilderData& _lastBuilt;
  GameStateMachineModel& _states;
};

}  // namespace Zendrik::Game
