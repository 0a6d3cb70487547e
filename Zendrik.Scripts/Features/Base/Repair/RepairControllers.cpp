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

// Takes the player from a repaired base to the base that has to be built next, while the screen is covered. This object
// lives as long as the session, because everything that belongs to the repair is destroyed on the way.
class FixingBuilderFinishController final : public IDisposable {
 public:
  FixingBuilderFinishController(ScenariosService& scenarios, IFixingBuilderFader& fader, ZendrikStateMachine& machine,
                                NextBuilderDescriptionContext& context, Shared::IUser& user)
      : _scenarios(scenarios), _fader(fader), _machine(machine), _context(context), _user(user) {}

  // Takes the player to the next base, as soon as nothing else is being played.
  void OnRepairCompleted() {
    _scenarios.Enqueue(
        std::make_shared<AwaitTaskScenario>([this](CancellationToken) { return MoveOn(); }, /*needWait=*/true));
  }
  void Dispose() override { _scenarios.ForceDestroy(); }

 private:
  // Leaves the repair, and opens the base where the player can build now.
  Awaiter<> MoveOn() {
    co_await _fader.FadeIn();
    // Open the same base as if the player had chosen to go to their base ("manual"): the one that they are building, or
    // one that raiders have damaged again.
    _context.SetManualContext();
    co_await _machine.SwitchToEmptyAsync(/*clearPrevious=*/true);  // there is no way back into a repair that has ended

    // Wait until the base is open. If it can't be loaded, the player gets to the board instead, and this wait ends too.
    co_await Engine::WasCancelled(OpenBase());
    co_await _fader.FadeOut();
  }

  Awaiter<> OpenBase() {
    const bool isRaided = Shared::HasBrokeBuilding(_user).has_value();
    if (!isRaided) return _machine.SwitchToBuilder();
    return _machine.SwitchStateInternal<FixingBuilderState>();  // SwitchToBuilder would cover the screen a second time
  }

  OwnScenarios _scenarios;
  IFixingBuilderFader& _fader;
  ZendrikStateMachine& _machine;
  NextBuilderDescriptionContext& _context;
  Shared::IUser& _user;
};

// Leads the player through the repair of a raided base.
class FixingBuilderController final : public IStateActivatable<FixingBuilderState>, Bindings {
 public:
  FixingBuilderController(Shared::IUser& user, BuilderSceneProvider& scene, BuilderSceneCardsModel& cards,
                          BuilderScreenUIPresenter& screen, CameraObject& camera, BuilderFinishModel& model,
                          FixingBuilderFinishController& finish)
      : _user(user), _scene(scene), _cards(cards), _screen(screen), _camera(camera), _model(model), _finish(finish) {}

  // Raiders have broken chests in the player's base. On cards on the screen, the player now pays for the repairs.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _model.IsBuilderBlocked.SetValue(true);  // during a repair, a tap doesn't open the list of weapons
    ListenToRepairs();
    ShowRaidedBuilding(*_scene.Root());
    StartTask(WaitCardsReadyAndComplete());  // takes the player to the next base when nothing is damaged any more
    co_return;
  }

  void StateDeactivate() override {
    ClearBindings();
    _screen.CloseButtonLockFlag.RemoveFlag(_locksClose);  // WaitCardsReadyAndComplete may have locked the close button
    const std::map<int, Ref<RaidedWidgetView>> portraits = std::exchange(_widgets, {});
    for (const auto& [chest, portrait] : portraits) {
      if (portrait) Destroy(portrait->Owner());
    }
  }

 private:
  void ListenToRepairs() {
    for (const auto& building : _cards.BuildingModels()) {
      Listen(building->Repaired, [this, &repaired = *building](int chest) { TryCompleteRepairs(repaired, chest); });
    }
  }

  // Shows the building to its owner as the raiders have left it.
  void ShowRaidedBuilding(BuilderSceneRoot& root) {
    Shared::BuildingDamageData& damage = _user.RaidChestsDamage();
    const int index = std::max(damage.LastDamageBuildingGroup.Value() - 1, 0);  // the rules count buildings from 1
    if (index >= std::ssize(root.RaidBuildings)) {
      return Engine::Logger::LogError(fmt::format("Cannot find raid building with index - {0}", index));
    }
    const RaidBuildingData& raided = root.RaidBuildings[static_cast<std::size_t>(index)];
    root.RaidChests = raided.RaidChests;  // ShowRepaired finds the chests here

    LookIntoChestRoom(*root.BuilderObject, *raided.BuildingGroups);
    ShowChests(*root.RaidChests, damage);

    // CharacterHolder has the animations of a raid. In one of them, the raider kicks in the door.
    if (root.CharacterHolder) ShowBrokenDoor(*root.CharacterHolder, *raided.BuildingGroups);
  }

  // Lets the player look into the room with the chests: goes to its floor, and cuts away its walls. This has to be done
  // after BuildingCardsHandler has shown the buildings, because that changes their walls too.
  static void LookIntoChestRoom(BuilderMono& base, const BuildingPartsGroupsMono& building) {
    base.GoToFloor(building.BuildingFloorNumber, /*immediately=*/true);
    const BuildingRoomControllerMono& room = *building.ChestRoom;
    base.SetCameraSlicePoint(*room.RoomSliceObject, room.SliceDistances());
  }

  // Shows the door lying on the floor. `raid` holds the animation in which it falls.
  void ShowBrokenDoor(RaidCharacterHolderMono& raid, BuildingPartsGroupsMono& building) const {
    raid.Prepare(_camera);
    raid.Raided(building);  // puts the door where its animation needs it
    raid.StartDoorAnimation(/*immediately=*/true);
  }

  void ShowChests(const RaidChestSystemMono& system, Shared::BuildingDamageData& damage) {
    const auto& chestsInScene = system.ChestsInformations;
    const int chestsInRules = Shared::RaidChestDescription::Enum().Count();
    if (chestsInRules != std::ssize(chestsInScene)) {
      Engine::Logger::LogWarning(
          fmt::format("Dont match server building count {0} and chests {1}", chestsInRules, chestsInScene.size()));
    }

    // The damage is listed in the order of the chests.
    for (const auto& [description, chestDamage] : damage.Chests) {
      const int number = description.Index();
      if (number >= std::ssize(chestsInScene)) break;
      ShowChest(number, *chestsInScene[static_cast<std::size_t>(number)], chestDamage);
    }
  }

  // During a repair, BuilderChestFixObject replaces the chest, because it can show the chest both broken and repaired.
  void ShowChest(int number, const RaidChestInformation& chest, const Shared::ChestDamageData& damage) {
    BuildingReplacePartMono& replacement = *chest.BuilderChestFixObject;
    chest.BuilderChestObject->SetActiveState(false);
    replacement.Init();
    replacement.SetActiveState(true);
    replacement.SetPartState(/*reset=*/true);  // the chest is broken at first
    if (damage.IsDamaged()) {
      ShowDamage(replacement, damage);
      ShowPortrait(number, *chest.BuilderChestObject, damage);  // of the raider, over the place of the hidden chest
    } else {
      ShowWhole(replacement, /*immediately=*/true);  // nothing has to be repaired here
    }
  }

  void ShowPortrait(int number, const BuilderChestInteriorPartMono& chest, const Shared::ChestDamageData& damage) {
    const std::string avatar = damage.Attacker.Avatar.Value().value_or("");
    if (avatar.empty()) return;
    BuilderScreenUIView& view = *_screen.View();
    Ref<RaidedWidgetView>& portrait = _widgets[number];
    portrait = view.RaidedWidgets->AddChild(view.RaidedWidgetTemplate->Clone()).Find<RaidedWidgetView>();
    portrait->ShowOver(chest.ChestTransform, chest.WidgetRaidedOffset, avatar);
  }

  // Shows the repaired chest in place of the broken one.
  static void ShowWhole(BuildingReplacePartMono& replacement, bool immediately) {
    // The repaired chest isn't a newly built part of the room, so pass isObjectPart.
    replacement.StartPartAnimation(immediately, /*isObjectPart=*/true);
  }

  // Each successful raid damages a chest a little more, until it is completely broken and stands open. If a raid has
  // failed there, usually because of a mine, the chest is black with soot, however much it is damaged.
  void ShowDamage(const BuildingReplacePartMono& replacement, const Shared::ChestDamageData& damage) {
    const bool hasExploded = damage.Exploded.Value();
    for (const auto& part : replacement.BuildingParts) {  // one of these parts is the chest
      auto* const chest = dynamic_cast<BuilderChestInteriorPartMono*>(part.Get());
      if (!chest) continue;
      if (damage.IsCompletelyBroken()) {
        chest->OpenChest(hasExploded, _camera, /*immediately=*/true);
      } else if (hasExploded) {
        chest->ChestExplode();
      }
      return;
    }
  }

  bool IsAnyDamaged() const { return std::ranges::any_of(_cards.BuildingModels(), &BuildingModel::IsDamaged); }

  // Both steps wait for the animations that are playing now. Until then, the player can't leave the base (needWait).
  void TryCompleteRepairs(BuildingModel& building, int chest) {
    BuilderSceneRoot& root = *_scene.Root();
    root.Animations->Enqueue<ActionScenario>([this, &root, chest] { ShowRepaired(root, chest); }, /*needWait=*/true);
    _screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>([this, &building] { HideRepairCard(building); },
                                                                 /*needWait=*/true);
  }

  // At the end of its animation, the card is taken away from the building.
  void HideRepairCard(BuildingModel& building) {
    if (!building.CardPresenter()) return;  // the card may have been taken away before
    _screen.HideCard(*building.CardPresenter(), /*useAnimation=*/true, [&building] { building.Hide(); });
  }

  void ShowRepaired(const BuilderSceneRoot& root, int chest) {
    const Ref<RaidedWidgetView> portrait = _widgets[chest];  // of the player who has raided this chest
    if (portrait) portrait->Hide(/*useAnimation=*/true);
    if (!root.RaidChests || chest >= std::ssize(root.RaidChests->ChestsInformations)) return;
    const RaidChestInformation& repaired = *root.RaidChests->ChestsInformations[static_cast<std::size_t>(chest)];
    ShowWhole(*repaired.BuilderChestFixObject, /*immediately=*/false);
  }

  // Returns whether somebody has raided the base again: a chest has got more damage since the last call.
  bool IsRaidedAgain() {
    bool isWorse = false;
    for (const auto& [description, chest] : _user.RaidChestsDamage().Chests) {
      const int damage = chest.DamageAmount.Value();
      // `entry` remembers the damage for the next call. In the first call, it gets the present damage, so that nothing
      // looks worse than before.
      const auto entry = _damage.try_emplace(description.Index(), damage).first;
      const int lastDamage = std::exchange(entry->second, damage);
      if (lastDamage < damage) isWorse = true;
    }
    return isWorse;
  }

  // Runs during the whole repair. Each chest that raiders have broken has a card on the screen, and by pressing it, the
  // player pays for the repair. If somebody raids the base again, another repair begins, with new cards and prices.
  Awaiter<> WaitCardsReadyAndComplete() {
    while (IsAnyDamaged() && !IsRaidedAgain()) co_await Engine::NextFrame();

    // Wait until the scene and the cards have shown the last repair. Meanwhile, the player can't close the base.
    // StateDeactivate unlocks the button again.
    _screen.CloseButtonLockFlag.AddUniqueFlag(_locksClose);
    _screen.SetDamagedBuilderBackgroundState(false);
    co_await Engine::Until([this] { return _screen.AreCardsAtRest() && _scene.Root()->Animations->IsComplete(); });

    for (const auto& [cardGroup, group] : _cards.GroupModels) group.HideCards();

    // Here, the player can only repair. So lead them to the base that they are building, or to the next repair.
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
