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

// The player's raid on another player. The server chooses the target, the player picks a chest in the target's base,
// and the server decides whether this chest holds loot or a trap.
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
        _rules(User.Metadata().Raids.Get("default")),
        _callOff(User.Metadata().Actions.Get("call_off_raid")) {}

  // The game may have been closed after the server had decided how a raid ends, but before the player got the reward.
  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    const bool isRewardDue = Raid().Result.Value().has_value();
    if (isRewardDue) Make("raid");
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
  // "raid" ends a raid and gives the player its reward.
  Shared::IMakeResult Make(std::string_view action) const { return User.Metadata().Actions.Get(action).Make(User); }

  // There may be a raid that the rules don't allow yet. The player couldn't roll as long as it waits, so Begin calls it
  // off.
  bool IsDue() const override { return IsAllowed() || _callOff.Check(User).IsRight(); }
  bool IsAllowed() const { return _rules.AvailableRequirement->IsMet(User); }

  // The server can choose the target while the player is still leaving the board. `_publicId` is 0, which means any
  // target, unless a tester has set it.
  void Begin() override {
    if (!IsAllowed()) return CallOff();
    RequestTarget(_publicId);
    OutgoingAttackController::Begin();
  }

  // The id 0 stands for anybody. Enter waits for the answer.
  void RequestTarget(std::int64_t publicId) {
    const std::optional<std::int64_t> lastId = TargetId();
    const auto isChosen = [=, this] { return TargetId() && (TargetId() != lastId || TargetId() == publicId); };
    // If there is a target already, the server may have chosen the same again, and then nothing changes.
    const float seconds = lastId ? 3 : 10;
    _targetRequest =
        AskServer([=, this] { return _commands.Send<Shared::RaidDataRequest>(User.Metadata(), _rules, publicId); },
                  isChosen, seconds);
  }

  // Returns nothing as long as the server has chosen nobody.
  std::optional<std::int64_t> TargetId() const {
    const bool hasTarget = Raid().Description.Value();
    return hasTarget ? std::optional(Raid().UserInfo.PublicId.Value()) : std::nullopt;
  }

  // Returns whether the player is in a base now.
  Awaiter<bool> Enter() override {
    const bool isAccepted = co_await _targetRequest;  // RequestTarget has sent it
    if (isAccepted && TargetId()) co_return co_await EnterBase();

    // The server has given no target. If the player wanted to leave a base for that of another opponent, they stay in
    // the old base (`_stage`), and can pick a chest or an opponent there again.
    _canPick = true;
    const bool isInOldBase = _stage.has_value();
    co_return isInOldBase;
  }

  Awaiter<bool> EnterBase() {
    // The sounds are loaded once for the whole raid, even if the player changes opponents.
    if (!_holdsSounds) {
      _holdsSounds = true;
      co_await _audio.Preload(Sounds());
    }
    PreloadAvatar(Raid().UserInfo.Avatar.Value().value_or(""));  // ShowScreen will show it

    // If the player has changed opponents, the previous opponent's base is still loaded.
    ClearStage();
    co_await _scene.Unload();
    co_await LoadScene();
    if (!_scene.Root()) co_return false;
    const bool hasScreen = co_await _screen.CreateInstanceIfRequiredAsync();
    if (!hasScreen) co_return false;

    co_await Machine.SwitchToRaid();
    _stage.emplace(*_scene.Root(), Raid(), _camera, _audio);
    LightForIntruder(*_scene.Root(), User);
    ShowScreen();
    _bindings.StartTask(ShowChestsOnceInside());
    co_return true;
  }

  // The action "raid" fails if the server hasn't decided yet whether the raid succeeds.
  void CallOff() override {
    const bool hasReward = Make("raid").IsRight();
    if (!hasReward) _callOff.Make(User);
  }

  void OnLeave() override {
    ClearStage();
    FreeSounds();
    _screen.HideView(/*useAnimation=*/false);
  }

  void ClearStage() {
    _bindings.ClearBindings();
    _stage.reset();
  }

  void FreeSounds() {
    if (!_holdsSounds) return;
    _holdsSounds = false;
    _audio.Free(Sounds());
  }

  // Shows the screen of the raid over the target's base. From now on, the player can go to another opponent. The
  // buttons over the chests come later (ShowChestsOnceInside).
  void ShowScreen() {
    std::vector<RaidChestModel> chests = PrepareChests();
    _bindings.Listen(_screen.OpponentSelected, [this](std::int64_t id) { OnOpponentPicked(id); });

    const Shared::UserInfoData& target = Raid().UserInfo;
    _clientData.CachedRaidedUserName = target.Name.Value();  // for story dialogs that mention the target
    _screen.ShowView(/*useAnimation=*/false);
    _screen.Init(DescribeTarget(target), std::move(chests));
    _canPick = true;
  }

  std::vector<RaidChestModel> PrepareChests() {
    std::vector<RaidChestModel> models;
    for (const auto& [chest, damage] : Raid().ChestsRaided.Chests) {
      // If the scene has fewer chests than the rules, the last ones can't be picked.
      const bool isInScene = chest.Index() < std::ssize(_stage->Chests());
      if (!isInScene) break;

      const Ref<RaidChestInformation> sceneChest = _stage->Chests()[chest.Index()];
      models.push_back({.Chest = sceneChest,
                        .IsBroken = damage.IsCompletelyBroken(),
                        .RaiderAvatar = damage.Attacker.Avatar.Value().value_or("")});
      _bindings.Listen(sceneChest->Raided,  // raised when the player picks the chest
                       [this, &chest](RaidChestInformation& picked) { OnChestPicked(chest, picked); });
    }
    return models;
  }

  // Waits until the raider is in the house and the screen is no longer covered.
  Awaiter<> ShowChestsOnceInside() {
    co_await Engine::Until([this] { return _stage->Raider().IsCharacterRaidReady && !Scenarios.NeedWait(); });
    _screen.ShowChests();
  }

  void OnOpponentPicked(std::int64_t publicId) {
    if (!_canPick) return;
    _canPick = false;
    RequestTarget(publicId);
    Swap();  // covers the screen, and calls Enter
  }

  // `chest` is the picked chest in the rules, and `sceneChest` is its model in the base.
  void OnChestPicked(const Shared::RaidChestDescription& chest, RaidChestInformation& sceneChest) {
    if (!_canPick) return;
    _canPick = false;         // only one chest can be picked
    _screen.ChestSelected();  // hides the buttons over the chests
    _bindings.StartTask(RaidChest(chest, sceneChest));
  }

  Awaiter<> RaidChest(const Shared::RaidChestDescription& chest, RaidChestInformation& sceneChest) {
    // The server writes its decision into the player's state, as the result of the raid: true for loot, false for a
    // trap.
    co_await AskServer([&] { return _commands.Send<Shared::OutgoingRaidRequest>(chest); },
                       [this] { return Raid().Result.Value().has_value(); });
    const std::optional<bool> success = Raid().Result.Value();
    if (!success) {
      // The server has refused the request, or hasn't decided in time, so the raid can't go on.
      CallOff();
      Leave();  // back to the board
      co_return;
    }

    sceneChest.SetSuccess(*success);  // decides whether the chest explodes
    ListenToRaider(chest, *sceneChest.BuilderChestObject, *success);
    _stage->ChestSelected(sceneChest);  // sends the raider to the chest
  }

  // An animation shows how the raider goes to the chest, opens it and escapes. It raises these events on the way.
  // `success` is false if the chest holds a trap. Then the reward is smaller.
  void ListenToRaider(const Shared::RaidChestDescription& chest, BuilderChestInteriorPartMono& sceneChest,
                      bool success) {
    RaidCharacterProviderMono& raider = _stage->Raider();
    _bindings.Listen(sceneChest.ChestOpened,
                     [=, this](BuilderChestInteriorPartMono& opened) { GiveReward(opened, success); });
    _bindings.Listen(raider.AlertShowEvent, [=, this] { SoundAlarm(success); });
    if (success) {
      // When the loot has flown out of the chest, the player's own avatar appears over the chest.
      _bindings.Listen(sceneChest.AwardAnimated, [this, &chest](BuilderChestInteriorPartMono&) {
        _screen.ShowRaider(chest.Index(), User.Avatar().Value().value_or(""));
      });
    }

    // After a success, the reward is shown while the raider is still running away. After a trap, the raider has to
    // escape first.
    Framework::Event<>& end = success ? raider.ShowRewardEvent : raider.ExitRaidEvent;
    _bindings.Listen(end, [=, this] { EndRaid(success); });
  }

  void EndRaid(bool success) {
    Scenarios.Enqueue(std::make_shared<AwaitTaskScenario>([=, this](CancellationToken) { return ShowReward(success); },
                                                          /*needWait=*/true));
    Leave();  // adds the way back to the same queue
  }

  // A failed raid also has a reward, but a smaller one.
  void GiveReward(const BuilderChestInteriorPartMono& chest, bool success) {
    _stash = std::make_shared<RaidCompleteRewardStash>();  // holds the reward for ShowReward
    const Shared::IMakeResult made = Make("raid");         // ends the raid and gives the player the reward
    if (made.IsRight()) {
      const Shared::IAwardResult& award = *made.AsRight().AwardResult;
      chest.AddItemsToRewardAnimation(award, _collections);
      _stashLoad = _stash->InitializeStash(award, _rewardScreen.IconSettings());
    } else {
      CallOff();  // otherwise the raid would stay due, and begin again
    }

    _audio.Play(AudioGroupType::Raids, success ? Sounds().SuccessOpenChest : Sounds().FailedOpenChest);
    if (success && chest.VibrationFeedback) chest.VibrationFeedback->Execute();
    _model.OnRaidCompleted.Raise(success);  // tells other features, such as lessons
  }

  // There is an alarm whenever the raider has opened a chest. `success` is false if the chest was a trap.
  void SoundAlarm(bool success) {
    _audio.Play(AudioGroupType::Raids, Sounds().AllertSound);
    RaidAlarmPanel& alarms = *_screen.View()->Alarms;
    if (success) {
      alarms.PlayOne();  // one siren appears
    } else {
      alarms.Play();  // all sirens appear
    }
  }

  Awaiter<> ShowReward(bool success) {
    co_await _stashLoad;                       // GiveReward has begun to load the icons of the reward
    if (_stash->StashCount() == 0) co_return;  // there is no reward if the raid had to be called off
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
  const Shared::ActionDescription& _callOff;
  StoredCheatLong _publicId{"RaidPlayerId", 0, CheatCategories::Raid};  // testers can set whom to raid

  Awaiter<bool> _targetRequest = Framework::ToAsync(false);  // returns whether the server has accepted it
  std::optional<RaidStage> _stage;                           // exists while the player is in a target's base
  Bindings _bindings;                                        // cleared together with _stage
  bool _canPick = false;  // whether the player can pick a chest or another opponent now
  bool _holdsSounds = false;

  std::shared_ptr<RaidCompleteRewardStash> _stash;  // the reward of this raid
  Awaiter<> _stashLoad = Framework::ToAsync();      // completes when the icons of _stash are loaded
};

const Services<OutgoingRaidModel, OutgoingRaidController> services;

}  // namespace Zendrik::Game
