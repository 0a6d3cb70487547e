#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

// The player's resources and tallies. Limits, periods and steps are evaluated whenever a counter needs them.
namespace Zendrik::Shared {

// A whole number, and the base of the other kinds.
struct CounterDescription : Description {
  using Description::Description;

  AmountPointer MinValue;
  AmountPointer MaxValue;
  AmountPointer DefaultValue;

  static void DeclareFields(Fields<CounterDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<CounterDescription>> variants);
};

// Gains RecoveryAmount in every whole period, up to MaxRecoveryAmount.
struct RecoveryCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;

  AmountPointer RecoveryMs;
  AmountPointer RecoveryAmount;
  AmountPointer MaxRecoveryAmount;

  static void DeclareFields(Fields<RecoveryCounterDescription> fields);
};

// Loses DecayAmount in every whole period, down to 0.
struct DecayCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;

  AmountPointer DecayMs;
  AmountPointer DecayAmount;

  static void DeclareFields(Fields<DecayCounterDescription> fields);
};

struct DoubleCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;
};

// A flag; the limits aren't used.
struct BoolCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;

  static void DeclareFields(Fields<BoolCounterDescription> fields);
};

}  // namespace Zendrik::Shared
