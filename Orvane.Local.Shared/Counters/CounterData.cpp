#include "Orvane.Local.Shared/Counters/CounterData.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Descriptions/Arithmetic.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

std::unique_ptr<ICounterData> ICounterData::CreateData(IUser& user, const CounterDescription& description) {
  if (const auto* recovery = dynamic_cast<const RecoveryCounterDescription*>(&description)) {
    return std::make_unique<RecoveryCounterData>(user, *recovery);
  }
  if (const auto* decay = dynamic_cast<const DecayCounterDescription*>(&description)) {
    return std::make_unique<DecayCounterData>(user, *decay);
  }
  if (dynamic_cast<const DoubleCounterDescription*>(&description)) {
    return std::make_unique<DoubleCounterData>(user, description);
  }
  if (dynamic_cast<const BoolCounterDescription*>(&description)) {
    return std::make_unique<BoolCounterData>(user, description);
  }
  return std::make_unique<LongCounterData>(user, description);
}

std::string ICounterData::ToString() {
  return std::to_string(Amount());
}

Framework::IValue ICounterData::WriteValue() const {
  return Stored().WriteValue();
}

// Counters that change with time are stored as a record, and all others as a single value.
bool ICounterData::TryReadValue(const Framework::IValue& value) {
  return Stored().TryReadValue(value.IsDictionary() ? value.TryGetNode("amount") : value);
}

// An update may have lowered the limits of a stored counter, and the rules count on them: a list may have an entry for
// each of its values. Limits that depend on the player can't be worked out before the whole state is read. SetAmount
// keeps to them.
void ICounterData::CutToFixedLimits(LongData& leaf) {
  std::int64_t value = leaf.Value();
  if (Amount::IsPrimitive(Description.MaxValue.get())) value = std::min(value, Description.MaxValue->GetLong(_user));
  if (Amount::IsPrimitive(Description.MinValue.get())) value = std::max(value, Description.MinValue->GetLong(_user));
  leaf.SetValue(value);
}

void ICounterData::StoreClamped(LongData& leaf, std::int64_t value) {
  // A changed counter may complete a quest, whose reward may change the same counter again, and so on. `nesting` throws
  // an error if this never ends.
  const Nesting nesting(Description);

  const std::int64_t min = Description.MinValue->GetLong(_user);
  const std::int64_t max = Description.MaxValue->GetLong(_user);
  leaf.SetValue(Clamp(value, min, max));
}

LongCounterData::LongCounterData(IUser& user, const CounterDescription& description)
    : ICounterData(user, description), _amount(MinLong, MaxLong, description.DefaultValue->GetLong(user)) {
  CutToFixedLimits(_amount);
}

bool LongCounterData::TryReadValue(const Framework::IValue& value) {
  if (!ICounterData::TryReadValue(value)) return false;
  CutToFixedLimits(_amount);
  return true;
}

BoolCounterData::BoolCounterData(IUser& user, const CounterDescription& description)
    : ICounterData(user, description), _flag(description.DefaultValue->GetLong(user) == 1) {}

void BoolCounterData::SetAmount(std::int64_t value) {
  const Nesting nesting(Description);
  _flag.SetValue(value == 1);
}

DoubleCounterData::DoubleCounterData(IUser& user, const CounterDescription& description)
    : ICounterData(user, description), _amount(description.DefaultValue->GetDouble(user)) {}

std::int64_t DoubleCounterData::Amount() {
  return Framework::ToInteger(_amount.Value());
}

void DoubleCounterData::SetAmount(std::int64_t value) {
  const Nesting nesting(Description);
  _amount.SetValue(static_cast<double>(value));
}

void DoubleCounterData::SetDoubleAmount(double value) {
  const Nesting nesting(Description);
  const double min = Description.MinValue->GetDouble(_user);
  const double max = Description.MaxValue->GetDouble(_user);
  _amount.SetValue(Clamp(value, min, max));
}

std::string DoubleCounterData::ToString() {
  return fmt::format("{}", _amount.Value());
}

CompositeCounterData::CompositeCounterData(IUser& user, const CounterDescription& description)
    : ICounterData(user, description), _record(description.DefaultValue->GetLong(user)) {
  CutToFixedLimits(_record.Amount);
}

bool CompositeCounterData::TryReadValue(const Framework::IValue& value) {
  std::int64_t amount = 0;
  const bool wasOfOtherKind = value.TryAsLong(amount);
  if (wasOfOtherKind) {
    _record.Amount.SetValue(amount);
    _record.Ts.SetValue(_user.Time().Now());
  } else if (!_record.TryReadValue(value)) {
    return false;
  }
  CutToFixedLimits(_record.Amount);
  return true;
}

// `Ts` is the time at which the current period began.
std::int64_t CompositeCounterData::TakePassedPeriods(std::int64_t period) {
  const std::int64_t periods = Divide(_user.Time().Now() - _record.Ts.Value(), period);
  if (periods < 1) return 0;
  _record.Ts.SetValue(_record.Ts.Value() + periods * period);
  return periods;
}

std::int64_t RecoveryCounterData::Amount() {
  const Nesting nesting(Description);  // throws an error if the counter's limits depend on the counter itself
  const std::int64_t ceiling = MaxRecoveryAmount();
  const std::int64_t period = RecoveryMs();
  const std::int64_t gainPerPeriod = RecoveryAmount();
  const std::int64_t stored = _record.Amount.Value();
  // A full counter doesn't recover. This time doesn't count later either: when the player spends some, SetAmount begins
  // the first period. Rewards can raise the counter beyond the ceiling.
  if (stored >= ceiling) return stored;

  const std::int64_t periods = TakePassedPeriods(period);
  if (periods > 0) StoreClamped(_record.Amount, std::min(stored + periods * gainPerPeriod, ceiling));
  return _record.Amount.Value();
}

void RecoveryCounterData::SetAmount(std::int64_t value) {
  const Nesting nesting(Description);  // throws an error if the counter's limits depend on the counter itself

  // A full counter doesn't recover. When it falls below the ceiling, its first period begins.
  const std::int64_t stored = _record.Amount.Value();
  const bool beginsToRecover = stored >= MaxRecoveryAmount() && value < MaxRecoveryAmount();
  if (beginsToRecover) _record.Ts.SetValue(_user.Time().Now());
  StoreClamped(_record.Amount, value);
}

std::int64_t DecayCounterData::Amount() {
  const Nesting nesting(Description);  // throws an error if the counter's limits depend on the counter itself
  const std::int64_t period = DecayMs();
  const std::int64_t lossPerPeriod = DecayAmount();
  const std::int64_t stored = _record.Amount.Value();

  const std::int64_t periods = TakePassedPeriods(period);
  if (periods > 0) StoreClamped(_record.Amount, std::max<std::int64_t>(stored - periods * lossPerPeriod, 0));
  return _record.Amount.Value();
}

void DecayCounterData::SetAmount(std::int64_t value) {
  const Nesting nesting(Description);  // throws an error if the counter's limits depend on the counter itself
  _record.Ts.SetValue(_user.Time().Now());
  StoreClamped(_record.Amount, std::max<std::int64_t>(value, 0));
}

}  // namespace Zendrik::Shared
