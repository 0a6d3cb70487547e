#pragma once

#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

struct SchedulePredicate;
struct ScheduleStateData;
using SchedulePredicatePointer = std::shared_ptr<const SchedulePredicate>;

// Chooses some of the player's schedules. FirstScheduleNextTsAmount uses this to tell when the first of them moves on.
struct SchedulePredicate {
  virtual ~SchedulePredicate() = default;

  // Returns whether this predicate chooses the schedule now.
  virtual bool Suite(IUser& user, const ScheduleStateData& element) const = 0;
  // Returns whether this predicate may choose the schedule at some time. If so, observers have to follow the schedule.
  virtual bool ProbabilitySuite(IUser& user, const ScheduleStateData& element) const { return Suite(user, element); }

  static void DeclareVariants(Variants<SchedulePredicatePointer> variants);
};

// Chooses the schedules of hunts, which are events where the player collects points on the board.
struct PveSchedulesPredicate final : Singleton<PveSchedulesPredicate, SchedulePredicate> {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

// Chooses the schedules of tournaments.
struct TournamentSchedulesPredicate final : Singleton<TournamentSchedulesPredicate, SchedulePredicate> {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

// The base class of predicates that choose schedules by the type of a range, such as Active.
struct RangeTypesPredicate : SchedulePredicate {
  std::vector<ScheduleRangeType> RangeTypes;

  bool ProbabilitySuite(IUser&, const ScheduleStateData&) const override { return true; }
  static void DeclareFields(Fields<RangeTypesPredicate> fields);
};

// Chooses the schedules whose current range has one of the RangeTypes, such as Active.
struct StateSchedulesPredicate final : RangeTypesPredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

// Chooses the schedules whose next range has one of the RangeTypes, such as Active.
struct NextStateSchedulesPredicate final : RangeTypesPredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

// The base class of predicates that consist of other predicates.
struct CompositePredicate : SchedulePredicate {
  std::vector<SchedulePredicatePointer> Predicates;

  static void DeclareFields(Fields<CompositePredicate> fields);
};

// Chooses the schedules that all predicates in the list Predicates choose.
struct AndPredicate final : CompositePredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
  bool ProbabilitySuite(IUser& user, const ScheduleStateData& element) const override;
};

// Chooses the schedules that at least one predicate in the list Predicates chooses.
struct OrPredicate final : CompositePredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
  bool ProbabilitySuite(IUser& user, const ScheduleStateData& element) const override;
};

}  // namespace Zendrik::Shared
