#pragma once

#include <string>

#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// Makes an amount, price or reward work with a value on a blackboard, where the rules of a path keep what they have to
// remember. `Counter` is the key of the value, such as "since_boss". The value itself is stored in a counter of the
// player, "blackboard_road_counter_since_boss", which must exist in the configuration. Inside a StashReward, the
// stash's counter is used instead of the player's.
template <class Base>
struct OnBlackboard : Base {
  std::string Blackboard;

  ICounterData& FindCounter(IUser& user) const override {
    return user.GetCounter(WrapCounterId(Blackboard, this->Counter));
  }

  static void DeclareFields(Fields<OnBlackboard> fields) {
    Base::DeclareFields(fields);
    fields("blackboard", &OnBlackboard::Blackboard);
  }
};

struct BlackboardAmount final : OnBlackboard<CounterAmount> {};
struct BlackboardPrice final : OnBlackboard<CounterPrice> {};
struct BlackboardReward final : OnBlackboard<CounterReward> {};
struct BlackboardSetReward final : OnBlackboard<CounterSetReward> {};

}  // namespace Zendrik::Shared
