#include "Zendrik.Scripts/Features/Board/Fights/CombatScenarioGenerator.h"

#include <algorithm>

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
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

// Returns the scenario of a whole fight, which the rules have already decided (`result`).
AwardScenario CombatScenarioGenerator::Generate(const Shared::NpcCombatReward::Result& result,
                                                const StepScenarioContext& context) const {
  // The character is still walking to the tile. Meanwhile, the camera moves to its place, and SetUp places the zombies.
  // They stay invisible until the scenario `fight` lets them appear.
  PathSceneRoot& scene = context.Scene;
  _clientData.IsInCombat.SetValue(true);
  scene.PlayAnimation(scene.CameraAnimationParameters->Event.StartCombat);
  const ScenarioPtr showScreen = BeginLoadingScreen();
  const ScenarioPtr fight = _factory.CreateCombatScenario(SetUp(result, context));

  // This sequence begins when the character has arrived.
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue<ActionScenario>([this, &scene, tile = context.CurrentTile] { Begin(scene, *tile); });
  sequence->Enqueue(showScreen);
  sequence->Enqueue(fight);
  sequence->Enqueue<ActionScenario>([this, &scene] { End(scene); }, /*needWait=*/true);

  // After a boss, BossFightScreenEntryService shows a screen with the reward, and then lets the player return to the
  // board.
  const bool isBossFight = std::ranges::any_of(result.NPCs, &Shared::NpcCombatReward::Enemy::IsBoss);
  const bool isLost = result.CombatResult.AllyCharacterResults.at(0).IsDied();
  if (!isBossFight) EnqueueReturnToBoard(*sequence, isLost);
  return {.Scenario = sequence, .Parallel = false};  // what else the tile gives is shown after the fight, not beside it
}

// At the end of a fight, a character who has died lies on the ground for a moment, and is revived. Then the fight's
// screen disappears.
void CombatScenarioGenerator::EnqueueReturnToBoard(SequenceScenario& sequence, bool isLost) const {
  constexpr float SecondsLyingDead = 1;
  if (isLost) {
    // The player can't roll until all scenarios with needWait have ended. The revival is one of them, so the player
    // can't roll during this pause before it either.
    sequence.Enqueue<WaitTimeScenario>(SecondsLyingDead, /*needWait=*/false);
    sequence.Enqueue<AwaitTaskScenario>(
        [this](CancellationToken token) { return _revival.Revive(/*keepsEffects=*/false, token); }, /*needWait=*/true);
  }
  sequence.Enqueue<ActionScenario>([this] { _screen.HideView(); }, /*needWait=*/true);
}

// Called when the board is unloaded, maybe in the middle of a fight.
void CombatScenarioGenerator::Dispose() const {
  if (_screen.ViewIsShowed().Value()) _screen.HideView(/*useAnimation=*/false);
  _clientData.IsInCombat.SetValue(false);
}

// The screen begins to load now, while the character still walks to the tile, and the scenario shows it later.
ScenarioPtr CombatScenarioGenerator::BeginLoadingScreen() const {
  const Awaiter<bool> load = _screen.CreateInstanceIfRequiredAsync();
  const auto tryShow = [this, load] {
    if (!load.IsCompleted()) return false;  // the scenario calls tryShow again in the next frame
    _screen.Init();
    _screen.ShowView();
    return true;
  };
  // needWait would keep the player from rolling, but the fight does this anyway.
  return std::make_shared<CustomScenario>(tryShow, /*needWait=*/false);
}

// Hides everything that would be in the way of the fight.
void CombatScenarioGenerator::Begin(PathSceneRoot& scene, TileView& tile) const {
  tile.TrySpawnVFX(TileStateType::StartCombat, _pools, /*activate=*/true);  // some tiles have an effect for fights
  scene.IsPveInProgress = true;
  scene.Character->CharacterAnimationMono().PreparingAttack();

  scene.HidePath();           // the dice numbers on the tiles ahead
  _selector.HideSelection();  // the mark on the tile to which the roll leads
  _views.Hide();              // the tiles that the player hasn't passed yet
}

// Shows again what Begin has hidden. Only the dice numbers come back by themselves (DiceIndexesUpdateController).
void CombatScenarioGenerator::End(PathSceneRoot& scene) const {
  scene.IsPveInProgress = false;
  _clientData.IsInCombat.SetValue(false);
  scene.PlayAnimation(scene.CameraAnimationParameters->Event.StopCombat);
  _selector.ShowSelection();  // the mark on the tile to which the roll leads
  _views.Show();              // the tiles that the player hasn't passed yet
}

CombatSetup CombatScenarioGenerator::SetUp(const Shared::NpcCombatReward::Result& result,
                                           const StepScenarioContext& context) const {
  PathSceneRoot& scene = context.Scene;
  const TileView& tile = *context.CurrentTile;

  // The zombies stand side by side in front of the player, on an arc. `Center` is the centre of this arc, and lies
  // behind the player.
  const Vector3 forward = tile.Rotation() * PathMovementHelper::Forward;
  return {.Center = tile.Position() - forward * scene.CombatSettings->StandRadius,
          .Parameters = *scene.CharacterAnimationParameters,
          .FirstTeam = {{.Character = scene.Character,
                         .Result = result.CombatResult.AllyCharacterResults.at(0),
                         .CharacterType = CharacterType::Player,
                         .Power = _user.GetStat("power").GetAmount()}},
          .SecondTeam = PlaceZombies(result, context),
          .Screen = _screen,
          .Board = scene,
          .PowerWidget = &_powerWidget,
          // This copies `context`, because the fight is still being shown when the original no longer exists.
          .ShowDeathAward = [context = context](const Shared::IAwardResult& award) mutable {
            return context.Generate(&award).Scenario;
          }};
}

auto CombatScenarioGenerator::ChooseZombie(const Shared::NpcCombatReward::Enemy& enemy, bool isFirst) const
    -> ZombieSpawnData {
  if (enemy.IsBoss) return ChooseBoss(enemy);

  // If possible, the first enemy gets a look that is new to the player, and the others get looks that the player knows.
  const int stage = _user.GetCurrentPath().Stage.Value();
  const NpcViewConfiguration* const look =
      _looks.GetRandomNpcViewConfiguration(enemy.Npc.Id, /*firstShowing=*/isFirst, stage);
  if (!look) throw Framework::InvalidOperationError("No look for the enemy " + enemy.Npc.Id);

  // The camera introduces the first enemy if its look is new to the player.
  ZombiesData& memory = _clientData.ZombiesData;
  const bool isNew = isFirst && memory.IsFirstZombie(look->Template);
  if (isNew) memory.AddShownZombie(look->Template);
  return {.Look = look, .FirstShown = isNew};
}

// If the player loses, the boss comes again and should look the same. So its look is saved, until
// BossFightScreenEntryService forgets it when the boss is killed.
auto CombatScenarioGenerator::ChooseBoss(const Shared::NpcCombatReward::Enemy& enemy) const -> ZombieSpawnData {
  ZombiesData& memory = _clientData.ZombiesData;
  const std::string& pathId = _user.CurrentPath().Path().Id();
  const std::string* const savedLook = memory.TryGetSavedBoss(pathId);  // null for a new boss
  const NpcViewConfiguration* const known = savedLook ? _looks.TryGetNpcViewConfiguration(*savedLook) : nullptr;
  if (known) return {.Look = known, .FirstShown = true};

  const int stage = _user.GetCurrentPath().Stage.Value();
  const NpcViewConfiguration* const look = _looks.GetRandomBossViewConfiguration(enemy.Npc.Id, stage);
  if (!look) throw Framework::InvalidOperationError("No look for the enemy " + enemy.Npc.Id);
  memory.SaveBoss(pathId, look->Template);
  return {.Look = look, .FirstShown = true};  // the camera introduces every boss
}

// Returns where each zombie should stand, as seen from the fight's centre: on an arc, with more room for larger ones.
std::vector<Vector3> CombatScenarioGenerator::StandPositions(const std::vector<ZombieSpawnData>& zombies,
                                                             const StepScenarioContext& context) {
  std::vector<float> sizes;
  for (const ZombieSpawnData& zombie : zombies) sizes.push_back(zombie.Look->Size);
  const LandingCombatSettings& settings = *context.Scene.CombatSettings;
  const Vector3 straightAhead = context.CurrentTile->Rotation() * PathMovementHelper::Forward * settings.StandRadius;

  std::vector<Vector3> positions;
  for (const float angle : settings.StandAngles(sizes)) {
    positions.push_back(Engine::Rotation::AboutAxis({0, 1, 0}, angle) * straightAhead);
  }
  return positions;
}

// Places the zombies on the board, still invisible, and returns what the fight has to know about them.
CombatSetup::Team CombatScenarioGenerator::PlaceZombies(const Shared::NpcCombatReward::Result& result,
                                                        const StepScenarioContext& context) const {
  std::vector<ZombieSpawnData> zombies;
  for (const Shared::NpcCombatReward::Enemy& enemy : result.NPCs) {
    const bool isFirst = zombies.empty();
    zombies.push_back(ChooseZombie(enemy, isFirst));
  }
  const std::vector<Vector3> standPositions = StandPositions(zombies, context);

  CombatSetup::Team team;
  for (std::size_t i = 0; i < zombies.size(); ++i) {
    const Shared::NpcCombatReward::Enemy& enemy = result.NPCs[i];
    const auto [look, isFirstShown] = zombies[i];  // isFirstShown: the camera introduces it to the player
    EnemyCommonMono& zombie = PlaceZombie(zombies[i], result, i, context);
    team.push_back({.Id = enemy.Npc.Id,
                    .Character = zombie,
                    .Result = result.CombatResult.EnemyCharacterResults.at(i),
                    .DeathAwardResult = context.Share(*result.DeathRewardResults().at(i)),  // keeps it in memory
                    .CharacterType = enemy.IsBoss ? CharacterType::Boss : CharacterType::Default,
                    .IsFirstShowing = isFirstShown,
                    .Name = look->NameKey,
                    .PositionShift = standPositions[i],  // seen from the centre of the fight
                    .Power = Shared::AmountToShow(*enemy.Npc.Power, _user)});
  }
  return team;
}

EnemyCommonMono& CombatScenarioGenerator::RentZombie(const NpcViewConfiguration& look, const std::string& npcId,
                                                     TileView& tile) const {
  // The object is active from now on, but the zombie stays invisible until the fight begins.
  const auto rented = _pools.Rent<EnemyCommonMono>(look.Template, /*activate=*/true);
  tile.AddRentEnemy(rented);  // the tile will give the zombie back to its pool

  const std::string audioKey = _looks.GetNpcAudioKey(npcId);
  const auto* const sounds = _factory.Audio.References.ZombieVariantAudioDescriptions.TryGet(audioKey);
  if (sounds) rented.Component->InitAudio(*sounds);
  return *rented.Component;
}

float CombatScenarioGenerator::SpawnDistance(const Shared::NpcCombatReward::Result& result, std::size_t index,
                                             const StepScenarioContext& context) {
  // The simulated fight says how far away the zombie begins, and DistanceRate converts this into the scene's units.
  const auto simulated = static_cast<float>(result.CombatConfiguration.EnemyTeam.at(index).Position);
  return context.Scene.CharacterAnimationParameters->DistanceRate * simulated;
}

EnemyCommonMono& CombatScenarioGenerator::PlaceZombie(const ZombieSpawnData& zombie,
                                                      const Shared::NpcCombatReward::Result& result, std::size_t index,
                                                      const StepScenarioContext& context) const {
  const Shared::NpcCombatReward::Enemy& enemy = result.NPCs[index];
  TileView& tile = *context.CurrentTile;
  EnemyCommonMono& object = RentZombie(*zombie.Look, enemy.Npc.Id, tile);

  const float distance = SpawnDistance(result, index, context);
  const float angle = context.Scene.CombatSettings->SpawnAngleOf(index, result.NPCs.size(), zombie.FirstShown);

  // A zombie that the camera introduces appears farther away, and walks in along the road, where no bush hides it.
  const bool walksIn = zombie.FirstShown && !enemy.IsBoss;
  std::vector<Vector3> wayIn;
  if (walksIn) wayIn = _views.GetWayTo(tile, /*nearest=*/distance, /*farthest=*/distance * 2);

  object.Init({.TargetTransform = &tile.GetTransform(),
               .AudioManager = &_factory.Audio,
               .NavigationSystem = &_factory.Navigation,
               .DistanceSpawn = distance,
               .IsFirstShowing = zombie.FirstShown,
               .IsBoss = enemy.IsBoss,
               .SpawnAngle = angle,
               .WayIn = std::move(wayIn)});
  return object;
}

}  // namespace Zendrik::Game
