#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Adds time to a boost, so that it opens or stays open for longer. Events that aren't boosts don't change.
struct MiniEventReward : Reward {
  struct Result : IAwardResult {
    Result(const EventDescription& event, std::int64_t amount) : Event(event), Amount(amount) {}

    const EventDescription& Event;
    std::int64_t Amount;  // the boost's remaining time in milliseconds; 0 if the event isn't a boost
  };

  std::string EventId;
  AmountPointer Amount;  // how many milliseconds are added

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<MiniEventReward> fields);
};

// Marks an event as open or closed, without resetting it or awarding its rewards.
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
