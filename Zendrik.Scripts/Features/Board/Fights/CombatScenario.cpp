#include "Zendrik.Scripts/Features/Board/Fights/CombatScenario.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>

#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Zendrik.Scripts/Features/Board/Actors/Npcs.h"
#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"
#include "Zendrik.Scripts/Features/Board/Camera/FirstCombatShow.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/ZombiePowerWidget.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Session/Development/DebugLogger.h"

namespace Zendrik::Game {
namespace {

const Services<ScenarioFactory> services;

// CombatScenario.h describes how a fight is shown.
class CombatScenario : public Scenario {
 public:
  CombatScenario(const ScenarioFactory& game, CombatSetup setup)
      : Scenario(/*needWait=*/true), _game(game), _fight(std::move(setup)) {}

  // If the camera introduces an enemy first, FinishIntroduction shows the panel with the enemies' power after that.
  void Start() override {
    const bool hasIntroduction = IsBossFight() || std::ranges::any_of(_fight.SecondTeam, &Fighter::IsFirstShowing);
    if (!hasIntroduction) ShowPowerWidget();
  }

  // Called in each frame, until it returns true.
  bool EvaluateTick() override {
    if (_isDestroyed) return true;

    if (IsCameraIntroducingEnemy()) {
      _firstZombieScenario.EvaluateTick();
      return false;
    }

    AdvanceClock();
    const bool isFirstTeamDone = BeginNextEvents(_fight.FirstTeam, _fight.SecondTeam);
    const bool isSecondTeamDone = BeginNextEvents(_fight.SecondTeam, _fight.FirstTeam);
    const bool isOver = isFirstTeamDone && isSecondTeamDone;
    if (isOver) End();
    return isOver;
  }

  // Called when the player skips the animations.
  void SpeedUp() override {
    const float decidingTime = _fight.Parameters.TimeRate * static_cast<float>(DecidingTick());
    _currentTime = std::max(_currentTime, decidingTime);
    _isSpeedUpped = true;
  }

  // Called if the fight is cut short, because the board is unloaded.
  void ForceDestroy() override {
    _isDestroyed = true;
    // While the camera introduces an enemy, the HUD is hidden. ShowHidden also shows the player's health bar, so
    // HideView has to come after it, and hide this bar.
    if (IsCameraIntroducingEnemy()) _game.Hud.ShowHidden();
    _fight.Screen.HideView(/*useAnimation=*/false);
    if (_enemyDeathScenario) _enemyDeathScenario->ForceDestroy();
    _firstZombieScenario.ForceDestroy();
  }

 private:
  using Event = Shared::CombatEvent;
  using Fighter = ScenariosCharacterData;
  using Team = CombatSetup::Team;

  bool IsBossFight() const { return !_fight.SecondTeam.empty() && _fight.SecondTeam.front().IsBoss(); }
  bool IsCameraIntroducingEnemy() const { return !_firstZombieScenario.IsComplete(); }

  float TickAt(float seconds) const { return seconds / _fight.Parameters.TimeRate; }

  // In a fight between two players, the clock waits until both have finished what they are doing.
  void AdvanceClock() {
    const float next = _currentTime + Engine::Time::Delta();
    const bool mustWait = !_fight.Board && (IsLate(_fight.FirstTeam, next) || IsLate(_fight.SecondTeam, next));
    if (!mustWait) _currentTime = next;
  }

  // A fighter is late if it should begin its next event by this time, but is still busy, for example with an attack.
  bool IsLate(const Team& team, float time) const {
    return std::ranges::any_of(team, [&](const Fighter& fighter) {
      const Event* const next = fighter.NextEvent();
      return next && fighter.Character->IsCurrentProcess() && TickAt(time) > static_cast<float>(next->Tick);
    });
  }

  // The rules have given each fighter a list of events, such as its entrance and its attacks. Begins those that are due
  // now. Returns true if the team has nothing left to do.
  bool BeginNextEvents(Team& team, Team& opponents) {
    bool isTeamDone = true;
    for (Fighter& fighter : team) {
      if (!IsDone(fighter)) isTeamDone = false;
      if (!IsNextEventDue(fighter)) continue;
      BeginNextEvent(fighter, opponents);
      if (IsCameraIntroducingEnemy()) return false;  // all other events have to wait now
    }
    return isTeamDone;
  }

  static bool IsDone(const Fighter& fighter) {
    const bool isStillFalling = fighter.IsDied && fighter.Character->IsCurrentProcess();
    return !fighter.NextEvent() && !isStillFalling;
  }

  // The rules have decided the whole fight beforehand, and have given each event its time (Tick).
  bool IsNextEventDue(const Fighter& fighter) const {
    const Event* const next = fighter.NextEvent();
    return next && static_cast<float>(next->Tick) <= TickAt(_currentTime);
  }

  void BeginNextEvent(Fighter& fighter, Team& opponents) {
    const Event& next = *fighter.NextEvent();
    ++fighter.NextEventIndex;
    std::visit([&](const auto& event) { Play(event, fighter, opponents); }, next.What);
  }

  void End() {
    for (const Team* team : {&_fight.FirstTeam, &_fight.SecondTeam}) {
      for (const Fighter& fighter : *team) {
        if (!fighter.IsDied) fighter.Character->Idle();
      }
    }

    // The player is the only fighter of FirstTeam, so the fight is lost if anybody in this team has died.
    const bool hasWon = std::ranges::none_of(_fight.FirstTeam, &Fighter::IsDied);
    if (_fight.PowerWidget && hasWon) _fight.PowerWidget->Hide();  // after a lost fight, Revival hides the panel
  }

  static const Event* DeathOf(const Fighter& fighter) {
    const std::vector<Event>& events = fighter.Result.Events;
    const bool dies = !events.empty() && events.back().As<Event::Died>();
    return dies ? &events.back() : nullptr;
  }

  // Returns to which tick of the fight SpeedUp jumps when the player skips the fight.
  std::int64_t DecidingTick() const {
    if (!std::ranges::all_of(_fight.FirstTeam, &Fighter::IsPlayer)) {
      throw Framework::InvalidOperationError("First team must be player team");
    }

    // If the player dies, SpeedUp jumps to the killer's last attack, so that the player still sees it.
    for (const Fighter& player : _fight.FirstTeam) {
      const Event* const death = DeathOf(player);
      if (death) return LastAttackOf(_fight.SecondTeam.at(death->As<Event::Died>()->KillerIndex));
    }

    std::int64_t lastDeath = 0;
    for (const Fighter& enemy : _fight.SecondTeam) {
      const Event* const death = DeathOf(enemy);
      if (death) lastDeath = std::max(lastDeath, death->Tick);
    }
    return lastDeath;
  }

  static std::int64_t LastAttackOf(const Fighter& killer) {
    for (const Event& event : std::views::reverse(killer.Result.Events)) {
      if (event.As<Event::Attack>()) return event.Tick;
    }
    throw Framework::InvalidOperationError("No enemy dealing damage to player at player death tick");
  }

  // Lets the fighter appear.
  void Play(Event::Spawn, Fighter& fighter, Team&) {
    fighter.Character->SetActive(true, &_game.Audio, &_game.Navigation);
    if (fighter.IsPlayer()) return;  // the player's own health bar is shown together with the screen

    // If the camera introduces the enemy, the enemy gets its health bar after that. In a fight between two players,
    // Board is null.
    if (_fight.Board && fighter.IsFirstShowing) {
      Introduce(fighter);
    } else {
      CreateHealthBar(fighter);
    }
  }

  void Play(Event::PrepareWeapon, Fighter& fighter, Team&) { fighter.Character->PrepareWeapon(); }
  void Play(Event::Greet, Fighter& fighter, Team&) { fighter.Character->Greet(); }

  // The fighter walks towards its own place in the fight, and stops at the distance DistanceReached from it.
  void Play(const Event::Move& move, Fighter& fighter, Team&) {
    const Vector3 place = _fight.Center + fighter.PositionShift;
    const float distance = _fight.Parameters.DistanceRate * static_cast<float>(move.DistanceReached);
    const Vector3 goal = place + DirectionTo(fighter) * distance;

    const float seconds = _isSpeedUpped ? 0 : _fight.Parameters.TimeRate * static_cast<float>(move.Duration);
    fighter.Character->Move(_game.Navigation, goal, seconds);
  }

  // A fighter who comes nearer stops at some distance from its place in the fight. Returns the direction from this
  // place to where it stops: roughly to where the fighter is now.
  Vector3 DirectionTo(const Fighter& fighter) const {
    // The enemies' places lie side by side. Seen from a point even farther to the side, the direction leads a little
    // towards the middle, so the enemies stop closer together.
    const Vector3 viewpoint = _fight.Center + fighter.PositionShift * 2;
    const Vector3 toFighter = fighter.Character->GetPosition() - viewpoint;
    return Length(toFighter) > 0 ? Normalized(toFighter) : Vector3{0, 0, 1};
  }

  // A separate event, DealDamage, tells whether the target is hit.
  void Play(const Event::Attack& attack, Fighter& fighter, Team& opponents) {
    const Fighter& target = opponents.at(attack.TargetIndex);
    const bool skipAnimation = _isSpeedUpped && fighter.IsPlayer();
    fighter.Character->Attack(*target.Character, skipAnimation, &_game.Audio);
  }

  void Play(const Event::DealDamage& hit, Fighter& fighter, Team& opponents) {
    const Fighter& target = opponents.at(hit.TargetIndex);
    const std::int64_t damage = hit.HealthWas - hit.HealthNew;
    if (damage > 0) {
      target.Character->GetHit(fighter.Character->GetPosition(), damage, hit.HealthNew);
      fighter.Character->SpawnDamageNumbers(target.Character->GetPosition() + target.Character->HitPoint(), damage);
    }
    if (!target.IsPlayer()) ShowHealthLeft(target, hit.HealthNew);  // the player's own bar changes by itself

    const bool isPlayerOnBoard = _fight.Board && fighter.IsPlayer();
    if (isPlayerOnBoard) _fight.Board->PlayAnimation(_fight.Board->CameraAnimationParameters->Event.ShootShake);
  }

  void ShowHealthLeft(const Fighter& enemy, std::int64_t health) const {
    const bool isKnown = health != -1;  // -1 means that the event doesn't say it
    if (isKnown) _fight.Screen.ModifyHealth(*enemy.Character, health, enemy.Result.CharacterData->HealthMax.Value());
  }

  void Play(const Event::Died& death, Fighter& fighter, Team& opponents) {
    fighter.IsDied = true;
    // Remember who has died last, because the award appears there (ChestScenarioGenerator).
    if (_fight.Board && _fight.Board->IsPveInProgress) _fight.Board->LastPveDiedCharacter = fighter.Character;

    // The fighter falls. It ignores the killer and the award: chests, which aren't fighters, have the same function,
    // and give the award when they open. For a fighter, ShowDeathAward shows it.
    const Fighter& killer = opponents.at(death.KillerIndex);
    fighter.Character->Death(killer.Character.Get(), fighter.DeathAwardResult, &_game.Audio, Engine::Camera::Main());
    if (fighter.DeathAwardResult && _fight.ShowDeathAward) ShowDeathAward(*fighter.DeathAwardResult);
  }

  // Lets the award for a dead enemy appear, while the fight goes on.
  void ShowDeathAward(const Shared::IAwardResult& award) {
    _enemyDeathScenario = _fight.ShowDeathAward(award);
    if (!_enemyDeathScenario) return;  // this enemy leaves nothing behind

    // Only the first frame of the scenario is played. It starts the animation of the award, which then goes on by
    // itself.
    _enemyDeathScenario->Start();
    const bool isFinished = _enemyDeathScenario->EvaluateTick();
    if (isFinished) _enemyDeathScenario = nullptr;  // otherwise, keep it, so that ForceDestroy can end it
  }

  // Lets the camera fly to a boss or an enemy that looks new. The fight waits for that (EvaluateTick).
  void Introduce(const Fighter& enemy) {
    const Ref<FirstShowingCombatScenario> show =
        IsBossFight() ? _fight.Board->BossFirstCombatAnimation : _fight.Board->ZombieFirstCombatAnimation;
    _firstZombieScenario.Enqueue<ActionScenario>([this, &enemy, show] { StartIntroduction(enemy, *show); },
                                                 /*needWait=*/true);
    _firstZombieScenario.Enqueue<WaitTimeScenario>(show->TotalTimeMoveToTarget(), /*needWait=*/true);
    _firstZombieScenario.Enqueue<ActionScenario>([this, &enemy] { FinishIntroduction(enemy); }, /*needWait=*/true);
  }

  void StartIntroduction(const Fighter& enemy, FirstShowingCombatScenario& show) {
    constexpr Views WholeHud = Views::ZombiePreview;  // this value stands for all parts of the HUD
    _game.Hud.HideViews(WholeHud);
    _fight.Screen.ShowZombieName(enemy.Name);
    _fight.Screen.SetBossFlag(enemy.IsBoss());
    show.PlayMove(*enemy.Character, _fight.Screen.TweenAnimations());  // the camera flies to the enemy

    // Until the introduction is over, no small panels appear, and the player can't turn the camera.
    _game.Feedback.GlobalWidgetsFlag.AddUniqueFlag(_lockFlag);
    _fight.Board->CameraSwayMono->LockFlag.AddUniqueFlag(_lockFlag);
  }

  void FinishIntroduction(const Fighter& enemy) {
    ShowPowerWidget();
    _game.Hud.ShowHidden();
    _fight.Screen.HideZombieName();
    CreateHealthBar(enemy);
    // From now on, small panels can appear again, and the player can turn the camera.
    _game.Feedback.GlobalWidgetsFlag.RemoveFlag(_lockFlag);
    _fight.Board->CameraSwayMono->LockFlag.RemoveFlag(_lockFlag);
  }

  void ShowPowerWidget() const {
    if (!_fight.PowerWidget || _fight.SecondTeam.empty()) return;
    const std::int64_t power = _fight.SecondTeam.front().Power;
    _fight.PowerWidget->Show(power, IsBossFight(), static_cast<int>(_fight.SecondTeam.size()));
  }

  void CreateHealthBar(const Fighter& enemy) const {
    const Shared::CombatCharacterData& values = *enemy.Result.CharacterData;
    const Vector3* const offset = _game.HpBarOffsets.HpBarOffsets.Find(enemy.Id);  // null for most kinds of enemy
    _fight.Screen.CreatePveHealthBar(*enemy.Character, enemy.IsBoss(), enemy.Power, offset ? *offset : Vector3{});
    _fight.Screen.SetHealth(*enemy.Character, values.Health.Value(), values.HealthMax.Value());
    if (_game.Logger.IsActiveDebugInfo()) ShowDebugInfo(enemy);
  }

  void ShowDebugInfo(const Fighter& enemy) const {
    const Shared::CombatCharacterData& values = *enemy.Result.CharacterData;
    // IsCurrentProcess returns false when the enemy has died.
    const auto isGone = [character = enemy.Character] {
      return !character || !character->IsCurrentProcess() || !character->LandingObjectTransform().IsActive();
    };
    _game.Logger.LogCanvas(
        fmt::format("{}\nDamage: {}\nHealth: {}", enemy.Id, values.Weapon.Damage.Value(), values.Health.Value()),
        {.ObjectLinked = enemy.Character->LandingObjectTransform(),
         .PositionOffset = {-0.6f, 1.8f, 0},
         .TextSize = 24,
         .Alignment = Engine::Alignment::TopLeft,
         .CanDispose = isGone});
  }

  const ScenarioFactory& _game;
  CombatSetup _fight;
  float _currentTime = 0;  // the fight's clock, in seconds
  bool _isSpeedUpped = false, _isDestroyed = false;
  SequenceScenario _firstZombieScenario;  // introduces an enemy; complete when nobody is being introduced
  ScenarioPtr _enemyDeathScenario;
  Shared::ConstFlag _lockFlag{true};
};

}  // namespace

ScenarioPtr ScenarioFactory::CreateCombatScenario(CombatSetup setup) const {
  return std::make_shared<CombatScenario>(*this, std::move(setup));
}

}  // namespace Zendrik::Game
