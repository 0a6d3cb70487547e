#include "Orvane.Local.Shared/Combats/CombatProcessor.h"

#include <fmt/format.h>

#include <algorithm>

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

// A fighter while the combat lasts.
struct Character {
  enum class Action { None, Spawn, Prepare, Move, Attack };

  int Index;
  const CombatCharacterData& Data;
  CharacterResult& Result;
  std::int64_t Position;
  std::int64_t SpawnTick;
  PreparationType Preparation;
  std::int64_t Cooldown = 0;
  bool IsActive = false;
  int KillerIndex = 0;

  Action CurrentAction = Action::None;
  std::int64_t ActionStart = 0;
  std::int64_t MoveVector = 0;
  Character* Target = nullptr;

  std::int64_t Health() const { return std::max<std::int64_t>(0, Data.Health.Value() - Result.LostHealth); }
  void Begin(Action action, std::int64_t tick) {
    CurrentAction = action;
    ActionStart = tick;
  }
  void TakeDamage(std::int64_t damage, int attackerIndex) {
    Result.LostHealth += damage;
    if (Result.IsDied()) KillerIndex = attackerIndex;
  }
};

class Team {
 public:
  Team(const std::vector<CharacterPlacement>& placements, std::vector<CharacterResult>& results) {
    results.reserve(placements.size());
    _characters.reserve(placements.size());
    for (const auto& [data, position, spawnTick] : placements) {
      CharacterResult& result = results.emplace_back(data);
      const int index = static_cast<int>(_characters.size());
      _characters.push_back({index, *data, result, position, spawnTick, data->PreparationType()});
      _fighting.push_back(&_characters.back());
    }
  }

  bool IsEmpty() const { return _fighting.empty(); }

  // While nobody is on the field, the next one doesn't keep the other side waiting.
  void ShiftSpawns() {
    if (std::ranges::any_of(_fighting, &Character::IsActive)) return;
    const std::int64_t first = std::ranges::min(_fighting, {}, &Character::SpawnTick)->SpawnTick;
    const std::int64_t shift = std::max<std::int64_t>(0, first - LatestFirstSpawn);
    for (Character* character : _fighting) character->SpawnTick -= shift;
  }

  void Decide(const Team& enemies, std::int64_t tick) {
    for (Character* character : _fighting) {
      --character->Cooldown;
      if (!character->IsActive) {
        if (tick >= character->SpawnTick) character->Begin(Character::Action::Spawn, tick);
      } else if (character->CurrentAction != Character::Action::None) {
        continue;
      } else if (character->Preparation != PreparationType::None) {
        character->Begin(Character::Action::Prepare, tick);
      } else {
        Engage(*character, enemies, tick);
      }
    }
  }

  // Whoever died earlier in this tick still acts in it.
  void Act(RandomData& random, std::int64_t tick) {
    for (Character* character : _fighting) {
      if (TryExecute(*character, random, tick)) character->CurrentAction = Character::Action::None;
    }
  }

  void RemoveDead(std::int64_t tick) {
    std::erase_if(_fighting, [tick](Character* character) {
      if (!character->Result.IsDied()) return false;
      character->Result.Events.push_back({tick, CombatEvent::Died{character->KillerIndex}});
      return true;
    });
  }

 private:
  // Attacks the first enemy in range, or else closes in on the nearest.
  static void Engage(Character& character, const Team& enemies, std::int64_t tick) {
    const std::int64_t range = character.Data.Weapon.Range.Value();
    const Character* nearest = nullptr;
    std::int64_t nearestDistance = 0;
    for (Character* enemy : enemies._fighting) {
      if (!enemy->IsActive) continue;
      const std::int64_t offset = enemy->Position - character.Position;
      const std::int64_t distance = offset < 0 ? -offset : offset;
      if (distance <= range) {
        if (character.Cooldown > 0) return;
        character.Target = enemy;
        return character.Begin(Character::Action::Attack, tick);
      }
      if (!nearest || distance < nearestDistance) {
        nearest = enemy;
        nearestDistance = distance;
      }
    }

    const std::int64_t speed = character.Data.MoveSpeed.Value();
    if (!nearest || speed < 1) return;
    const int direction = (nearest->Position > character.Position) - (nearest->Position < character.Position);
    character.MoveVector = direction * std::min(nearestDistance - range, speed);
    character.Begin(Character::Action::Move, tick);
  }

  // True when the action is over.
  static bool TryExecute(Character& character, RandomData& random, std::int64_t tick) {
    switch (character.CurrentAction) {
      case Character::Action::None:
        return true;
      case Character::Action::Spawn:
        character.Result.Events.push_back({tick, CombatEvent::Spawn{}});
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

  static bool TryPrepare(Character& character, std::int64_t tick) {
    const bool greets = character.Preparation == PreparationType::Greet;
    if (tick == character.ActionStart) {
      character.Result.Events.push_back(greets ? CombatEvent{tick, CombatEvent::Greet{}}
                                               : CombatEvent{tick, CombatEvent::PrepareWeapon{}});
    }
    if (tick < character.ActionStart + (greets ? GreetTicks : PrepareWeaponTicks)) return false;
    character.Preparation = PreparationType::None;
    return true;
  }

  static void Move(Character& character, std::int64_t tick) {
    character.Position += character.MoveVector;
    auto& events = character.Result.Events;
    if (auto* move = std::get_if<CombatEvent::Move>(&events.back().What)) {
      move->DistanceReached = character.Position;
      ++move->Duration;
    } else {
      events.push_back({tick, CombatEvent::Move{character.Position, 1}});
    }
  }

  static bool TryAttack(Character& attacker, RandomData& random, std::int64_t tick) {
    Character& target = *attacker.Target;
    const WeaponData& weapon = attacker.Data.Weapon;
    if (tick == attacker.ActionStart) attacker.Result.Events.push_back({tick, CombatEvent::Attack{target.Index}});
    if (tick < attacker.ActionStart + weapon.AttackDuration.Value()) return false;

    attacker.Cooldown = weapon.Cooldown.Value();
    if (target.Result.IsDied()) return true;

    const std::int64_t spread = attacker.Data.DamageSpreadPercent.Value();
    const std::int64_t lessPercent = random.FromRange(-spread, spread, true);
    const std::int64_t healthWas = target.Health();
    target.TakeDamage(DamageOfHit(weapon, lessPercent, target.Data.DamageReductionPercent.Value()), attacker.Index);
    attacker.Result.Events.push_back({tick, CombatEvent::DealDamage{target.Index, healthWas, target.Health()}});
    return true;
  }

  static std::int64_t DamageOfHit(const WeaponData& weapon, std::int64_t lessPercent, std::int64_t reductionPercent) {
    const std::int64_t damage = weapon.Damage.Value();
    const double base = static_cast<double>(damage) + static_cast<double>(lessPercent * damage) / -100;
    const double reduced = base + base * static_cast<double>(reductionPercent) / -100;
    const double seconds =
        static_cast<double>(weapon.Cooldown.Value() + weapon.AttackDuration.Value()) * SecondsPerTick;
    return Framework::ToInteger(reduced * weapon.AttackMultiplier.Value() * seconds);
  }

  std::vector<Character> _characters;  // the dead stay here, for an attack may still be aimed at them
  std::vector<Character*> _fighting;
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
    allies.ShiftSpawns();
    enemies.ShiftSpawns();
    allies.Decide(enemies, tick);
    enemies.Decide(allies, tick);
    allies.Act(*configuration.Random, tick);
    enemies.Act(*configuration.Random, tick);
    allies.RemoveDead(tick + 1);
    enemies.RemoveDead(tick + 1);
  }
  return result;
}

}  // namespace Zendrik::Shared
