#pragma once

#include <string>

#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterPrice.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/PathGenerator/Blackboard.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// A counter's amount, price or reward whose "counter" is a key of a blackboard. Only the counter need exist, and in a
// stash it is the stash's own.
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
