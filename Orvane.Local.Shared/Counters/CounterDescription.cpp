#include "Orvane.Local.Shared/Counters/CounterDescription.h"

#include <limits>

namespace Zendrik::Shared {

void CounterDescription::DeclareFields(Fields<CounterDescription> fields) {
  fields("min_value", &CounterDescription::MinValue, 0);
  fields("max_value", &CounterDescription::MaxValue, std::numeric_limits<std::int64_t>::max());
  fields("default_value", &CounterDescription::DefaultValue, 0);
}

// Each counter in the configuration names its kind.
void CounterDescription::DeclareVariants(Variants<DescriptionEntry<CounterDescription>> variants) {
  variants.Add<RecoveryCounterDescription>("recovery");
  variants.Add<DecayCounterDescription>("decay");
  variants.Add<DoubleCounterDescription>("double");
  variants.Add<BoolCounterDescription>("bool");
  variants.Add<CounterDescription>("default");
}

void RecoveryCounterDescription::DeclareFields(Fields<RecoveryCounterDescription> fields) {
  CounterDescription::DeclareFields(fields);
  fields("recovery_ms", &RecoveryCounterDescription::RecoveryMs);
  fields("recovery_amount", &RecoveryCounterDescription::RecoveryAmount);
  fields("max_recovery_amount", &RecoveryCounterDescription::MaxRecoveryAmount);
}

void DecayCounterDescription::DeclareFields(Fields<DecayCounterDescription> fields) {
  CounterDescription::DeclareFields(fields);
  fields("decay_ms", &DecayCounterDescription::DecayMs);
  fields("decay_amount", &DecayCounterDescription::DecayAmount);
}

void BoolCounterDescription::DeclareFields(Fields<BoolCounterDescription> fields) {
  CounterDescription::DeclareFields(fields);
  // The stored configuration contains this value twice for a counter of this kind, so the key has to be listed a second
  // time. The second value counts.
  fields("default_value", &BoolCounterDescription::DefaultValue, 0);
}

}  // namespace Zendrik::Shared
