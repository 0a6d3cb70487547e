#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <variant>
#include <vector>

// The course of a fight, which the client shows event by event.
namespace Zendrik::Shared {

struct CombatCharacterData;

// A TargetIndex or KillerIndex is a position in the other team.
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
    std::int64_t DistanceReached;  // the position where the character has arrived
    std::int64_t Duration;         // how many ticks it has walked, without those in which it stood still in between
    bool operator==(const Move&) const = default;
  };
  struct Attack {
    int TargetIndex;
    bool operator==(const Attack&) const = default;
  };
  // The character has hit its target. The target itself has no event for that.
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

  template <class T>
  const T* As() const {
    return std::get_if<T>(&What);
  }
  // Returns, for example, "Attack { Tick = 12, TargetIndex = 0 }".
  std::string ToString() const;
  bool operator==(const CombatEvent&) const = default;
};

struct CharacterResult {
  std::shared_ptr<const CombatCharacterData> CharacterData;
  std::vector<CombatEvent> Events;
  std::int64_t LostHealth = 0;  // may be more than the character had, if the last hit was stronger than necessary

  bool IsDied() const;
};

// The characters are in the same order as in the CombatConfiguration.
struct CombatResult {
  std::vector<CharacterResult> AllyCharacterResults;
  std::vector<CharacterResult> EnemyCharacterResults;

  // If both sides die in the same tick, the allies have lost.
  bool AlliesSurvived() const;
};

}  // namespace Zendrik::Shared
