#include "Zendrik.Scripts/Features/Board/Fights/Boss/BossFightScreenEntry.h"

#include "AssetManagement/AssetLoader.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Areas/EnemiesViewService.h"
#include "Zendrik.Scripts/Features/Board/Environment/EnvironmentController.h"
#include "Zendrik.Scripts/Features/Board/Fights/Boss/BossFightScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/Revival.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Hud/BottomPanel/BottomPanel.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

BossFightScreenEntryService::BossFightScreenEntryService(
    Shared::IUser& user, ClientData& clientData, BlurController& blur, PathSceneProvider& scene,
    ScenariosService& scenarios, EnemiesViewService& enemies, Revival& revival, PathEnvironmentController& environment,
    UIManager& uiManager, BottomPanelUIPresenter& bottomPanel, DungeonScreenUIPresenter& dungeonScreen,
    LandingCombatScreenUIPresenter& combatScreen, NewLocationModel& newLocation, BossFightScreenViewFactory& factory,
    Engine::Scope& board)
    : _user(user),
      _clientData(clientData),
      _blur(blur),
      _scene(scene),
      _scenarios(scenarios),
      _enemies(enemies),
      _revival(revival),
      _environment(environment),
      _uiManager(uiManager),
      _bottomPanel(bottomPanel),
      _dungeonScreen(dungeonScreen),
      _combatScreen(combatScreen),
      _newLocation(newLocation),
      _factory(factory),
      _board(board) {}

BossFightScreenEntryService::~BossFightScreenEntryService() = default;

ScenarioPtr BossFightScreenEntryService::CreateEnterScenario(const Shared::BossDescription& boss) {
  return Play(&BossFightScreenEntryService::EnterAfterFight, boss);
}

void BossFightScreenEntryService::Enter(const Shared::BossDescription& boss) {
  if (_screen || std::exchange(_isScenarioEnqueued, true)) return;
  _scenarios.Enqueue(Play(&BossFightScreenEntryService::EnterAgain, boss));
}

Awaiter<> BossFightScreenEntryService::StateActivateAsync(CancellationToken) {
  if (_screen && !_screen->IsContinued()) co_await _screen->Activate();
}

void BossFightScreenEntryService::StateDeactivate() {
  if (_screen) _screen->Close();
}

void BossFightScreenEntryService::StateTick() {
  if (_screen) _screen->Tick();
}

void BossFightScreenEntryService::Dispose() {
  if (_screen) _screen->Dispose();
}

ScenarioPtr BossFightScreenEntryService::Play(Task task, const Shared::BossDescription& description) {
  const auto start = [self = ServiceRef(*this), task,
                      &boss = _user.GetBoss(description.Id())](CancellationToken token) {
    return self ? (self.Get()->*task)(boss, std::move(token)) : Framework::ToAsync();
  };
  return std::make_shared<AwaitTaskScenario>(start, true);
}

Awaiter<> BossFightScreenEntryService::EnterAfterFight(const Shared::BossData& boss, CancellationToken token) {
  _bottomPanel.HideView();
  const bool isLost = !boss.Killed.Value();
  if (isLost) co_await Engine::Seconds(1, token);
  co_await ShowScreen(boss, token);
  if (isLost) co_await _revival.Revive(true, token);
  Finish(boss);
  _combatScreen.HideView();
  // The next stage has its own time of day and weather.
  co_await _environment.UpdatePathEnvironment(token);
}

Awaiter<> BossFightScreenEntryService::EnterAgain(const Shared::BossData& boss, CancellationToken token) {
  Shared::ConstFlag stepFlag(true);
  _scene.Root()->IsStepPlaying.AddFlag(stepFlag);
  _isScenarioEnqueued = false;
  if (!boss.Active.Value()) co_return;
  _bottomPanel.HideView();
  co_await ShowScreen(boss, token);
  Finish(boss);
  co_await _environment.UpdatePathEnvironment(token);
}

Awaiter<> BossFightScreenEntryService::ShowScreen(const Shared::BossData& boss, CancellationToken token) {
  BossFightScreenData data{.IsBossKilled = boss.Killed.Value(),
                           .StatisticSnapshot = _user.CurrentPath().StageStatisticsData.GetSnapshot(),
                           .SupplyReceived = Shared::GetCounterValue(*GrabAction(boss).Reward, "supply", _user)};
  if (const NpcViewConfiguration* const look = LookOf(boss.Description)) {
    data.BossName = look->NameKey;
    if (!look->Avatar.Key.empty()) data.BossAvatar = co_await _sprites.LoadAssetAsync(look->Avatar);
  }
  _screen = std::make_unique<BossFightScreenViewModel>(std::move(data), _blur, _clientData.IsAutoDiceRoll);
  {
    // Without a view, which is logged, the player still gets the reward.
    const std::unique_ptr<BossFightScreenView> view = co_await _factory.CreateAsync(*_screen, token);
    if (view) {
      _board.Resolve<IMenuPanel>().SetLayer("DynamicUI");
      co_await _screen->Activate();
      _newLocation.LocationSwitchRejected.SetValueWithCallChanged(false);
      _uiManager.HideViews(Views::BossFight);
      _dungeonScreen.UpdatePathProgress(0);
    }
    while (view && !_screen->IsContinued()) co_await Engine::NextFrame(token);
    _board.Resolve<IDiceRollProvider>().CanExecute = true;
    _bottomPanel.ShowView();
    while (_screen->IsShown().Value()) co_await Engine::NextFrame(token);
    _board.Resolve<IMenuPanel>().SetLayer("UI");
    co_await Engine::Seconds(0.1, token);
  }
  token.ThrowIfCancelled();
  _screen.reset();
}

void BossFightScreenEntryService::Finish(const Shared::BossData& boss) {
  _uiManager.ShowHidden();
  if (boss.Killed.Value()) _clientData.ZombiesData.ForgetBoss(_user.CurrentPath().Path().Id());
  Shared::IMakeResult made = GrabAction(boss).Make(_user);
  if (made.IsRight()) _scene.Root()->Character->ApplyReward(std::move(made.AsRight().AwardResult), RewardSource::Path);
}

const Shared::ActionDescription& BossFightScreenEntryService::GrabAction(const Shared::BossData& boss) const {
  return _user.Metadata().Actions.Get(boss.Description.GrabAction);
}

const NpcViewConfiguration* BossFightScreenEntryService::LookOf(const Shared::BossDescription& boss) const {
  const std::string* const saved = _clientData.ZombiesData.TryGetSavedBoss(_user.CurrentPath().Path().Id());
  if (const auto* const look = saved ? _enemies.TryGetNpcViewConfiguration(*saved) : nullptr) return look;
  return _enemies.GetRandomBossViewConfiguration(boss.CombatReward.Enemies.at(0).Npc.Id,
                                                 _user.GetCurrentPath().Stage.Value());
}

namespace {

class BossFightScreenRestoreStateController : public IStateActivatable<PathState> {
 public:
  BossFightScreenRestoreStateController(Shared::IUser& user, BossFightScreenEntryService& entry)
      : _user(user), _entry(entry) {}

  Awaiter<> StateActivateAsync(CancellationToken token) override {
    for (const auto& [description, boss] : _user.CurrentPath().Bosses) {
      if (boss.Active.Value() && !token.IsCancelled()) _entry.Enter(boss.Description);
    }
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
