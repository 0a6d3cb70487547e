#include "Zendrik.Scripts/Features/Board/Fights/Boss/BossFightScreenEntry.h"

#include <functional>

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
  return CreateScenario(&BossFightScreenEntryService::EnterAfterFight, boss);
}

void BossFightScreenEntryService::Enter(const Shared::BossDescription& boss) {
  if (_screen || _isScenarioEnqueued) return;
  _isScenarioEnqueued = true;
  _scenarios.Enqueue(CreateScenario(&BossFightScreenEntryService::EnterAgain, boss));
}

// The player may have left the board without closing the boss fight screen.
Awaiter<> BossFightScreenEntryService::StateActivateAsync(CancellationToken) {
  if (_screen && !_screen->IsContinued()) co_await _screen->Activate();
}

// StateActivateAsync shows the screen again when the player comes back.
void BossFightScreenEntryService::StateDeactivate() {
  if (_screen) _screen->Close();
}

void BossFightScreenEntryService::StateTick() {
  if (_screen) _screen->Tick();
}

void BossFightScreenEntryService::Dispose() {
  if (_screen) _screen->Dispose();
}

// If the board is unloaded before the scenario begins, this service no longer exists, and the scenario does nothing.
ScenarioPtr BossFightScreenEntryService::CreateScenario(Task task, const Shared::BossDescription& description) {
  const Shared::BossData& boss = _user.GetBoss(description.Id());
  const auto start = [self = ServiceRef(*this), task, &boss](CancellationToken token) {
    if (!self) return Framework::ToAsync();
    return std::invoke(task, *self.Get(), boss, std::move(token));
  };
  return std::make_shared<AwaitTaskScenario>(start, /*needWait=*/true);
}

// Runs right after a fight against a boss. Whoever has won, the player sees a screen with a reward, and gets it when
// the screen is closed.
Awaiter<> BossFightScreenEntryService::EnterAfterFight(const Shared::BossData& boss, CancellationToken token) {
  constexpr float SecondsLyingDead = 1;
  _bottomPanel.HideView();  // ShowScreen shows it again when the player closes the screen

  const bool isLost = !boss.Killed.Value();
  if (isLost) co_await Engine::Seconds(SecondsLyingDead, token);
  co_await ShowScreen(boss, token);
  if (isLost) co_await _revival.Revive(/*keepsEffects=*/true, token);

  GrabReward(boss);
  _combatScreen.HideView();
  co_await _environment.UpdatePathEnvironment(token);  // a victory changes the time of day, and maybe the weather
}

// Runs if an earlier run of the game ended before the player got the reward.
Awaiter<> BossFightScreenEntryService::EnterAgain(const Shared::BossData& boss, CancellationToken token) {
  // As long as this flag exists, the board behaves as if a step were shown: no popups open, for example.
  Shared::ConstFlag stepFlag(true);
  _scene.Root()->IsStepPlaying.AddFlag(stepFlag);

  _isScenarioEnqueued = false;          // this function has begun, and no longer waits for its turn
  if (!boss.Active.Value()) co_return;  // the player has got the reward in the meantime
  _bottomPanel.HideView();
  co_await ShowScreen(boss, token);
  GrabReward(boss);
  co_await _environment.UpdatePathEnvironment(token);  // a victory changes the time of day, and maybe the weather
}

Awaiter<> BossFightScreenEntryService::ShowScreen(const Shared::BossData& boss, CancellationToken token) {
  BossFightScreenData data = co_await LoadData(boss);
  _screen = std::make_unique<BossFightScreenViewModel>(std::move(data), _blur, _clientData.IsAutoDiceRoll);
  co_await ShowUntilClosed(token);
  token.ThrowIfCancelled();  // the board may have been unloaded in the meantime, and this service with it
  _screen.reset();
}

Awaiter<BossFightScreenData> BossFightScreenEntryService::LoadData(const Shared::BossData& boss) {
  // GrabAction gives the player the reward only when the screen is closed. But the screen already shows how many
  // supplies this will be.
  const std::int64_t rewardAmount = Shared::GetCounterValue(*GrabAction(boss).Reward, "supply", _user);
  BossFightScreenData data{.IsBossKilled = boss.Killed.Value(),
                           .StatisticSnapshot = _user.CurrentPath().StageStatisticsData.GetSnapshot(),
                           .SupplyReceived = rewardAmount};

  const NpcViewConfiguration* const look = LookOf(boss.Description);
  if (look) {
    data.BossName = look->NameKey;
    data.BossAvatar = co_await _sprites.LoadAssetAsync(look->Avatar);
  }
  co_return data;
}

// Shows the screen with the result and the reward (_screen) until the player has closed it. If it can't be loaded,
// nothing is shown, and the player still gets the reward.
Awaiter<> BossFightScreenEntryService::ShowUntilClosed(CancellationToken token) {
  constexpr double PauseBeforeReward = 0.1;  // in seconds
  const std::unique_ptr<BossFightScreenView> view = co_await _factory.CreateAsync(*_screen, token);
  if (view) {
    _board.Resolve<IMenuPanel>().SetLayer("DynamicUI");  // the menu's layer until this screen is closed
    co_await _screen->Activate();
    ResetBoardBehindScreen();
    while (!_screen->IsContinued()) co_await Engine::NextFrame(token);  // the player reads the screen
  }

  // The screen fades out now. Meanwhile, the player can already roll with the button on the bottom panel.
  _board.Resolve<IDiceRollProvider>().CanExecute = true;
  _bottomPanel.ShowView();
  while (_screen->IsShown().Value()) co_await Engine::NextFrame(token);

  _board.Resolve<IMenuPanel>().SetLayer("UI");  // the usual layer
  co_await Engine::Seconds(PauseBeforeReward, token);
}

// Called when the boss fight screen covers the board, so that the player doesn't see these changes.
void BossFightScreenEntryService::ResetBoardBehindScreen() const {
  // If the player has declined to travel to a new location, the game offers it again after each boss.
  _newLocation.LocationSwitchRejected.SetValueWithCallChanged(false);

  // These are all panels around the board, except the one at the bottom. GrabReward shows them again.
  _uiManager.HideViews(Views::BossFight);

  // Empties the bar that shows how far the player is on the way to the next boss.
  _dungeonScreen.UpdatePathProgress(0);
}

// Gives the player the reward, which is smaller if the boss has won, and shows the panels around the board again.
void BossFightScreenEntryService::GrabReward(const Shared::BossData& boss) {
  _uiManager.ShowHidden();

  // A boss that has won comes again, and should look the same then. So only forget the look of a killed boss.
  if (boss.Killed.Value()) _clientData.ZombiesData.ForgetBoss(_user.CurrentPath().Path().Id());

  Shared::IMakeResult made = GrabAction(boss).Make(_user);
  if (made.IsRight()) _scene.Root()->Character->ApplyReward(std::move(made.AsRight().AwardResult), RewardSource::Path);
}

// Returns the action that gives the player the reward.
const Shared::ActionDescription& BossFightScreenEntryService::GrabAction(const Shared::BossData& boss) const {
  return _user.Metadata().Actions.Get(boss.Description.GrabAction);
}

// The fight has saved how this boss looks, so that the screen can show the same boss.
const NpcViewConfiguration* BossFightScreenEntryService::LookOf(const Shared::BossDescription& boss) const {
  const std::string* const savedLook = _clientData.ZombiesData.TryGetSavedBoss(_user.CurrentPath().Path().Id());
  const NpcViewConfiguration* const known = savedLook ? _enemies.TryGetNpcViewConfiguration(*savedLook) : nullptr;
  if (known) return known;

  const std::string& enemyId = boss.CombatReward.Enemies.at(0).Npc.Id;
  return _enemies.GetRandomBossViewConfiguration(enemyId, _user.GetCurrentPath().Stage.Value());
}

namespace {

// An earlier run of the game may have ended before the player got the reward.
class BossFightScreenRestoreStateController : public IStateActivatable<PathState> {
 public:
  BossFightScreenRestoreStateController(Shared::IUser& user, BossFightScreenEntryService& entry)
      : _user(user), _entry(entry) {}

  // When the player enters the board, opens the screen with the reward of a boss again, if the game was closed before
  // the player got it.
  Awaiter<> StateActivateAsync(CancellationToken token) override {
    // A boss is active from the fight until the player has got the reward.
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
