#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

// The elements of lists from which one is drawn at random. In the configuration, each is a weight and a value. Here,
// the player finds 300 supply twice as often as 600:
//
//   {"weight": {"random": "raid_loot", "rewards": [
//     [4, {"counter": ["supply", 300]}], [2, {"counter": ["supply", 600]}]
//   ]}}
namespace Zendrik::Shared {

template <class T>
struct RandomEntry {
  std::int64_t Weight = 0;
  T Value{};

  static void DeclareFields(Fields<RandomEntry> fields) {
    fields("weight", &RandomEntry::Weight, 0);
    fields("value", &RandomEntry::Value);
  }
};

// An element whose weight is an amount, which may depend on the player.
template <class T>
struct RandomEntryWeight {
  AmountPointer Weight;
  T Value{};

  static void DeclareFields(Fields<RandomEntryWeight> fields) {
    fields("amount_weight", &RandomEntryWeight::Weight);
    fields("value", &RandomEntryWeight::Value);
  }
};

template <class T>
struct RequirementRandomEntry {
  std::int64_t Weight = 0;
  RequirementPointer Requirement;
  T Value{};

  static void DeclareFields(Fields<RequirementRandomEntry> fields) {
    fields("weight", &RequirementRandomEntry::Weight, 0);
    fields("requirement", &RequirementRandomEntry::Requirement);
    fields("value", &RequirementRandomEntry::Value);
  }
};

}  // namespace Zendrik::Shared
