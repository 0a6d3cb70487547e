#pragma once

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Triggers/TriggerData.h"

namespace Zendrik::Shared {

struct NeverTrigger final : Singleton<NeverTrigger, TriggerDescription> {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

// Fires at every Attach.
struct InstantTrigger final : Singleton<InstantTrigger, TriggerDescription> {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

struct AmountTrigger : TriggerDescription {
  AmountPointer AmountToCheck;
  AmountPointer AmountToMatch;

  static void DeclareFields(Fields<AmountTrigger> fields);
};

// AmountToCheck has reached AmountToMatch.
struct HaveAmountTrigger final : AmountTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

// The increases of AmountToCheck while it is attached add up to AmountToMatch; decreases don't count.
struct IncreaseAmountTrigger final : AmountTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

struct IncreaseAmountTriggerData : TriggerData {
  IncreaseAmountTriggerData(IUser& user, const IncreaseAmountTrigger& trigger)
      : TriggerData(user, trigger), Trigger(trigger) {}

  const IncreaseAmountTrigger& Trigger;

  // How far it has come.
  virtual std::int64_t GetLongAmount() const = 0;
};

// So many milliseconds have passed since the last Reset.
struct TimeTrigger final : TriggerDescription {
  std::int64_t Time = 0;

  std::unique_ptr<TriggerData> Build(IUser& user) const override;
  static void DeclareFields(Fields<TimeTrigger> fields);
};

struct CompositeTrigger : TriggerDescription {
  std::vector<TriggerPointer> Triggers;

  static void DeclareFields(Fields<CompositeTrigger> fields);
};

struct AndTrigger final : CompositeTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

struct OrTrigger final : CompositeTrigger {
  std::unique_ptr<TriggerData> Build(IUser& user) const override;
};

}  // namespace Zendrik::Shared
