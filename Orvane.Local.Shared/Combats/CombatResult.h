#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <variant>
#include <vector>

// How a combat went, for the client to play back.
namespace Zendrik::Shared {

struct CombatCharacterData;

// Something that a fighter did. Targets and killers are places in the other team.
struct CombatEvent {
  struct Spawn {
    bool operator==(const Spawn&) const = default;
  };
  struct PrepareWeapon {
    bool operator==(const PrepareWeapon&) const = default;
  };
  struct Greet {
    bool operator==(const Greet&) const = default;
  };
  struct Move {
    std::int64_t DistanceReached;  // a position
    std::int64_t Duration;         // the ticks in which it moved, without those in which it waited
    bool operator==(const Move&) const = default;
  };
  struct Attack {
    int TargetIndex;
    bool operator==(const Attack&) const = default;
  };
  // Stands among the attacker's events.
  struct DealDamage {
    int TargetIndex;
    std::int64_t HealthWas;
    std::int64_t HealthNew;
    bool operator==(const DealDamage&) const = default;
  };
  struct Died {
    int KillerIndex;
    bool operator==(const Died&) const = default;
  };

  std::int64_t Tick;
  std::variant<Spawn, PrepareWeapon, Greet, Move, Attack, DealDamage, Died> What;

  // Null for an event of another kind.
  template <class T>
  const T* As() const {
    return std::get_if<T>(&What);
  }
  // "Attack { Tick = 12, TargetIndex = 0 }"
  std::string ToString() const;
  bool operator==(const CombatEvent&) const = default;
};

struct CharacterResult {
  std::shared_ptr<const CombatCharacterData> CharacterData;
  std::vector<CombatEvent> Events;
  std::int64_t LostHealth = 0;  // with all of the last hit, so perhaps more than it had

  bool IsDied() const;
};

// In the order of the teams.
struct CombatResult {
  std::vector<CharacterResult> AllyCharacterResults;
  std::vector<CharacterResult> EnemyCharacterResults;

  // False also when both sides died in the same tick.
  bool AlliesSurvived() const;
};

}  // namespace Zendrik::Shared
