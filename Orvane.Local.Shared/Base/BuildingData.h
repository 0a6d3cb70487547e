#pragma once

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct BuildingData : CompositeData {
  explicit BuildingData(const BuildingDescription& description) : Description(description) {}

  const BuildingDescription& Description;
  IntData GradeIndex{*this, "grade", 0, Description.MaxGradeIndex()};

  // Throws an IndexError if the configuration has no grade for GradeIndex.
  const Shared::Grade& Grade() const;
  bool IsFinalGrade() const { return GradeIndex.Value() + 1 == Description.TotalGrades(); }

  bool operator==(const BuildingData& other) const {
    return Description.Id() == other.Description.Id() && GradeIndex.Value() == other.GradeIndex.Value();
  }
};

struct BuilderData : CompositeData {
  explicit BuilderData(const BuilderDescription& description) : Description(description) {}

  const BuilderDescription& Description;
  BoolData IsSeen{*this, "is_seen"};  // the player has entered this base
};

}  // namespace Zendrik::Shared
