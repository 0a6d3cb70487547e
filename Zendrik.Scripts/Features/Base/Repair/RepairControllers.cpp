// The repair of a base after a raid.

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuilderSceneCardsModel.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Base/Repair/RaidedWidget.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderFinishModel.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Session/States/FixingBuilderFader.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Takes the player from a repaired base to the base that has to be built next, while the screen is covered. This is a
// service of the session, because the scope of the repair ends on the way.
class FixingBuilderFinishController final : public IDisposable {
 public:
  FixingBuilderFinishController(ScenariosService& scenarios, IFixingBuilderFader& fader, ZendrikStateMachine& machine,
                                NextBuilderDescriptionContext& context, Shared::IUser& user)
      : _scenarios(scenarios), _fader(fader), _machine(machine), _context(context), _user(user) {}

  void OnRepairCompleted() {
    _scenarios.Enqueue(std::make_shared<AwaitTaskScenario>([this](CancellationToken) { return MoveOn(); }, true));
  }
  void Dispose() override { _scenarios.ForceDestroy(); }

 private:
  Awaiter<> MoveOn() {
    co_await _fader.FadeIn();
    _context.SetManualContext();
    co_await _machine.SwitchToEmptyAsync(true);
    // A base that can't be loaded leads to the board. One that was raided again meanwhile has its fader already.
    const bool isRaided = Shared::HasBrokeBuilding(_user).has_value();
    const Awaiter<> entering =
        isRaided ? _machine.SwitchStateInternal<FixingBuilderState>() : _machine.SwitchToBuilder();
    co_await Engine::WasCancelled(entering);
    co_await _fader.FadeOut();
  }

  OwnScenarios _scenarios;
  IFixingBuilderFader& _fader;
  ZendrikStateMachine& _machine;
  NextBuilderDescriptionContext& _context;
  Shared::IUser& _user;
};

// Shows what raiders have done to a base. Each time the player pays for a repair, a chest is repaired.
class FixingBuilderController final : public IStateActivatable<FixingBuilderState>, Bindings {
 public:
  FixingBuilderController(Shared::IUser& user, BuilderSceneProvider& scene, BuilderSceneCardsModel& cards,
                          BuilderScreenUIPresenter& screen, CameraObject& camera, BuilderFinishModel& model,
                          FixingBuilderFinishController& finish)
      : _user(user), _scene(scene), _cards(cards), _screen(screen), _camera(camera), _model(model), _finish(finish) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    _model.IsBuilderBlocked.SetValue(true);
    for (const auto& building : _cards.BuildingModels()) {
      Listen(building->Repaired, [this, &repaired = *building](int chest) { TryCompleteRepairs(repaired, chest); });
    }
    ShowRaid(*_scene.Root());
    StartTask(WaitCardsReadyAndComplete());
    co_return;
  }

  void StateDeactivate() override {
    ClearBindings();
    _screen.CloseButtonLockFlag.RemoveFlag(_locksClose);
    for (const auto& [chest, widget] : std::exchange(_widgets, {})) {
      if (widget) Destroy(widget->Owner());
    }
  }

 private:
  void ShowRaid(BuilderSceneRoot& root) {
    Shared::BuildingDamageData& damage = _user.RaidChestsDamage();
    const int index = std::max(damage.LastDamageBuildingGroup.Value() - 1, 0);
    if (index >= std::ssize(root.RaidBuildings)) {
      return Engine::Logger::LogError(fmt::format("Cannot find raid building with index - {0}", index));
    }
    const RaidBuildingData& raided = root.RaidBuildings[static_cast<std::size_t>(index)];
    root.RaidChests = raided.RaidChests;
    // What stands has been put there just now, as if each of its floors were looked at.
    root.BuilderObject->GoToFloor(raided.BuildingGroups->BuildingFloorNumber, true);
    const auto& room = raided.BuildingGroups->ChestRoom;
    root.BuilderObject->SetCameraSlicePoint(*room->RoomSliceObject, room->RoomSliceBorderObject->Local().Position);

    auto& chests = root.RaidChests->ChestsInformations;
    const int count = Shared::RaidChestDescription::Enum().Count();
    if (count != std::ssize(chests)) {
      Engine::Logger::LogWarning(
          fmt::format("Dont match server building count {0} and chests {1}", count, chests.size()));
    }
    for (const auto& [description, chest] : damage.Chests) {
      if (description.Index() >= std::ssize(chests)) break;
      ShowChest(description.Index(), *chests[static_cast<std::size_t>(description.Index())], chest);
    }
    if (root.CharacterHolder) {
      root.CharacterHolder->Prepare(_camera);
      root.CharacterHolder->Raided(*raided.BuildingGroups);
      root.CharacterHolder->StartDoorAnimation(true);
    }
  }

  void ShowChest(int number, const RaidChestInformation& chest, const Shared::ChestDamageData& damage) {
    BuildingReplacePartMono& wreck = *chest.BuilderChestFixObject;
    chest.BuilderChestObject->SetActiveState(false);
    wreck.Init();
    wreck.SetActiveState(true);
    wreck.SetPartState(true);
    if (!damage.IsDamaged()) return wreck.StartPartAnimation(true, true);
    for (const auto& part : wreck.BuildingParts) {
      auto* const interior = dynamic_cast<BuilderChestInteriorPartMono*>(part.Get());
      if (!interior) continue;
      if (damage.IsCompletelyBroken()) {
        interior->OpenChest(damage.Exploded.Value(), _camera, true);
      } else if (damage.Exploded.Value()) {
        interior->ChestExplode();
      }
      break;
    }
    const std::string avatar = damage.Attacker.Avatar.Value().value_or("");
    if (avatar.empty()) return;
    BuilderScreenUIView& view = *_screen.View();
    Ref<RaidedWidgetView>& widget = _widgets[number];
    widget = view.RaidedWidgets->AddChild(view.RaidedWidgetTemplate->Clone()).Find<RaidedWidgetView>();
    widget->ShowOver(chest.BuilderChestObject->ChestTransform, chest.BuilderChestObject->WidgetRaidedOffset, avatar);
  }

  bool IsAnyDamaged() const { return std::ranges::any_of(_cards.BuildingModels(), &BuildingModel::IsDamaged); }

  void TryCompleteRepairs(BuildingModel& building, int chest) {
    BuilderSceneRoot& root = *_scene.Root();
    root.Animations->Enqueue<ActionScenario>(
        [this, &root, chest] {
          if (const Ref<RaidedWidgetView> widget = _widgets[chest]) widget->Hide(true);
          if (!root.RaidChests || chest >= std::ssize(root.RaidChests->ChestsInformations)) return;
          root.RaidChests->ChestsInformations[static_cast<std::size_t>(chest)]
              ->BuilderChestFixObject->StartPartAnimation(false, true);
        },
        true);
    _screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>(
        [this, &building] {
          if (!building.CardPresenter()) return;
          _screen.HideCard(*building.CardPresenter(), true, [&building] { building.Hide(); });
        },
        true);
  }

  // Since this was last asked.
  bool IsRaidedAgain() {
    bool isWorse = false;
    for (const auto& [description, chest] : _user.RaidChestsDamage().Chests) {
      const int damage = chest.DamageAmount.Value();
      isWorse |= std::exchange(_damage.try_emplace(description.Index(), damage).first->second, damage) < damage;
    }
    return isWorse;
  }

  // The way back may lead here when there is nothing left to do. After one more raid, the cards, their prices and the
  // wreckage are not true any more, and the repair is entered anew.
  Awaiter<> WaitCardsReadyAndComplete() {
    while (IsAnyDamaged() && !IsRaidedAgain()) co_await Engine::NextFrame();
    _screen.CloseButtonLockFlag.AddUniqueFlag(_locksClose);
    _screen.SetDamagedBuilderBackgroundState(false);
    co_await Engine::Until([this] { return _screen.AreCardsAtRest() && _scene.Root()->Animations->IsComplete(); });
    for (const auto& [cardGroup, group] : _cards.GroupModels) group.HideCards();
    _finish.OnRepairCompleted();
  }

  Shared::IUser& _user;
  BuilderSceneProvider& _scene;
  BuilderSceneCardsModel& _cards;
  BuilderScreenUIPresenter& _screen;
  CameraObject& _camera;
  BuilderFinishModel& _model;
  FixingBuilderFinishController& _finish;
  std::map<int, Ref<RaidedWidgetView>> _widgets;  // the portraits of the raiders; the key is the number of the chest
  std::map<int, int> _damage;  // how much damage each chest had last; the key is the number of the chest
  Shared::ConstFlag _locksClose{true};
};

const Services<FixingBuilderFinishController, FixingBuilderController> services;

}  // namespace Zendrik::Game
