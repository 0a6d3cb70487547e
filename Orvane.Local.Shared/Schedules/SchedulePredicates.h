#pragma once

#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"

namespace Zendrik::Shared {

struct SchedulePredicate;
struct ScheduleStateData;
using SchedulePredicatePointer = std::shared_ptr<const SchedulePredicate>;

// Chooses some of the player's schedules. FirstScheduleNextTsAmount uses this to tell when the first of them moves on.
struct SchedulePredicate {
  virtual ~SchedulePredicate() = default;

  // Returns whether the schedule is one of those that this predicate chooses.
  virtual bool Suite(IUser& user, const ScheduleStateData& element) const = 0;
  // Returns whether Suite could return true for this schedule now or later. Observers only watch such schedules.
  virtual bool ProbabilitySuite(IUser& user, const ScheduleStateData& element) const { return Suite(user, element); }

  static void DeclareVariants(Variants<SchedulePredicatePointer> variants);
};

// Hunts are events where the player collects points on the board.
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

// Chooses by the type of the current range, such as Active.
struct StateSchedulesPredicate final : RangeTypesPredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

// Chooses by the type of the next range, such as Active.
struct NextStateSchedulesPredicate final : RangeTypesPredicate {
  bool Suite(IUser& user, const ScheduleStateData& element) const override;
};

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
