#include "Zendrik.Scripts/Features/Raids/OutgoingRaid.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/CollectionsService.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Common/Preferences/StoredCheat.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Raids/AttackStates.h"
#include "Zendrik.Scripts/Features/Raids/OutgoingAttack.h"
#include "Zendrik.Scripts/Features/Raids/RaidScreen.h"
#include "Zendrik.Scripts/Features/Raids/RaidStage.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Development/Cheats.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game {

class OutgoingRaidController final : public OutgoingAttackController, public IScopeLoader<PathInstaller> {
 public:
  OutgoingRaidController(Engine::Scope& scope, RaidSceneProvider& scene, RaidScreenPresenter& screen,
                         CommandManagerModel& commands, CameraObject& camera, AudioManager& audio,
                         UniversalRewardScreenViewModel& rewardScreen, Shared::CollectionsService& collections,
                         ClientData& clientData, OutgoingRaidModel& model)
      : OutgoingAttackController(scope, scene),
        _scene(scene),
        _screen(screen),
        _commands(commands),
        _camera(camera),
        _audio(audio),
        _rewardScreen(rewardScreen),
        _collections(collections),
        _clientData(clientData),
        _model(model),
        _rules(User.Metadata().Raids.Get("default")) {}

  // A raid that was judged before the game was closed is paid now.
  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    if (Raid().Result.Value()) Make("raid");
    co_return;
  }

  void Dispose() override {
    ClearStage();
    FreeSounds();
    OutgoingAttackController::Dispose();
  }

 private:
  const Shared::RaidData& Raid() const { return User.ReadOnly().Raid; }
  const RaidAudioDescription& Sounds() const { return _audio.References.RaidAudioDescription; }
  Shared::IMakeResult Make(std::string_view action) const { return User.Metadata().Actions.Get(action).Make(User); }

  bool IsDue() const override { return _rules.AvailableRequirement->IsMet(User); }

  void Begin() override {
    AskForBaseOf(_publicId);
    OutgoingAttackController::Begin();
  }

  Awaiter<bool> Enter() override {
    if (!co_await _isTargetChosen) {
      // The raid that is under way goes on.
      _canPick = true;
      co_return _stage.has_value();
    }

    if (!std::exchange(_holdsSounds, true)) co_await _audio.Preload(Sounds());
    PreloadAvatar(Raid().UserInfo.Avatar.Value().value_or(""));
    ClearStage();
    co_await _scene.Unload();
    co_await LoadScene();
    if (!_scene.Root() || !co_await _screen.CreateInstanceIfRequiredAsync()) co_return false;
    co_await Machine.SwitchToRaid();
    _stage.emplace(*_scene.Root(), Raid(), _camera, _audio);
    LightForIntruder(*_scene.Root(), User);
    ShowScreen();
    _bindings.StartTask(ShowChests());
    co_return true;
  }

  void CallOff() override {
    if (Make("raid").IsLeft()) Make("call_off_raid");
  }

  void OnLeave() override {
    ClearStage();
    FreeSounds();
    _screen.HideView(false);
  }

  void ClearStage() {
    _bindings.ClearBindings();
    _stage.reset();
  }

  void FreeSounds() {
    if (std::exchange(_holdsSounds, false)) _audio.Free(Sounds());
  }

  void AskForBaseOf(std::int64_t publicId) {
    _isTargetChosen =
        Ask([=, this] { return _commands.Send<Shared::RaidDataRequest>(User.Metadata(), _rules, publicId); });
  }

  void ShowScreen() {
    std::vector<RaidChestModel> chests;
    for (const auto& [number, damage] : Raid().ChestsRaided.Chests) {
      if (number.Index() >= std::ssize(_stage->Chests())) break;
      const Ref<RaidChestInformation> chest = _stage->Chests()[number.Index()];
      chests.push_back({chest, damage.IsCompletelyBroken(), damage.Attacker.Avatar.Value().value_or("")});
      _bindings.Listen(chest->Raided, [this, &number](RaidChestInformation& picked) {
        if (!std::exchange(_canPick, false)) return;
        _screen.ChestSelected();
        _bindings.StartTask(Break(number, picked));
      });
    }
    _bindings.Listen(_screen.OpponentSelected, [this](std::int64_t id) {
      if (!std::exchange(_canPick, false)) return;
      AskForBaseOf(id);
      Swap();
    });

    const Shared::UserInfoData& target = Raid().UserInfo;
    _clientData.CachedRaidedUserName = target.Name.Value();
    const auto [rate, isMaxRate] = Bet();
    _screen.ShowView(false);
    _screen.Init({target.Name.Value().value_or(""), target.Avatar.Value().value_or(""),
                  IsRevengeTarget(target.PublicId.Value()), rate, isMaxRate},
                 std::move(chests));
    _canPick = true;
  }

  Awaiter<> ShowChests() {
    co_await Engine::Until([this] { return _stage->Raider().IsCharacterRaidReady && !Scenarios.NeedWait(); });
    _screen.ShowChests();
  }

  Awaiter<> Break(const Shared::RaidChestDescription& number, RaidChestInformation& chest) {
    co_await Ask([&] { return _commands.Send<Shared::OutgoingRaidRequest>(number); });
    const std::optional<bool> success = Raid().Result.Value();
    if (!success) {
      CallOff();
      co_return Leave();
    }

    chest.SetSuccess(*success);
    BuilderChestInteriorPartMono& object = *chest.BuilderChestObject;
    RaidCharacterProviderMono& raider = _stage->Raider();
    _bindings.Listen(object.ChestOpened, [=, this](BuilderChestInteriorPartMono& opened) { Pay(opened, *success); });
    _bindings.Listen(raider.AlertShowEvent, [=, this] {
      _audio.Play(AudioGroupType::Raids, Sounds().AllertSound);
      _screen.View()->Alarms->Play(!*success);
    });
    if (*success) {
      _bindings.Listen(object.AwardAnimated, [this, &number](BuilderChestInteriorPartMono&) {
        _screen.ShowRaider(number.Index(), User.Avatar().Value().value_or(""));
      });
    }
    _bindings.Listen(*success ? raider.ShowRewardEvent : raider.ExitRaidEvent, [=, this] {
      Scenarios.Enqueue(
          std::make_shared<AwaitTaskScenario>([=, this](CancellationToken) { return ShowReward(*success); }, true));
      Leave();
    });
    _stage->ChestSelected(chest);
  }

  void Pay(const BuilderChestInteriorPartMono& chest, bool success) {
    _stash = std::make_shared<RaidCompleteRewardStash>();
    if (const Shared::IMakeResult made = Make("raid"); made.IsRight()) {
      chest.AddItemsToRewardAnimation(*made.AsRight().AwardResult, _collections);
      _stashing = _stash->InitializeStash(*made.AsRight().AwardResult, _rewardScreen.IconSettings());
    } else {
      CallOff();
    }
    _audio.Play(AudioGroupType::Raids, success ? Sounds().SuccessOpenChest : Sounds().FailedOpenChest);
    if (success && chest.VibrationFeedback) chest.VibrationFeedback->Execute();
    _model.OnRaidCompleted.Raise(success);
  }

  Awaiter<> ShowReward(bool success) {
    co_await _stashing;
    if (_stash->StashCount() == 0) co_return;
    _rewardScreen.Setup(
        {.Stash = _stash, .TitleKey = success ? "raid_success" : "raid_blocked", .AnimateCollect = false});
    _rewardScreen.Show();
    co_await _rewardScreen.WaitUntilHidden();
  }

  RaidSceneProvider& _scene;
  RaidScreenPresenter& _screen;
  CommandManagerModel& _commands;
  CameraObject& _camera;
  AudioManager& _audio;
  UniversalRewardScreenViewModel& _rewardScreen;
  Shared::CollectionsService& _collections;
  ClientData& _clientData;
  OutgoingRaidModel& _model;
  const Shared::RaidDescription& _rules;
  StoredCheatLong _publicId{"RaidPlayerId", 0, CheatCategories::Raid};
  Awaiter<bool> _isTargetChosen = Framework::ToAsync(false);
  std::optional<RaidStage> _stage;
  Bindings _bindings;  // of the stage
  std::shared_ptr<RaidCompleteRewardStash> _stash;
  Awaiter<> _stashing = Framework::ToAsync();
  bool _canPick = false, _holdsSounds = false;
};

const Services<OutgoingRaidModel, OutgoingRaidController> services;

}  // namespace Zendrik::Game
