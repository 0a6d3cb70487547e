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

// Called when the player enters the base: shows what has been built, and the cards of what can be built or repaired.
Awaiter<> BuildingCardsHandler::StateActivateAsync(CancellationToken) {
  const bool isRepair = _states.IsIn<FixingBuilderState>();
  CreateModels(isRepair ? BuildingWork::Repair : BuildingWork::Upgrade);  // also shows what has been built
  ListenToStories();

  // If the player has left a repair before its end, the screen still has the background of a damaged base. Hide it. If
  // there is something to repair, the background comes back together with the cards.
  _screen.SetDamagedBuilderBackgroundState(false);

  const bool isHiddenByStory = _clientData.StoryLinesData.DoNotShowCardsInBuilder.Value();
  if (!isHiddenByStory) UpdateAllCardsVisibility();
  co_return;
}

// Stories can hide the cards of the base by two flags. From now on, whenever one of these flags becomes false, finds
// out which cards have to appear again.
void BuildingCardsHandler::ListenToStories() {
  StoryLinesData& story = _clientData.StoryLinesData;
  for (const auto* hidesCards : {&story.DoNotShowCardsInBuilder, &story.LockCardsImmediately}) {
    Listen(hidesCards->Changed, [this](bool, bool isHidden) {
      if (!isHidden) UpdateAllCardsVisibility();
    });
  }
}

void BuildingCardsHandler::StateDeactivate() {
  ClearBindings();
  _cards.Clear();
}

// Called when the player enters the base. A building is what the player builds with one card, such as a bed. For each
// building, CreateModel shows in the scene what the player has built so far, and makes a BuildingModel, which decides
// when the card is shown. `work` says whether the cards are for upgrades or for repairs. A BuildingView describes how a
// card looks.
void BuildingCardsHandler::CreateModels(BuildingWork work) {
  BuilderSceneRoot& root = *_scene.Root();
  for (const std::string& id : root.BuilderDescription->Buildings) {
    const BuildingView* const view = root.BuilderViewDescription->BuildingViews.TryGetView(id);
    if (view) CreateModel(*view, work);
  }
  if (root.GrassRenderingSystemMono) root.GrassRenderingSystemMono->Init();  // makes the grass; later calls do nothing
  _cards.UpdateAvailableBuilding();  // finds the first stage that isn't finished
}

// Makes the model that decides when one card is shown, and shows in the scene what the player has built with this card.
void BuildingCardsHandler::CreateModel(const BuildingView& view, BuildingWork work) {
  Shared::BuildingData& data = _user.GetBuilding(view.BuildingId);
  auto model = std::make_unique<BuildingModel>(_user, data, view, _screen.BuildingCards, work);
  Listen(model->BuildingGradeChanged, [this](BuildingModel& changed) { UpdateBuildingView(changed); });
  Listen(model->VisibilityChanged, [this](BuildingModel& changed) {
    UpdateCardGroupVisibility(_cards.GroupModels.at(changed.BuildingView.CardGroup));
  });
  ShowBuiltParts(view, data.GradeIndex.Value());
  _cards.Add(std::move(model));
}

// Called when the player enters the base. Shows all parts that they have built with one card. These parts aren't new,
// so they appear without animations.
void BuildingCardsHandler::ShowBuiltParts(const BuildingView& view, int grade) const {
  const int lastPart = grade - 1;  // grade 1 has brought part 0, grade 2 has brought part 1, and so on

  // When the walls of a house are finished, the house raises an event for a sound. If the player comes back from the
  // workshop, afterWeaponUpgrade prevents this, because the house isn't new. At other visits, the event is raised, but
  // nobody hears it: BuilderAudioController only begins to listen after this.
  const bool afterWeaponUpgrade = _context.Type() == NextBuilderDescriptionContext::ContextType::Weapon;
  _scene.Root()->BuilderObject->CardUpgraded(view.BuildingIndex, view.CardIndex, lastPart, /*immediately=*/true,
                                             /*invokePartAnimationCallback=*/false, afterWeaponUpgrade);
}

// Called when the player has upgraded a card of the base (`view`) to this grade, which adds a part. Remembers this
// part, because the camera begins there at the player's next visit.
void BuildingCardsHandler::RememberLastPart(const BuildingView& view, int grade) const {
  const int part = grade - 1;  // grade 1 has brought part 0, grade 2 has brought part 1, and so on
  _lastBuilt.Save({.BuilderId = _scene.Root()->BuilderDescription->Id(),
                   .BuildingIndex = view.BuildingIndex,
                   .CardIndex = view.CardIndex,
                   .GradeIndex = part});  // in this record, GradeIndex is the number of a part
}

// Called when the player has upgraded what one card builds, such as a bed (`model`). Shows the new part in the scene.
// If this was the last upgrade in a stage of the base, celebrates the stage, whose number is BuildingIndex.
void BuildingCardsHandler::UpdateBuildingView(const BuildingModel& model) {
  BuilderSceneRoot& root = *_scene.Root();
  const BuildingView& view = model.BuildingView;
  const int grade = model.Data.GradeIndex.Value();
  RememberLastPart(view, grade);

  // Show the new part. A trophy flies from the part to the player's power (invokePartAnimationCallback), but only if
  // the grade has risen.
  const bool isUpgrade = model.PreviousGrade() < grade;
  root.CardUpgraded(view.BuildingIndex, view.CardIndex, /*gradeIndex=*/grade, /*invokePartAnimationCallback=*/isUpgrade,
                    /*afterWeaponUpgrade=*/false);

  const bool isStageFinished = _cards.IsBuildingFinalGrade(view.BuildingIndex);
  if (isStageFinished) root.BuildingCompleted(view.BuildingIndex);  // shows the whole house of this stage
  _cards.UpdateAvailableBuilding();  // lets ConstructionFinalScenarioController show the reward for a finished stage
}

void BuildingCardsHandler::UpdateAllCardsVisibility() {
  for (auto& [cardGroup, group] : _cards.GroupModels) UpdateCardGroupVisibility(group);
}

// Called when a building of this group begins to need a card, or doesn't need one any more. All cards of the group
// appear as soon as one building needs a card, and disappear when no building does.
void BuildingCardsHandler::UpdateCardGroupVisibility(BuildingGroupModel& group) {
  const bool isWanted = group.MustBeVisible();
  const bool wasWanted = group.VisibleWait;  // as of the last call
  if (isWanted == wasWanted) return;
  group.VisibleWait = isWanted;

  // While a story locks the cards, they have to be hidden, and at once.
  const bool isLocked = _clientData.StoryLinesData.LockCardsImmediately.Value();
  if (isWanted && !isLocked) {
    _queue.Show(group, /*immediately=*/false);
  } else {
    _queue.Hide(group, /*immediately=*/isLocked);
  }
}

}  // namespace Zendrik::Game
