#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Adds time to a mini event, a base rush or a mega heist; other events stay as they are.
struct MiniEventReward : Reward {
  struct Result : IAwardResult {
    Result(const EventDescription& event, std::int64_t amount) : Event(event), Amount(amount) {}

    const EventDescription& Event;
    std::int64_t Amount;  // the time that it has now, or 0 for those others
  };

  std::string EventId;
  AmountPointer Amount;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<MiniEventReward> fields);
};

// Sets the flag alone: the event is neither reset nor does it award anything.
struct SetEventStateReward : Reward {
  struct Result : IAwardResult {
    Result(const EventDescription& event, bool state) : Event(event), State(state) {}

    const EventDescription& Event;
    bool State;
  };

  std::string Event;
  bool State = false;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<SetEventStateReward> fields);
};

}  // namespace Zendrik::Shared
