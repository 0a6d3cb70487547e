#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgress.h"

#include <cmath>

#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {

int CountGrades(Shared::IUser& user, const Shared::BuilderDescription& builder) {
  int total = 0;
  for (const std::string& id : builder.Buildings) total += user.GetBuilding(id).Description.TotalGrades();
  return total;
}

}  // namespace

int ToPercent(int part, int whole) {
  if (whole < 1) return 0;
  return static_cast<int>(std::lrint(static_cast<float>(part) * 100 / static_cast<float>(whole)));
}

int GetPercentComplete(Shared::IUser& user, const Shared::BuilderDescription& builder) {
  int gradesDone = 0;
  for (const std::string& id : builder.Buildings) {
    // A finished building counts fully, so that a finished base has 100 %. For example, a building has the four grades
    // 0 to 3. Grade 2 counts as 2 of 4, but grade 3 as 4 of 4.
    const Shared::BuildingData& building = user.GetBuilding(id);
    gradesDone += building.IsFinalGrade() ? building.Description.TotalGrades() : building.GradeIndex.Value();
  }
  return ToPercent(gradesDone, CountGrades(user, builder));
}

std::vector<WeaponStep> GetWeaponSteps(Shared::IUser& user, const Shared::BuilderDescription& builder) {
  std::vector<WeaponStep> steps;
  int gradesBefore = 0;
  // In the configuration, each weapon stands after the buildings that the player has to finish first.
  for (const auto& [building, isWeapon] : Shared::GetBuildingsAndEquips(user, builder)) {
    if (isWeapon) {
      const int percent = ToPercent(gradesBefore, CountGrades(user, builder));  // of the base must be built first
      steps.push_back({.Weapon = &user.GetBuilding(building->Id()), .Percent = percent});
    } else {
      gradesBefore += building->TotalGrades();
    }
  }
  return steps;
}

}  // namespace Zendrik::Game
