#include "Orvane.Local.Shared/Combats/CombatProcessor.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Combats/CombatCharacterData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"

namespace Zendrik::Shared {
namespace {

constexpr std::int64_t PrepareWeaponTicks = 5;
constexpr std::int64_t GreetTicks = 35;
constexpr std::int64_t LatestFirstSpawn = 2;
constexpr double SecondsPerTick = 0.02;

struct Character {
  enum class Action { None, Spawn, Prepare, Move, Attack };

  int Index;  // in its team
  const CombatCharacterData& Data;
  CharacterResult& Result;
  std::int64_t Position;
  std::int64_t SpawnTick;  // when it appears
  PreparationType Preparation;
  std::int64_t Cooldown = 0;  // it can't attack while this is above 0
  bool IsActive = false;      // it has appeared
  int KillerIndex = 0;

  Action CurrentAction = Action::None;
  std::int64_t ActionStart = 0;
  std::int64_t MoveVector = 0;  // how far the current Move goes; negative to the left
  Character* Target = nullptr;  // of the current Attack

  std::int64_t Health() const { return std::max<std::int64_t>(0, Data.Health.Value() - Result.LostHealth); }
  std::int64_t DistanceTo(const Character& other) const { return std::abs(other.Position - Position); }
  void Begin(Action action, std::int64_t tick) {
    CurrentAction = action;
    ActionStart = tick;
  }
  void TakeDamage(std::int64_t damage, int attackerIndex) {
    Result.LostHealth += damage;
    if (Result.IsDied()) KillerIndex = attackerIndex;
  }
  void AddEvent(std::int64_t tick, decltype(CombatEvent::What) what) { Result.Events.push_back({tick, what}); }
};

// One of the two sides of a fight. In each tick, every character first decides what to do (Decide), and then does a
// part of it (Act). Most actions take several ticks.
class Team {
 public:
  // What the characters do is written to `results`.
  Team(const std::vector<CharacterPlacement>& placements, std::vector<CharacterResult>& results) {
    // Pointers to the elements of both lists are kept, so the lists must not grow any more.
    results.reserve(placements.size());
    _characters.reserve(placements.size());
    for (const auto& [data, position, spawnTick] : placements) {
      CharacterResult& result = results.emplace_back(data);
      _characters.push_back({.Index = static_cast<int>(_characters.size()),
                             .Data = *data,
                             .Result = result,
                             .Position = position,
                             .SpawnTick = spawnTick,
                             .Preparation = data->PreparationType()});
      _fighting.push_back(&_characters.back());
    }
  }

  bool IsEmpty() const { return _fighting.empty(); }

  // If nobody of this team is on the field, its next members appear earlier, so that the enemies needn't wait for them.
  // The first of them gets a SpawnTick of 2 at most. Later in the fight, this means that it appears at once.
  void ShiftSpawns() {
    if (std::ranges::any_of(_fighting, &Character::IsActive)) return;
    const std::int64_t first = std::ranges::min(_fighting, {}, &Character::SpawnTick)->SpawnTick;
    const std::int64_t shift = std::max<std::int64_t>(0, first - LatestFirstSpawn);
    for (Character* character : _fighting) character->SpawnTick -= shift;
  }

  // Lets every character that is doing nothing begin something. Act goes on with it, still in the same tick. A
  // character that spawns is active after that.
  void Decide(const Team& enemies, std::int64_t tick) {
    for (Character* character : _fighting) {
      --character->Cooldown;  // after an attack, the weapon gets ready again tick by tick
      const bool isBusy = character->CurrentAction != Character::Action::None;
      if (!character->IsActive) {
        if (tick >= character->SpawnTick) character->Begin(Character::Action::Spawn, tick);
      } else if (isBusy) {
        continue;  // with what it is doing already
      } else if (character->Preparation != PreparationType::None) {
        character->Begin(Character::Action::Prepare, tick);
      } else {
        Engage(*character, enemies, tick);
      }
    }
  }

  // Those who have been killed earlier in this tick still act, and may kill somebody themselves.
  void Act(RandomData& random, std::int64_t tick) {
    for (Character* character : _fighting) {
      const bool isDone = TryExecute(*character, random, tick);
      if (isDone) character->CurrentAction = Character::Action::None;
    }
  }

  void RemoveDead(std::int64_t tick) {
    std::erase_if(_fighting, [tick](Character* character) {
      const bool isDead = character->Result.IsDied();
      if (isDead) character->AddEvent(tick, CombatEvent::Died{character->KillerIndex});
      return isDead;
    });
  }

 private:
  // Attacks the first enemy within the range of the weapon, or else goes towards the nearest.
  static void Engage(Character& character, const Team& enemies, std::int64_t tick) {
    const std::int64_t range = character.Data.Weapon.Range.Value();
    const Character* nearest = nullptr;
    for (Character* enemy : enemies._fighting) {
      if (!enemy->IsActive) continue;
      const std::int64_t distance = character.DistanceTo(*enemy);
      if (distance <= range) return TryBeginAttack(character, *enemy, tick);
      if (!nearest || distance < character.DistanceTo(*nearest)) nearest = enemy;
    }
    if (nearest) TryBeginMove(character, *nearest, tick);
  }

  static void TryBeginAttack(Character& character, Character& enemy, std::int64_t tick) {
    if (character.Cooldown > 0) return;
    character.Target = &enemy;
    character.Begin(Character::Action::Attack, tick);
  }

  // Engage only calls this if no enemy is within the range of the weapon. The character goes no further than necessary
  // to reach this one.
  static void TryBeginMove(Character& character, const Character& enemy, std::int64_t tick) {
    const std::int64_t speed = character.Data.MoveSpeed.Value();
    if (speed < 1) return;  // the player doesn't move, but waits for the enemies

    const std::int64_t distanceToRange = character.DistanceTo(enemy) - character.Data.Weapon.Range.Value();
    // 1 if the enemy is to the right, and -1 if it is to the left.
    const int direction = (enemy.Position > character.Position) - (enemy.Position < character.Position);
    character.MoveVector = direction * std::min(distanceToRange, speed);
    character.Begin(Character::Action::Move, tick);
  }

  // Goes on with the current action for one tick. Returns whether it is done.
  static bool TryExecute(Character& character, RandomData& random, std::int64_t tick) {
    switch (character.CurrentAction) {
      case Character::Action::None:
        return true;
      case Character::Action::Spawn:
        character.AddEvent(tick, CombatEvent::Spawn{});
        character.IsActive = true;
        return true;
      case Character::Action::Prepare:
        return TryPrepare(character, tick);
      case Character::Action::Move:
        Move(character, tick);
        return true;
      case Character::Action::Attack:
        return TryAttack(character, random, tick);
    }
  }

  // Before its first attack, a character greets or gets its weapon ready. Returns whether it is done with that.
  static bool TryPrepare(Character& character, std::int64_t tick) {
    const bool greets = character.Preparation == PreparationType::Greet;
    const bool isBeginning = tick == character.ActionStart;
    if (isBeginning && greets) character.AddEvent(tick, CombatEvent::Greet{});
    if (isBeginning && !greets) character.AddEvent(tick, CombatEvent::PrepareWeapon{});

    const std::int64_t duration = greets ? GreetTicks : PrepareWeaponTicks;
    if (tick < character.ActionStart + duration) return false;
    character.Preparation = PreparationType::None;
    return true;
  }

  // Several steps in a row are stored as a single event.
  static void Move(Character& character, std::int64_t tick) {
    character.Position += character.MoveVector;
    CombatEvent& lastEvent = character.Result.Events.back();  // there is one: the character has appeared
    if (auto* const walk = std::get_if<CombatEvent::Move>(&lastEvent.What)) {
      walk->DistanceReached = character.Position;
      ++walk->Duration;
    } else {
      character.AddEvent(tick, CombatEvent::Move{.DistanceReached = character.Position, .Duration = 1});
    }
  }

  // An attack takes some ticks, and hits the target in the last one. Returns whether it is done.
  static bool TryAttack(Character& attacker, RandomData& random, std::int64_t tick) {
    Character& target = *attacker.Target;
    const WeaponData& weapon = attacker.Data.Weapon;
    const bool isBeginning = tick == attacker.ActionStart;
    if (isBeginning) attacker.AddEvent(tick, CombatEvent::Attack{target.Index});
    if (tick < attacker.ActionStart + weapon.AttackDuration.Value()) return false;

    attacker.Cooldown = weapon.Cooldown.Value();
    if (target.Result.IsDied()) return true;  // somebody else has killed it in the meantime

    const std::int64_t spreadPercent = attacker.Data.DamageSpreadPercent.Value();
    const std::int64_t lessPercent = random.FromRange(-spreadPercent, spreadPercent);
    const std::int64_t healthBefore = target.Health();
    target.TakeDamage(DamageOfHit(weapon, lessPercent, target.Data.DamageReductionPercent.Value()), attacker.Index);
    attacker.AddEvent(tick, CombatEvent::DealDamage{
                                .TargetIndex = target.Index, .HealthWas = healthBefore, .HealthNew = target.Health()});
    return true;
  }

  // `lessPercent` was drawn at random: 10 makes the hit 10 % weaker, and -10 makes it 10 % stronger.
  static std::int64_t DamageOfHit(const WeaponData& weapon, std::int64_t lessPercent, std::int64_t reductionPercent) {
    const std::int64_t damage = weapon.Damage.Value();
    const double afterSpread = static_cast<double>(damage) - static_cast<double>(lessPercent * damage) / 100;
    const double afterDefence = afterSpread - afterSpread * static_cast<double>(reductionPercent) / 100;

    // The weapon's damage is given per second. So a hit does the damage for all the time from one attack to the next.
    const std::int64_t ticksPerAttack = weapon.Cooldown.Value() + weapon.AttackDuration.Value();
    const double seconds = static_cast<double>(ticksPerAttack) * SecondsPerTick;
    return Framework::ToInteger(afterDefence * weapon.AttackMultiplier.Value() * seconds);
  }

  std::vector<Character> _characters;  // also the dead ones, for somebody may still be attacking them
  std::vector<Character*> _fighting;   // without the dead ones
};

}  // namespace

CombatResult CombatProcessor::Calculate(const CombatConfiguration& configuration) {
  CombatResult result;
  Team allies(configuration.AllyTeam, result.AllyCharacterResults);
  Team enemies(configuration.EnemyTeam, result.EnemyCharacterResults);
  for (std::int64_t tick = 0; !allies.IsEmpty() && !enemies.IsEmpty(); ++tick) {
    if (tick == MaxTicks) {
      throw Framework::InvalidOperationError(
          fmt::format("Nobody has won combat '{}' after {} ticks", configuration.CombatRewardId, MaxTicks));
    }

    // If nobody of a team is on the field, its next members appear earlier.
    allies.ShiftSpawns();
    enemies.ShiftSpawns();
    // Both teams decide before either of them acts, so that none has an advantage.
    allies.Decide(enemies, tick);
    enemies.Decide(allies, tick);
    allies.Act(*configuration.Random, tick);
    enemies.Act(*configuration.Random, tick);
    // Those who were killed in this tick leave the fight in the next one.
    allies.RemoveDead(tick + 1);
    enemies.RemoveDead(tick + 1);
  }
  return result;
}

}  // namespace Zendrik::Shared
