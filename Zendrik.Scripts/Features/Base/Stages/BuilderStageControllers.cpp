// What the camera, the people and the sounds of the base do when it is entered, and when a stage is finished.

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

// The camera of a base that was opened by hand shows the part that was clicked last; otherwise it glides to what is to
// be built next. Each visit begins in the first room.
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
  void StateDeactivate() override {
    BuilderSceneRoot* const root = _scene.Root();
    if (!root) return;
    const auto* const room = root->BuilderObject->Buildings.front()->GetFocusAndSlicePointsByPartIndex(0, 0);
    if (room) root->CameraSystem->SetCameraFocusImmediately(*room->RoomFocusObject);
  }

 private:
  Awaiter<> Focus(CancellationToken token) {
    while (_mainStory.IsPlaying() || _stories.HoldsBase()) co_await Engine::NextFrame(token);
    BuilderSceneRoot& root = *_scene.Root();
    if (_context.IsManual()) {
      const LastBuilderClickData start = FindStart(root.BuilderDescription->Id());
      root.SetCameraFocusToPart(start.BuildingIndex, start.CardIndex, start.GradeIndex);
      co_return;
    }
    // After the stage that the workshop has held up.
    co_await Engine::NextFrame(token);
    if (!root.WaitRewardProcess.IsWaitProcess()) _cards.FocusToNextBuilding(root);
  }

  LastBuilderClickData FindStart(const std::string& builderId) const {
    const LastBuilderClickData& last = _lastBuilt.SaveData;
    const BuildingModel* const next = _cards.GetNextBuilding();
    // A finished base begins at its last stage, whose floor is opened by that.
    if (!next) return {builderId, static_cast<int>(_cards.SceneBuildings.size()) - 1};
    if (last.BuilderId == builderId && !_cards.IsBuildingFinalGrade(last.BuildingIndex)) return last;
    return {builderId, next->BuildingView.BuildingIndex, next->BuildingView.CardIndex, next->Data.GradeIndex.Value()};
  }

  BuilderSceneCardsModel& _cards;
  LastBuildBuilderData& _lastBuilt;
  BuilderSceneProvider& _scene;
  NextBuilderDescriptionContext& _context;
  IMainStoryLine& _mainStory;
  IStoryScenarioActiveStateProvider& _stories;
};

// Shows a finished stage as a whole, then what it has brought, then the next. One that leads to a weapon has to wait
// until the player is back from the workshop.
class ConstructionFinalScenarioController final : public IStateActivatable<BuilderState>, Bindings {
 public:
  ConstructionFinalScenarioController(Shared::IUser& user, BuilderSceneCardsModel& cards,
                                      NextBuilderDescriptionContext& context, BuilderSceneProvider& scene,
                                      BuilderPopupsController& popups)
      : _user(user), _cards(cards), _context(context), _scene(scene), _popups(popups) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    Listen(_cards.AvailableBuilding().Changed, [this](int, int available) {
      if (!Shared::TryGetEquipData(_user)) Completed(available - 1);
    });
    if (_context.Type() == ContextType::Weapon) {
      Completed(_cards.AvailableBuilding().Value() - 1);
      _scene.Root()->Animations->EvaluateTick();
      _scene.Root()->CameraStateMachine->DoUpdate();
    }
    co_return;
  }
  void StateDeactivate() override { ClearBindings(); }

 private:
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

// The story's character has been through the stages that are finished.
class BuilderStateBlockerCountersController final : public IStateActivatable<BuilderState> {
 public:
  BuilderStateBlockerCountersController(BuilderSceneProvider& scene, BuilderSceneCardsModel& cards)
      : _scene(scene), _cards(cards) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const auto& npc = _scene.Root()->StorylineNpcHolder;
    for (const auto& [index, buildings] : _cards.SceneBuildings) {
      if (npc && _cards.IsBuildingFinalGrade(index)) npc->ForceCompleteNpcBehaviour(index);
    }
    co_return;
  }
  void StateDeactivate() override {}

 private:
  BuilderSceneProvider& _scene;
  BuilderSceneCardsModel& _cards;
};

class BuilderAudioController final : public IStateActivatable<BuilderState>, Bindings {
 public:
  BuilderAudioController(BuilderSceneProvider& scene, AudioManager& audio) : _scene(scene), _audio(audio) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    const BuilderAudioDescription* const sounds = _scene.BuilderAudio();
    if (!sounds) co_return;
    _finalRoomSound = sounds->FinalAnimationRoom.Key;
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
