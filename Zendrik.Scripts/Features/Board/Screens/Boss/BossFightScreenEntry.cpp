// The way from a fight with a boss to its screen and back to the board, where its reward is taken. A boss whose reward
// was left untaken brings the screen up again when the board is entered.

#include "AssetManagement/AssetLoader.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Areas/EnemiesViewService.h"
#include "Zendrik.Scripts/Features/Board/BoardScreens.h"
#include "Zendrik.Scripts/Features/Board/Fights/Revival.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Screens/Boss/BossFightScreen.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioGenerator.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// Both ways in, CreateEnterScenario and Enter, lead to a scenario that runs ShowScreen and then
// Finish. The state hooks only act on the `_screen` that ShowScreen has made, and do nothing while
// there is none.
class BossFightScreenEntryService : public IBossFightScreenEntryService,
                                    public IStateActivatable<PathState>,
                                    public IStateTickable<PathState>,
                                    public IDisposable {
 public:
  BossFightScreenEntryService(Shared::IUser& user, ClientData& clientData, BlurController& blur,
                              PathSceneProvider& scene, ScenariosService& scenarios, EnemiesViewService& enemies,
                              Revival& revival, UIManager& uiManager, BottomPanelUIPresenter& bottomPanel,
                              DungeonScreenUIPresenter& dungeonScreen, ILandingCombatScreen& combatScreen,
                              NewLocationModel& newLocation, BossFightScreenViewFactory& factory)
      : _user(user),
        _clientData(clientData),
        _blur(blur),
        _scene(scene),
        _scenarios(scenarios),
        _enemies(enemies),
        _revival(revival),
        _uiManager(uiManager),
        _bottomPanel(bottomPanel),
        _dungeonScreen(dungeonScreen),
        _combatScreen(combatScreen),
        _newLocation(newLocation),
        _factory(factory) {}

  // Right after the fight.
  ScenarioPtr CreateEnterScenario(const Shared::BossDescription& boss) override {
    return Play(&BossFightScreenEntryService::EnterAfterFight, boss);
  }
  // Without a fight before it. One at a time.
  void Enter(const Shared::BossDescription& boss) {
    // The flag covers the wait in the queue, and `_screen` the time after the screen has been
    // made. `_screen` has to be tested first: if the flag were set while a screen exists, no
    // scenario would be enqueued to clear it, and later calls would be refused.
    if (_screen || std::exchange(_isScenarioEnqueued, true)) return;
    _scenarios.Enqueue(Play(&BossFightScreenEntryService::EnterAgain, boss));
  }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    // When the player comes back to the board, ShowScreen is still waiting with the same view
    // model, so it is only activated again. A screen that the player has already continued from
    // stays closed.
    if (_screen && !_screen->IsContinued()) co_await _screen->Activate();
  }
  void StateDeactivate() override {
    // Keep the object here: ShowScreen still waits on it, and needs it when the board is entered
    // again.
    if (_screen) _screen->Close();
  }
  void StateTick() override {
    if (_screen) _screen->Tick();
  }
  void Dispose() override {
    if (_screen) _screen->Dispose();
  }

 private:
  using Task = Awaiter<> (BossFightScreenEntryService::*)(const Shared::BossData&, CancellationToken);

  ScenarioPtr Play(Task task, const Shared::BossDescription& description) {
    // The scenario may start much later, so the service is held through a ServiceRef, and the
    // scenario ends at once if that is empty by then. The boss is looked up now but captured by
    // reference, so the task reads Killed and Active as they are when it runs.
    const auto start = [self = ServiceRef(*this), task,
                        &boss = _user.GetBoss(description.Id())](CancellationToken token) {
      return self ? (self.Get()->*task)(boss, std::move(token)) : Framework::ToAsync();
    };
    return std::make_shared<AwaitTaskScenario>(start, true);
  }

  Awaiter<> EnterAfterFight(const Shared::BossData& boss, CancellationToken token) {
    _bottomPanel.HideView();
    // Read once, so that the pause before the screen and the revival after it go together, even if
    // Killed changes while the screen is open.
    const bool isLost = !boss.Killed.Value();
    if (isLost) co_await Engine::Seconds(1, token);
    co_await ShowScreen(boss, token);
    if (isLost) co_await _revival.Revive(true, token);
    Finish(boss);
    _combatScreen.Presenter().HideView();
  }

  Awaiter<> EnterAgain(const Shared::BossData& boss, CancellationToken token) {
    Shared::ConstFlag stepFlag(true);
    // The same property is set while a step of the character is shown, which keeps the HUD's
    // counters still and popups closed.
    _scene.Root()->IsStepPlaying.AddFlag(stepFlag);
    _isScenarioEnqueued = false;
    // Checked only now, because the boss may have become inactive while the scenario waited in the
    // queue.
    if (!boss.Active.Value()) co_return;
    _bottomPanel.HideView();
    co_await ShowScreen(boss, token);
    Finish(boss);
  }

  // Over when the player has closed it, however often the board is left meanwhile.
  Awaiter<> ShowScreen(const Shared::BossData& boss, CancellationToken token) {
    // Gathered before Finish makes the grab action. The supply is therefore read from the reward
    // in the action's description, not from a result.
    BossFightScreenData data{.IsBossKilled = boss.Killed.Value(),
                             .StatisticSnapshot = _user.CurrentPath().StageStatisticsData.GetSnapshot(),
                             .SupplyReceived = Shared::GetCounterValue(*GrabAction(boss).Reward, "supply", _user)};
    // Without a look, the screen gets no name and no avatar. A look whose avatar key is empty
    // still gives the name.
    if (const NpcViewConfiguration* const look = LookOf(boss.Description)) {
      data.BossName = look->NameKey;
      if (!look->Avatar.Key.empty()) data.BossAvatar = co_await _sprites.LoadAssetAsync(look->Avatar);
    }
    // Kept in a member rather than a local, because the state hooks have to reach it while this
    // coroutine waits. From here on, Enter refuses further bosses.
    _screen = std::make_unique<BossFightScreenViewModel>(std::move(data), _blur, _clientData.IsAutoDiceRoll);
    // Without a view, which is logged, the player still gets the reward.
    if (const std::unique_ptr<BossFightScreenView> view = co_await _factory.CreateAsync(*_screen, token)) {
      co_await _screen->Activate();
      _newLocation.LocationSwitchRejected.SetValueWithCallChanged(false);
      _uiManager.HideViews(Views::BossFight);
      _dungeonScreen.UpdatePathProgress(0);
      // Both conditions are needed. Leaving the board hides the screen, but the player hasn't
      // continued, so the wait goes on. After the player has continued, it lasts until the screen
      // is no longer shown.
      co_await Engine::Until([this] { return _screen->IsContinued() && !_screen->IsShown().Value(); }, token);
      co_await Engine::Seconds(0.1, token);
    }
    // If cancelled, this throws, so the caller doesn't reach Finish and the reward isn't taken
    // here.
    token.ThrowIfCancelled();
    // The view was destroyed at the end of the block above, so the view model it was created from
    // outlives it.
    _screen.reset();
  }

  void Finish(const Shared::BossData& boss) {
    _uiManager.ShowHidden();
    _bottomPanel.ShowView();
    // A boss that has won stays remembered, so LookOf can find the same look for the next fight on
    // this path.
    if (boss.Killed.Value()) _clientData.ZombiesData.ForgetBoss(_user.CurrentPath().Path().Id());
    Shared::IMakeResult made = GrabAction(boss).Make(_user);
    // If the action is refused, there is no award to hand over, but the panels are back already.
    if (made.IsRight())
      _scene.Root()->Character->ApplyReward(std::move(made.AsRight().AwardResult), RewardSource::Path);
  }

  const Shared::ActionDescription& GrabAction(const Shared::BossData& boss) const {
    // ShowScreen reads the reward from the same action that Finish makes, so both have to get it
    // here.
    return _user.Metadata().Actions.Get(boss.Description.GrabAction);
  }

  // The one that the player has fought, if this device remembers it.
  const NpcViewConfiguration* LookOf(const Shared::BossDescription& boss) const {
    const std::string* const saved = _clientData.ZombiesData.TryGetSavedBoss(_user.CurrentPath().Path().Id());
    // A saved key that no longer has a configuration is treated like no key at all, and a look is
    // picked by the boss's first enemy and the current stage.
    if (const auto* const look = saved ? _enemies.TryGetNpcViewConfiguration(*saved) : nullptr) return look;
    return _enemies.GetRandomBossViewConfiguration(boss.CombatReward.Enemies.at(0).Npc.Id,
                                                   _user.GetCurrentPath().Stage.Value());
  }

  Shared::IUser& _user;
  ClientData& _clientData;
  BlurController& _blur;
  PathSceneProvider& _scene;
  ScenariosService& _scenarios;
  EnemiesViewService& _enemies;
  Revival& _revival;
  UIManager& _uiManager;
  BottomPanelUIPresenter& _bottomPanel;
  DungeonScreenUIPresenter& _dungeonScreen;
  ILandingCombatScreen& _combatScreen;
  NewLocationModel& _newLocation;
  BossFightScreenViewFactory& _factory;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  // Set and reset only by ShowScreen. Its wait reads this without a null check, so nothing else
  // may reset it.
  std::unique_ptr<BossFightScreenViewModel> _screen;
  // True from Enter until EnterAgain starts.
  bool _isScenarioEnqueued = false;
};

class BossFightScreenRestoreStateController : public IStateActivatable<PathState> {
 public:
  BossFightScreenRestoreStateController(Shared::IUser& user, BossFightScreenEntryService& entry)
      : _user(user), _entry(entry) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    for (const auto& [description, boss] : _user.CurrentPath().Bosses) {
      // With two active bosses, the second call is ignored while the first one's scenario is still
      // in the queue. If a screen is left from an earlier visit to the board, Enter ignores both,
      // and the entry service shows that screen again.
      if (boss.Active.Value() && !token.IsCancelled()) _entry.Enter(boss.Description);
    }
    // The scenarios are only enqueued here, so entering the board doesn't wait until the player
    // has closed the screen.
    return Framework::ToAsync();
  }
  void StateDeactivate() override {}

 private:
  Shared::IUser& _user;
  BossFightScreenEntryService& _entry;
};

const Services<BossFightScreenEntryService, BossFightScreenRestoreStateController> services;

}  // namespace
}  // namespace Zendrik::Game
