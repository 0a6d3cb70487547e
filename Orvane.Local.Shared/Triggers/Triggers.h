#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"

namespace Zendrik::Shared {

// Never fires.
struct NeverTrigger final : Singleton<NeverTrigger, TriggerDescription> {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

struct InstantTrigger final : Singleton<InstantTrigger, TriggerDescription> {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

struct AmountTrigger : TriggerDescription {
  AmountPointer AmountToCheck;
  AmountPointer AmountToMatch;

  static void DeclareFields(Fields<AmountTrigger> fields);
};

// {"have_amount": [{"stat": ["power"]}, 200]} waits until the player has a power of 200.
struct HaveAmountTrigger final : AmountTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

// Fires when the first amount has grown by the second one: {"increase_counter": ["rolls_made", 10]} waits for 10 rolls
// from now on. Only increases count: getting 5 energy, spending 3 and getting 4 counts as 9.
struct IncreaseAmountTrigger final : AmountTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

struct IncreaseAmountTriggerData : TriggerData {
  IncreaseAmountTriggerData(IUser& user, const IncreaseAmountTrigger& trigger)
      : TriggerData(user, trigger), Trigger(trigger) {}

  const IncreaseAmountTrigger& Trigger;

  // How much the amount has grown so far.
  virtual std::int64_t GetLongAmount() const = 0;
};

// Fires when this many milliseconds have passed since the last Reset.
struct TimeTrigger final : TriggerDescription {
  std::int64_t Time = 0;

  std::unique_ptr<TriggerData> Build(IUser& user) const override;
  static void DeclareFields(Fields<TimeTrigger> fields);
};

struct CompositeTrigger : TriggerDescription {
  std::vector<TriggerPointer> Triggers;

  static void DeclareFields(Fields<CompositeTrigger> fields);
};

// Fires when the conditions of all its triggers are met at the same time.
struct AndTrigger final : CompositeTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

struct OrTrigger final : CompositeTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

}  // namespace Zendrik::Shared
