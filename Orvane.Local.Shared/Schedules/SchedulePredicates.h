#pragma once

#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

struct SchedulePredicate;
struct ScheduleStateData;
using SchedulePredicatePointer = std::shared_ptr<const SchedulePredicate>;

// A filter over the states of a player's schedules.
struct SchedulePredicate {
  virtual ~SchedulePredicate() = default;

  // Whether the state suits it now.
  virtual bool Suite(IUser& user, const ScheduleStateData& element) const = 0;
  // Whether it might at some time, and so is worth observing.
  virtual bool ProbabilitySuite(IUser& user, const ScheduleStateData& element) const { return Suite(user, element); }

  static void DeclareVariants(Variants<SchedulePredicatePointer> variants);
};

// The schedules of the events of one kind.
struct PveSchedulesPredicate final : Singleton<PveSchedulesPredicate, SchedulePredicate> {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

struct TournamentSchedulesPredicate final : Singleton<TournamentSchedulesPredicate, SchedulePredicate> {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

struct RangeTypesPredicate : SchedulePredicate {
  std::vector<ScheduleRangeType> RangeTypes;

  bool ProbabilitySuite(IUser&, const ScheduleStateData&) const override { return true; }
  static void DeclareFields(Fields<RangeTypesPredicate> fields);
};

// Those in a range of one of the types.
struct StateSchedulesPredicate final : RangeTypesPredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

// Those whose next range is of one of the types.
struct NextStateSchedulesPredicate final : RangeTypesPredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

// Unlike requirements, these stop at the first child that decides.
struct CompositePredicate : SchedulePredicate {
  std::vector<SchedulePredicatePointer> Predicates;

  static void DeclareFields(Fields<CompositePredicate> fields);
};

struct AndPredicate final : CompositePredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
  bool ProbabilitySuite(IUser& user, const ScheduleStateData& element) const override;
};

struct OrPredicate final : CompositePredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
  bool ProbabilitySuite(IUser& user, const ScheduleStateData& element) const override;
};

}  // namespace Zendrik::Shared
