#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"

// A counter is a number that belongs to a player, such as their energy, or how many bosses they have beaten. Its limits
// are amounts, so they can depend on other counters: the limit of "mine" is "mine_max".
namespace Zendrik::Shared {

// A counter for whole numbers, and the base of the other kinds.
struct CounterDescription : Description {
  using Description::Description;

  AmountPointer MinValue;
  AmountPointer MaxValue;
  AmountPointer DefaultValue;

  static void DeclareFields(Fields<CounterDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<CounterDescription>> variants);
};

// A counter that fills up by itself, such as energy: by RecoveryAmount every RecoveryMs, up to MaxRecoveryAmount.
struct RecoveryCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;

  AmountPointer RecoveryMs;
  AmountPointer RecoveryAmount;
  AmountPointer MaxRecoveryAmount;

  static void DeclareFields(Fields<RecoveryCounterDescription> fields);
};

// A counter that runs down by itself. It loses DecayAmount every DecayMs, until it has reached 0.
struct DecayCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;

  AmountPointer DecayMs;
  AmountPointer DecayAmount;

  static void DeclareFields(Fields<DecayCounterDescription> fields);
};

// A counter that can have a fraction, such as a speed of 1.25.
struct DoubleCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;
};

// A counter that is only 0 or 1. MinValue and MaxValue have no effect.
struct BoolCounterDescription : CounterDescription {
  using CounterDescription::CounterDescription;

  static void DeclareFields(Fields<BoolCounterDescription> fields);
};

}  // namespace Zendrik::Shared
