#include "Zendrik.Scripts/Features/Base/Cards/BuildingCardsHandler.h"

#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuilderSceneCardsModel.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingGroupQueue.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderMono.h"
#include "Zendrik.Scripts/Features/Base/Scene/LastBuildBuilderData.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Environment/Grass.h"

namespace Zendrik::Game {

const Services<BuildingCardsHandler> services;

BuildingCardsHandler::BuildingCardsHandler(Shared::IUser& user, BuilderSceneProvider& scene,
                                           BuilderSceneCardsModel& cards, BuilderScreenUIPresenter& screen,
                                           BuildingGroupQueue& queue, ClientData& clientData,
                                           NextBuilderDescriptionContext& context, LastBuildBuilderData& lastBuilt,
                                           GameStateMachineModel& states)
    : _user(user),
      _scene(scene),
      _cards(cards),
      _screen(screen),
      _queue(queue),
      _clientData(clientData),
      _context(context),
      _lastBuilt(lastBuilt),
      _states(states) {}

Awaiter<> BuildingCardsHandler::StateActivateAsync(CancellationToken) {
  CreateModels(_states.IsIn<FixingBuilderState>() ? BuildingWork::Repair : BuildingWork::Upgrade);
  StoryLinesData& story = _clientData.StoryLinesData;
  for (const auto* holdsCards : {&story.DoNotShowCardsInBuilder, &story.LockCardsImmediately}) {
    Listen(holdsCards->Changed, [this](bool, bool holds) {
      if (!holds) UpdateAllCardsVisibility();
    });
  }
  _screen.SetDamagedBuilderBackgroundState(false);
  if (!story.DoNotShowCardsInBuilder.Value()) UpdateAllCardsVisibility();
  co_return;
}

void BuildingCardsHandler::StateDeactivate() {
  ClearBindings();
  _cards.Clear();
}

void BuildingCardsHandler::CreateModels(BuildingWork work) {
  BuilderSceneRoot& root = *_scene.Root();
  const bool afterWeaponUpgrade = _context.Type() == NextBuilderDescriptionContext::ContextType::Weapon;
  for (const std::string& id : root.BuilderDescription->Buildings) {
    const BuildingView* const view = root.BuilderViewDescription->BuildingViews.TryGetView(id);
    if (!view) continue;
    auto model = std::make_unique<BuildingModel>(_user, _user.GetBuilding(id), *view, _screen.BuildingCards, work);
    Listen(model->BuildingGradeChanged, [this](BuildingModel& changed) { UpdateBuildingView(changed); });
    Listen(model->VisibilityChanged, [this](BuildingModel& changed) {
      UpdateCardGroupVisibility(_cards.GroupModels.at(changed.BuildingView.CardGroup));
    });
    root.BuilderObject->CardUpgraded(view->BuildingIndex, view->CardIndex, model->Data.GradeIndex.Value() - 1, true,
                                     false, afterWeaponUpgrade);
    _cards.Add(std::move(model));
  }
  if (root.GrassRenderingSystemMono) root.GrassRenderingSystemMono->Init();
  _cards.UpdateAvailableBuilding();
}

void BuildingCardsHandler::UpdateBuildingView(const BuildingModel& model) {
  BuilderSceneRoot& root = *_scene.Root();
  const BuildingView& view = model.BuildingView;
  const int grade = model.Data.GradeIndex.Value();
  _lastBuilt.Save({root.BuilderDescription->Id(), view.BuildingIndex, view.CardIndex, grade - 1});
  root.CardUpgraded(view.BuildingIndex, view.CardIndex, grade, model.PreviousGrade() < grade, false);
  if (_cards.IsBuildingFinalGrade(view.BuildingIndex)) root.BuildingCompleted(view.BuildingIndex);
  _cards.UpdateAvailableBuilding();
}

void BuildingCardsHandler::UpdateAllCardsVisibility() {
  for (auto& [cardGroup, group] : _cards.GroupModels) UpdateCardGroupVisibility(group);
}

void BuildingCardsHandler::UpdateCardGroupVisibility(BuildingGroupModel& group) {
  const bool isWanted = group.MustBeVisible();
  if (std::exchange(group.VisibleWait, isWanted) == isWanted) return;
  const bool isLocked = _clientData.StoryLinesData.LockCardsImmediately.Value();
  isWanted && !isLocked ? _queue.Show(group, false) : _queue.Hide(group, isLocked);
}

}  // namespace Zendrik::Game
