// What the camera, the people and the sounds do when the player enters the base, and when a stage is finished.

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuilderSceneCardsModel.h"
#include "Zendrik.Scripts/Features/Base/People/Npcs.h"
#include "Zendrik.Scripts/Features/Base/Scene/LastBuildBuilderData.h"
#include "Zendrik.Scripts/Features/Base/Stages/BuilderPopupsController.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Base/States/StoryScenarioState.h"

namespace Zendrik::Game {
namespace {

using ContextType = NextBuilderDescriptionContext::ContextType;

}  // namespace

// Chooses what the camera looks at when the player enters the base. If the player wanted to go to the base, the camera
// begins at the part that they built last. Otherwise, the camera moves to what can be built next.
class BuilderInitialFocusController final : public IStateActivatable<BuilderState> {
 public:
  BuilderInitialFocusController(BuilderSceneCardsModel& cards, LastBuildBuilderData& lastBuilt,
                                BuilderSceneProvider& scene, NextBuilderDescriptionContext& context,
                                IMainStoryLine& mainStory, IStoryScenarioActiveStateProvider& stories)
      : _cards(cards),
        _lastBuilt(lastBuilt),
        _scene(scene),
        _context(context),
        _mainStory(mainStory),
        _stories(stories) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    Forget(Focus(token));
    co_return;
  }
  // If a story or the workshop leads the player back here, the camera starts from the first room.
  void StateDeactivate() override {
    BuilderSceneRoot* const root = _scene.Root();
    if (!root) return;
    const auto& firstBuilding = root->BuilderObject->Buildings.front();
    const auto* const room = firstBuilding->GetFocusAndSlicePointsByPartIndex(/*cardIndex=*/0, /*partIndex=*/0);
    if (room) root->CameraSystem->SetCameraFocusImmediately(*room->RoomFocusObject);
  }

 private:
  // Called when the player enters the base. While a story is playing, the story moves the camera, so wait for its end.
  Awaiter<> Focus(CancellationToken token) {
    while (_mainStory.IsPlaying() || _stories.HoldsBase()) co_await Engine::NextFrame(token);
    BuilderSceneRoot& root = *_scene.Root();

    const bool isPlayersWish = _context.IsManual();  // otherwise, a story or the workshop has led the player here
    if (isPlayersWish) {
      LookAtStart(root);  // without a movement of the camera
    } else {
      // Move the camera to the part that the player can build next. If a finished stage has to be celebrated first,
      // ConstructionFinalScenarioController queues this in the present frame, so queue the move one frame later.
      co_await Engine::NextFrame(token);

      // If rewards for a stage are shown, ConstructionFinalScenarioController moves the camera there afterwards.
      const bool areRewardsShown = root.WaitRewardProcess.IsWaitProcess();
      if (!areRewardsShown) _cards.FocusToNextBuilding(root);
    }
  }

  void LookAtStart(BuilderSceneRoot& root) const {
    const LastBuilderClickData start = FindStart(root.BuilderDescription->Id());
    const int part = start.GradeIndex;  // in this record, GradeIndex is the number of a part
    root.SetCameraFocusToPart(start.BuildingIndex, start.CardIndex, part);
  }

  // Returns the part of the base that the camera shows first. The base is built in stages, and each is a house
  // (BuildingIndex). The player builds each thing in it (a BuildingModel) by upgrading its card (CardIndex), and each
  // upgrade adds a part.
  LastBuilderClickData FindStart(const std::string& builderId) const {
    const BuildingModel* const next = _cards.GetNextBuilding();
    if (!next) {
      // The base is finished.
      const int lastStage = static_cast<int>(_cards.SceneBuildings.size()) - 1;
      return {.BuilderId = builderId, .BuildingIndex = lastStage};
    }

    const LastBuilderClickData& last = _lastBuilt.SaveData;
    if (last.BuilderId == builderId && !_cards.IsBuildingFinalGrade(last.BuildingIndex)) return last;

    // Otherwise, begin at the part that the player can build next. This record stores the number of the part as
    // GradeIndex: at grade 0, the player builds part 0 next, at grade 1 part 1, and so on.
    return {.BuilderId = builderId,
            .BuildingIndex = next->BuildingView.BuildingIndex,
            .CardIndex = next->BuildingView.CardIndex,
            .GradeIndex = next->Data.GradeIndex.Value()};
  }

  BuilderSceneCardsModel& _cards;
  LastBuildBuilderData& _lastBuilt;
  BuilderSceneProvider& _scene;
  NextBuilderDescriptionContext& _context;
  IMainStoryLine& _mainStory;
  IStoryScenarioActiveStateProvider& _stories;
};

// When a stage is finished, shows its building as a whole, then what the player gets for it, and then the next stage.
// If a new weapon can be made now, all of this waits until the player is back from the workshop.
class ConstructionFinalScenarioController final : public IStateActivatable<BuilderState>, Bindings {
 public:
  ConstructionFinalScenarioController(Shared::IUser& user, BuilderSceneCardsModel& cards,
                                      NextBuilderDescriptionContext& context, BuilderSceneProvider& scene,
                                      BuilderPopupsController& popups)
      : _user(user), _cards(cards), _context(context), _scene(scene), _popups(popups) {}

  // A stage of the base is a house with everything in it. AvailableBuilding is the number of the first unfinished
  // stage, so it changes when a stage is finished.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    Listen(_cards.AvailableBuilding().Changed, [this](int, int firstUnfinished) {
      // If a new weapon can be made now, the player goes to the workshop first. The stage is celebrated afterwards.
      const bool leadsToWorkshop = Shared::TryGetEquipData(_user) != nullptr;
      const int finishedStage = firstUnfinished - 1;
      if (!leadsToWorkshop) Completed(finishedStage);
    });

    // A stage may have been finished before the player went to the workshop. Celebrate it now.
    const bool isBackFromWorkshop = _context.Type() == ContextType::Weapon;
    if (isBackFromWorkshop) CelebrateAfterWorkshop();
    co_return;
  }
  void StateDeactivate() override { ClearBindings(); }

 private:
  // The player had finished a stage, but was led to the workshop first, because a new weapon could be made.
  void CelebrateAfterWorkshop() {
    const int firstUnfinished = _cards.AvailableBuilding().Value();
    Completed(firstUnfinished - 1);  // the last finished stage

    // `Completed` has only queued the celebration. Begin it now, together with the camera's move, instead of one frame
    // later.
    _scene.Root()->Animations->EvaluateTick();
    _scene.Root()->CameraStateMachine->DoUpdate();
  }

  // Shows the finished stage as a whole, then what the player gets for it, and then what can be built next.
  void Completed(int buildingIndex) {
    if (buildingIndex >= 0) _scene.Root()->MoveToConstructionFocus(buildingIndex);
    _popups.AddPopupsToSequence();
    _cards.FocusToNextBuilding(*_scene.Root());
  }

  Shared::IUser& _user;
  BuilderSceneCardsModel& _cards;
  NextBuilderDescriptionContext& _context;
  BuilderSceneProvider& _scene;
  BuilderPopupsController& _popups;
};

// Puts the people of a story in their places, if their stages of the base are finished already.
class BuilderStateBlockerCountersController final : public IStateActivatable<BuilderState> {
 public:
  BuilderStateBlockerCountersController(BuilderSceneProvider& scene, BuilderSceneCardsModel& cards)
      : _scene(scene), _cards(cards) {}

  // A stage of the base is a house with everything in it. When it is finished, people of the story walk to their
  // places. If this was at an earlier visit, they stand there at once.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    const auto& npc = _scene.Root()->StorylineNpcHolder;  // null if the base has no such people
    for (const auto& [stage, buildings] : _cards.SceneBuildings) {
      if (npc && _cards.IsBuildingFinalGrade(stage)) npc->ForceCompleteNpcBehaviour(stage);
    }
    co_return;
  }
  void StateDeactivate() override {}

 private:
  BuilderSceneProvider& _scene;
  BuilderSceneCardsModel& _cards;
};

// Plays a sound whenever floor and walls of a building are finished.
class BuilderAudioController final : public IStateActivatable<BuilderState>, Bindings {
 public:
  BuilderAudioController(BuilderSceneProvider& scene, AudioManager& audio) : _scene(scene), _audio(audio) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const BuilderAudioDescription* const sounds = _scene.BuilderAudio();
    if (!sounds) co_return;
    _finalRoomSound = sounds->FinalAnimationRoom.Key;  // StateDeactivate stops this sound
    for (const auto& building : _scene.Root()->BuilderObject->Buildings) {
      Listen(building->PlayFinalRoomSoundEvent, [this] { _audio.Play(AudioGroupType::Builder, _finalRoomSound); });
    }
  }
  void StateDeactivate() override {
    ClearBindings();
    _audio.Stop(AudioGroupType::Builder, _finalRoomSound);
  }

 private:
  BuilderSceneProvider& _scene;
  AudioManager& _audio;
  std::string _finalRoomSound;
};

const Services<BuilderInitialFocusController, ConstructionFinalScenarioController,
               BuilderStateBlockerCountersController, BuilderAudioController>
    services;

}  // namespace Zendrik::Game
