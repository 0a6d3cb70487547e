#include "Zendrik.Scripts/Features/Board/Fights/CombatScenarioGenerator.h"

#include <algorithm>

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Features/Board/Actors/Enemies.h"
#include "Zendrik.Scripts/Features/Board/Areas/EnemiesViewService.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/LandingCombatSettings.h"
#include "Zendrik.Scripts/Features/Board/Fights/Revival.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileSelector.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

AwardScenario CombatScenarioGenerator::Generate(const Shared::NpcCombatReward::Result& result,
                                                const StepScenarioContext& context) const {
  constexpr float SecondsLyingDead = 1;
  PathSceneRoot& scene = context.Scene;
  _clientData.IsInCombat.SetValue(true);
  scene.PlayAnimation(scene.CameraAnimationParameters->Event.StartCombat);

  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>([this, &scene, tile = context.CurrentTile] { Begin(scene, *tile); });
  sequence->Enqueue(ShowScreen());
  sequence->Enqueue(_factory.CreateCombatScenario(SetUp(result, context)));
  sequence->Enqueue<ActionScenario>([this, &scene] { End(scene); }, true);

  // What follows a boss is up to its own screen.
  if (std::ranges::any_of(result.NPCs, &Shared::NpcCombatReward::Enemy::IsBoss)) return {sequence, false};
  if (result.CombatResult.AllyCharacterResults.at(0).IsDied()) {
    sequence->Enqueue<WaitTimeScenario>(SecondsLyingDead, false);
    sequence->Enqueue<AwaitTaskScenario>([this](CancellationToken token) { return _revival.Revive(false, token); },
                                         true);
  }
  sequence->Enqueue<ActionScenario>([this] { _screen.HideView(); }, true);
  return {sequence, false};
}

void CombatScenarioGenerator::Dispose() const {
  if (_screen.ViewIsShowed().Value()) _screen.HideView(false);
  _clientData.IsInCombat.SetValue(false);
}

ScenarioPtr CombatScenarioGenerator::ShowScreen() const {
  // It loads while the character is on its way.
  const Awaiter<bool> load = _screen.CreateInstanceIfRequiredAsync();
  return std::make_shared<CustomScenario>(
      [this, load] {
        if (!load.IsCompleted()) return false;
        _screen.Init();
        _screen.ShowView();
        return true;
      },
      false);
}

void CombatScenarioGenerator::Begin(PathSceneRoot& scene, TileView& tile) const {
  tile.TrySpawnVFX(TileStateType::StartCombat, _pools, true);
  scene.IsPveInProgress = true;
  scene.Character->CharacterAnimationMono().PreparingAttack();
  scene.HidePath();
  _selector.HideSelection();
  _views.Hide();
}

void CombatScenarioGenerator::End(PathSceneRoot& scene) const {
  scene.IsPveInProgress = false;
  _clientData.IsInCombat.SetValue(false);
  scene.PlayAnimation(scene.CameraAnimationParameters->Event.StopCombat);
  _selector.ShowSelection();
  _views.Show();
}

CombatSetup CombatScenarioGenerator::SetUp(const Shared::NpcCombatReward::Result& result,
                                           const StepScenarioContext& context) const {
  PathSceneRoot& scene = context.Scene;
  const TileView& tile = *context.CurrentTile;
  return {.Center = tile.Position() - tile.Rotation() * PathMovementHelper::Forward * scene.CombatSettings->StandRadius,
          .Parameters = *scene.CharacterAnimationParameters,
          .FirstTeam = {{.Character = scene.Character,
                         .Result = result.CombatResult.AllyCharacterResults.at(0),
                         .CharacterType = CharacterType::Player,
                         .Power = _user.GetStat("power").GetAmount()}},
          .SecondTeam = PlaceZombies(result, context),
          .Screen = _screen,
          .Board = scene,
          .PowerWidget = &_powerWidget,
          .ShowDeathAward = [context = context](const Shared::IAwardResult& award) mutable {
            return context.Generate(&award).Scenario;
          }};
}

auto CombatScenarioGenerator::ChooseZombie(const Shared::NpcCombatReward::Enemy& enemy, bool isFirst) const
    -> ZombieSpawnData {
  const auto required = [&](const NpcViewConfiguration* look) {
    if (!look) throw Framework::InvalidOperationError("No look for the enemy " + enemy.Npc.Id);
    return look;
  };
  ZombiesData& memory = _clientData.ZombiesData;
  const int stage = _user.GetCurrentPath().Stage.Value();
  if (enemy.IsBoss) {
    // One that has won keeps its look for the next meeting.
    const std::string& pathId = _user.CurrentPath().Path().Id();
    const std::string* const saved = memory.TryGetSavedBoss(pathId);
    if (const auto* known = saved ? _looks.TryGetNpcViewConfiguration(*saved) : nullptr) return {known, true};
    const NpcViewConfiguration* const look = required(_looks.GetRandomBossViewConfiguration(enemy.Npc.Id, stage));
    memory.SaveBoss(pathId, look->Template);
    return {look, true};
  }
  const NpcViewConfiguration* const look = required(_looks.GetRandomNpcViewConfiguration(enemy.Npc.Id, isFirst, stage));
  const bool isNew = isFirst && memory.IsFirstZombie(look->Template);
  if (isNew) memory.AddShownZombie(look->Template);
  return {look, isNew};
}

CombatSetup::Team CombatScenarioGenerator::PlaceZombies(const Shared::NpcCombatReward::Result& result,
                                                        const StepScenarioContext& context) const {
  std::vector<ZombieSpawnData> zombies;
  std::vector<float> sizes;
  for (const Shared::NpcCombatReward::Enemy& enemy : result.NPCs) {
    zombies.push_back(ChooseZombie(enemy, zombies.empty()));
    sizes.push_back(zombies.back().Look->Size);
  }

  const LandingCombatSettings& settings = *context.Scene.CombatSettings;
  const std::vector<float> standAngles = settings.StandAngles(sizes);
  TileView& tile = *context.CurrentTile;
  const Vector3 ahead = tile.Rotation() * PathMovementHelper::Forward * settings.StandRadius;
  CombatSetup::Team team;
  for (std::size_t i = 0; i < zombies.size(); ++i) {
    const Shared::NpcCombatReward::Enemy& enemy = result.NPCs[i];
    const auto [look, isFirstShown] = zombies[i];
    // It hides its own figure until it appears.
    const auto rented = _pools.Rent<EnemyCommonMono>(look->Template, true);
    tile.AddRentEnemy(rented);
    const std::string audioKey = _looks.GetNpcAudioKey(enemy.Npc.Id);
    if (const auto* sounds = _factory.Audio.References.ZombieVariantAudioDescriptions.TryGet(audioKey)) {
      rented.Component->InitAudio(*sounds);
    }
    const float distance = context.Scene.CharacterAnimationParameters->DistanceRate *
                           static_cast<float>(result.CombatConfiguration.EnemyTeam.at(i).Position);
    const bool walksIn = isFirstShown && !enemy.IsBoss;
    rented.Component->Init({.TargetTransform = &tile.GetTransform(),
                            .AudioManager = &_factory.Audio,
                            .NavigationSystem = &_factory.Navigation,
                            .DistanceSpawn = distance,
                            .IsFirstShowing = isFirstShown,
                            .IsBoss = enemy.IsBoss,
                            .SpawnAngle = settings.SpawnAngleOf(i, zombies.size(), isFirstShown),
                            // In the middle of the road, where no bush or signpost hides it.
                            .WayIn = walksIn ? _views.GetWayTo(tile, distance, distance * 2) : std::vector<Vector3>()});
    team.push_back({.Id = enemy.Npc.Id,
                    .Character = rented.Component,
                    .Result = result.CombatResult.EnemyCharacterResults.at(i),
                    .DeathAwardResult = context.Share(*result.DeathRewardResults().at(i)),
                    .CharacterType = enemy.IsBoss ? CharacterType::Boss : CharacterType::Default,
                    .IsFirstShowing = isFirstShown,
                    .Name = look->NameKey,
                    .PositionShift = Engine::Rotation::AboutAxis({0, 1, 0}, standAngles[i]) * ahead,
                    .Power = enemy.Npc.Power->GetLong(_user)});
  }
  return team;
}

}  // namespace Zendrik::Game
