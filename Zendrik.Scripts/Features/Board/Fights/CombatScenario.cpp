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

class CombatScenario : public Scenario {
 public:
  CombatScenario(const ScenarioFactory& game, CombatSetup setup)
      : Scenario(true), _game(game), _fight(std::move(setup)) {}

  void Start() override {
    // An enemy that is introduced brings the widget with it.
    if (!IsBossFight() && std::ranges::none_of(_fight.SecondTeam, &Fighter::IsFirstShowing)) ShowPowerWidget();
  }

  bool EvaluateTick() override {
    if (_isDestroyed) return true;
    if (!_firstZombieScenario.IsComplete()) {
      _firstZombieScenario.EvaluateTick();
      return false;
    }
    const float next = _currentTime + Engine::Time::Delta();
    if (_fight.Board || !(IsLate(_fight.FirstTeam, next) || IsLate(_fight.SecondTeam, next))) _currentTime = next;
    const bool isFirstDone = Evaluate(_fight.FirstTeam, _fight.SecondTeam);
    const bool isSecondDone = Evaluate(_fight.SecondTeam, _fight.FirstTeam);
    if (!isFirstDone || !isSecondDone || !_firstZombieScenario.IsComplete()) return false;
    End();
    return true;
  }

  // To the blow that decides it.
  void SpeedUp() override {
    _currentTime = std::max(_currentTime, _fight.Parameters.TimeRate * static_cast<float>(DecidingTick()));
    _isSpeedUpped = true;
  }

  void ForceDestroy() override {
    _isDestroyed = true;
    // First, as it also brings back the player's bar, which goes with the screen.
    if (!_firstZombieScenario.IsComplete()) _game.Hud.ShowHidden();
    _fight.Screen.HideView(false);
    if (_enemyDeathScenario) _enemyDeathScenario->ForceDestroy();
    _firstZombieScenario.ForceDestroy();
  }

 private:
  using Event = Shared::CombatEvent;
  using Fighter = ScenariosCharacterData;
  using Team = CombatSetup::Team;

  bool IsBossFight() const { return !_fight.SecondTeam.empty() && _fight.SecondTeam.front().IsBoss(); }
  float TickAt(float time) const { return time / _fight.Parameters.TimeRate; }

  bool IsLate(const Team& team, float time) const {
    return std::ranges::any_of(team, [&](const Fighter& fighter) {
      const Event* const next = fighter.NextEvent();
      return next && fighter.Character->IsCurrentProcess() && TickAt(time) > static_cast<float>(next->Tick);
    });
  }

  // Whether all have played their parts. One who lives need not have finished the last.
  bool Evaluate(Team& team, Team& opponents) {
    bool isDone = true;
    for (Fighter& fighter : team) {
      const Event* const next = fighter.NextEvent();
      if (next || (fighter.IsDied && fighter.Character->IsCurrentProcess())) isDone = false;
      if (!next || static_cast<float>(next->Tick) > TickAt(_currentTime)) continue;
      ++fighter.NextEventIndex;
      std::visit([&](const auto& event) { Play(event, fighter, opponents); }, next->What);
      // Whoever is introduced has the stage alone, also where the fight is sped up and all are due.
      if (!_firstZombieScenario.IsComplete()) return false;
    }
    return isDone;
  }

  void End() {
    for (const Team* team : {&_fight.FirstTeam, &_fight.SecondTeam}) {
      for (const Fighter& fighter : *team) {
        if (!fighter.IsDied) fighter.Character->Idle();
      }
    }
    if (_fight.PowerWidget && std::ranges::none_of(_fight.FirstTeam, &Fighter::IsDied)) _fight.PowerWidget->Hide();
  }

  static const Event* DeathOf(const Fighter& fighter) {
    const std::vector<Event>& events = fighter.Result.Events;
    return !events.empty() && events.back().As<Event::Died>() ? &events.back() : nullptr;
  }

  std::int64_t DecidingTick() const {
    if (!std::ranges::all_of(_fight.FirstTeam, &Fighter::IsPlayer)) {
      throw Framework::InvalidOperationError("First team must be player team");
    }
    for (const Fighter& player : _fight.FirstTeam) {
      const Event* const death = DeathOf(player);
      if (!death) continue;
      const Fighter& killer = _fight.SecondTeam.at(death->As<Event::Died>()->KillerIndex);
      for (const Event& event : std::views::reverse(killer.Result.Events)) {
        if (event.As<Event::Attack>()) return event.Tick;
      }
      throw Framework::InvalidOperationError("No enemy dealing damage to player at player death tick");
    }
    std::int64_t lastDeath = 0;
    for (const Fighter& enemy : _fight.SecondTeam) {
      if (const Event* death = DeathOf(enemy)) lastDeath = std::max(lastDeath, death->Tick);
    }
    return lastDeath;
  }

  void Play(Event::Spawn, Fighter& fighter, Team&) {
    fighter.Character->SetActive(true, &_game.Audio, &_game.Navigation);
    if (fighter.IsPlayer()) return;
    if (_fight.Board && fighter.IsFirstShowing) {
      Introduce(fighter);
    } else {
      CreateHealthBar(fighter);
    }
  }

  void Play(Event::PrepareWeapon, Fighter& fighter, Team&) { fighter.Character->PrepareWeapon(); }
  void Play(Event::Greet, Fighter& fighter, Team&) { fighter.Character->Greet(); }

  void Play(const Event::Move& move, Fighter& fighter, Team&) {
    const Vector3 away = fighter.Character->GetPosition() - (_fight.Center + fighter.PositionShift * 2);
    const Vector3 direction = Length(away) > 0 ? Normalized(away) : Vector3{0, 0, 1};
    const float distance = _fight.Parameters.DistanceRate * static_cast<float>(move.DistanceReached);
    fighter.Character->Move(_game.Navigation, _fight.Center + fighter.PositionShift + direction * distance,
                            _isSpeedUpped ? 0 : _fight.Parameters.TimeRate * static_cast<float>(move.Duration));
  }

  void Play(const Event::Attack& attack, Fighter& fighter, Team& opponents) {
    fighter.Character->Attack(*opponents.at(attack.TargetIndex).Character, _isSpeedUpped && fighter.IsPlayer(),
                              &_game.Audio);
  }

  void Play(const Event::DealDamage& hit, Fighter& fighter, Team& opponents) {
    const Fighter& target = opponents.at(hit.TargetIndex);
    if (const std::int64_t damage = hit.HealthWas - hit.HealthNew; damage > 0) {
      target.Character->GetHit(fighter.Character->GetPosition(), damage, hit.HealthNew);
      fighter.Character->SpawnDamageNumbers(target.Character->GetPosition() + target.Character->HitPoint(), damage);
    }
    if (!target.IsPlayer() && hit.HealthNew != -1) {
      _fight.Screen.ModifyHealth(*target.Character, hit.HealthNew, target.Result.CharacterData->HealthMax.Value());
    }
    if (_fight.Board && fighter.IsPlayer()) {
      _fight.Board->PlayAnimation(_fight.Board->CameraAnimationParameters->Event.ShootShake);
    }
  }

  void Play(const Event::Died& death, Fighter& fighter, Team& opponents) {
    fighter.IsDied = true;
    if (_fight.Board && _fight.Board->IsPveInProgress) _fight.Board->LastPveDiedCharacter = fighter.Character;
    fighter.Character->Death(opponents.at(death.KillerIndex).Character.Get(), fighter.DeathAwardResult, &_game.Audio,
                             Engine::Camera::Main());
    if (!fighter.DeathAwardResult || !_fight.ShowDeathAward) return;
    // Once it is set off, what it shows goes on by itself.
    _enemyDeathScenario = _fight.ShowDeathAward(*fighter.DeathAwardResult);
    if (!_enemyDeathScenario) return;
    _enemyDeathScenario->Start();
    if (_enemyDeathScenario->EvaluateTick()) _enemyDeathScenario = nullptr;
  }

  void Introduce(const Fighter& zombie) {
    const Ref<FirstShowingCombatScenario> show =
        IsBossFight() ? _fight.Board->BossFirstCombatAnimation : _fight.Board->ZombieFirstCombatAnimation;
    _firstZombieScenario.Enqueue<ActionScenario>([this, &zombie, show] { StartIntroduction(zombie, *show); }, true);
    _firstZombieScenario.Enqueue<WaitTimeScenario>(show->TotalTimeMoveToTarget(), true);
    _firstZombieScenario.Enqueue<ActionScenario>([this, &zombie] { FinishIntroduction(zombie); }, true);
  }

  void StartIntroduction(const Fighter& zombie, FirstShowingCombatScenario& show) {
    _game.Hud.HideViews(Views::ZombiePreview);
    _fight.Screen.ShowZombieName(zombie.Name);
    _fight.Screen.SetBossFlag(zombie.IsBoss());
    show.PlayMove(*zombie.Character, _fight.Screen.TweenAnimations());
    _game.Feedback.GlobalWidgetsFlag.AddUniqueFlag(_lockFlag);
    _fight.Board->CameraSwayMono->LockFlag.AddUniqueFlag(_lockFlag);
  }

  void FinishIntroduction(const Fighter& zombie) {
    ShowPowerWidget();
    _game.Hud.ShowHidden();
    _fight.Screen.HideZombieName();
    CreateHealthBar(zombie);
    _game.Feedback.GlobalWidgetsFlag.RemoveFlag(_lockFlag);
    _fight.Board->CameraSwayMono->LockFlag.RemoveFlag(_lockFlag);
  }

  void ShowPowerWidget() const {
    if (!_fight.PowerWidget || _fight.SecondTeam.empty()) return;
    _fight.PowerWidget->Show(_fight.SecondTeam.front().Power, IsBossFight(),
                             static_cast<int>(_fight.SecondTeam.size()));
  }

  void CreateHealthBar(const Fighter& enemy) const {
    const Shared::CombatCharacterData& values = *enemy.Result.CharacterData;
    const Vector3* const offset = _game.HpBarOffsets.HpBarOffsets.Find(enemy.Id);
    _fight.Screen.CreatePveHealthBar(*enemy.Character, enemy.IsBoss(), enemy.Power, offset ? *offset : Vector3{});
    _fight.Screen.SetHealth(*enemy.Character, values.Health.Value(), values.HealthMax.Value());
    if (!_game.Logger.IsActiveDebugInfo()) return;
    _game.Logger.LogCanvas(
        fmt::format("{}\nDamage: {}\nHealth: {}", enemy.Id, values.Weapon.Damage.Value(), values.Health.Value()),
        {.ObjectLinked = enemy.Character->LandingObjectTransform(),
         .PositionOffset = {-0.6f, 1.8f, 0},
         .TextSize = 24,
         .Alignment = Engine::Alignment::TopLeft,
         .CanDispose = [character = enemy.Character] {
           return !character || !character->IsCurrentProcess() || !character->LandingObjectTransform().IsActive();
         }});
  }

  const ScenarioFactory& _game;
  CombatSetup _fight;
  float _currentTime = 0;
  bool _isSpeedUpped = false, _isDestroyed = false;
  SequenceScenario _firstZombieScenario;
  ScenarioPtr _enemyDeathScenario;
  Shared::ConstFlag _lockFlag{true};
};

}  // namespace

ScenarioPtr ScenarioFactory::CreateCombatScenario(CombatSetup setup) const {
  return std::make_shared<CombatScenario>(*this, std::move(setup));
}

}  // namespace Zendrik::Game
