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
  return whole < 1 ? 0 : static_cast<int>(std::lrint(static_cast<float>(part) * 100 / static_cast<float>(whole)));
}

int GetPercentComplete(Shared::IUser& user, const Shared::BuilderDescription& builder) {
  int done = 0;
  for (const std::string& id : builder.Buildings) {
    const Shared::BuildingData& building = user.GetBuilding(id);
    done += building.GradeIndex.Value() + building.IsFinalGrade();
  }
  return ToPercent(done, CountGrades(user, builder));
}

std::vector<WeaponStep> GetWeaponSteps(Shared::IUser& user, const Shared::BuilderDescription& builder) {
  std::vector<WeaponStep> steps;
  int before = 0;
  for (const auto& [building, isWeapon] : Shared::GetBuildingsAndEquips(user, builder)) {
    if (isWeapon) {
      steps.push_back({&user.GetBuilding(building->Id()), ToPercent(before, CountGrades(user, builder))});
    } else {
      before += building->TotalGrades();
    }
  }
  return steps;
}

}  // namespace Zendrik::Game
