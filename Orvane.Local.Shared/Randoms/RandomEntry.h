#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

// The entries of the configuration's weighted choices; RandomData draws among them.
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
