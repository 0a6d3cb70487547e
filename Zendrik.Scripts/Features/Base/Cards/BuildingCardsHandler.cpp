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

// Called when the player enters the base: shows what has been built, and what can be built or repaired now.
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

// By two flags, a story keeps cards from appearing: DoNotShowCardsInBuilder when the player enters the base, and
// LockCardsImmediately at any time. When it clears one of them, the cards may appear. Cards that are shown already stay
// when a flag is set.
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

// A building is what the player builds with one card, such as a bed. Its BuildingModel decides when the card is shown.
// `work` says whether the cards are for upgrades or for repairs.
void BuildingCardsHandler::CreateModels(BuildingWork work) {
  BuilderSceneRoot& root = *_scene.Root();
  for (const std::string& id : root.BuilderDescription->Buildings) {
    const BuildingView* const view = root.BuilderViewDescription->BuildingViews.TryGetView(id);
    if (view) CreateModel(*view, work);
  }

  // The grass has nothing to do with the cards. It is made when the player enters the base for the first time.
  if (root.GrassRenderingSystemMono) root.GrassRenderingSystemMono->Init();
  _cards.UpdateFirstUnfinishedStage();
}

// Shows what the player has built with one card, and makes the model that decides when this card is on the screen.
// `work` says whether the card is for upgrades or for repairs.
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

// Shows all parts that the player has built with one card. They aren't new, so they appear without animations.
void BuildingCardsHandler::ShowBuiltParts(const BuildingView& view, int grade) const {
  const int lastPart = grade - 1;  // grade 1 has brought part 0, grade 2 has brought part 1, and so on

  // CardUpgraded asks for this, because a player who is back from the workshop shouldn't hear the sound of a finished
  // house again. Here, it makes no difference: BuilderAudioController, which plays the sound, starts later.
  const bool isBackFromWorkshop = _context.Type() == NextBuilderDescriptionContext::ContextType::Weapon;

  _scene.Root()->BuilderObject->CardUpgraded(view.BuildingIndex, view.CardIndex, lastPart, /*immediately=*/true,
                                             /*invokePartAnimationCallback=*/false,
                                             /*afterWeaponUpgrade=*/isBackFromWorkshop);
}

// At the player's next visit, the camera begins at this part.
void BuildingCardsHandler::RememberLastPart(const BuildingView& view, int grade) const {
  const int part = grade - 1;  // grade 1 has brought part 0, grade 2 has brought part 1, and so on
  _lastBuilt.Save({.BuilderId = _scene.Root()->BuilderDescription->Id(),
                   .BuildingIndex = view.BuildingIndex,
                   .CardIndex = view.CardIndex,
                   .GradeIndex = part});  // in this record, GradeIndex is the number of a part
}

// Called when the player has upgraded a card, and so built one more part of a bed, for example. A card's grade is the
// number of its upgrades. All cards of one house are a stage of the base.
void BuildingCardsHandler::UpdateBuildingView(const BuildingModel& model) {
  BuilderSceneRoot& root = *_scene.Root();
  const BuildingView& view = model.BuildingView;
  const int stage = view.BuildingIndex;
  const int grade = model.Data.GradeIndex.Value();
  RememberLastPart(view, grade);  // the camera begins there at the player's next visit

  // After an upgrade, a trophy flies from the new part to the player's power (invokePartAnimationCallback). But the
  // rules can also lower a grade (BuildingSetGradeReward).
  const bool hasRisen = model.PreviousGrade() < grade;
  root.CardUpgraded(stage, view.CardIndex, /*gradeIndex=*/grade, /*invokePartAnimationCallback=*/hasRisen,
                    /*afterWeaponUpgrade=*/false);

  const bool isStageFinished = _cards.IsBuildingFinalGrade(stage);
  if (isStageFinished) root.BuildingCompleted(stage);  // shows the whole house
  _cards.UpdateFirstUnfinishedStage();  // lets ConstructionFinalScenarioController show the reward for a finished stage
}

void BuildingCardsHandler::UpdateAllCardsVisibility() {
  for (auto& [cardGroup, group] : _cards.GroupModels) UpdateCardGroupVisibility(group);
}

// All cards of a group appear as soon as one building needs a card, and disappear when no building does. If a story has
// locked the cards, a group that should appear now stays hidden, even after the lock. The lock itself doesn't hide a
// group that is there already.
void BuildingCardsHandler::UpdateCardGroupVisibility(BuildingGroupModel& group) {
  const bool isWanted = group.MustBeVisible();
  const bool wasWanted = group.VisibleWait;  // as of the last call
  if (isWanted == wasWanted) return;
  group.VisibleWait = isWanted;

  const bool isLocked = _clientData.StoryLinesData.LockCardsImmediately.Value();
  if (isWanted && !isLocked) {
    _queue.Show(group, /*immediately=*/false);
  } else {
    _queue.Hide(group, /*immediately=*/isLocked);
  }
}

}  // namespace Zendrik::Game
