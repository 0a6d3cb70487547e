#include "Orvane.Local.Shared/Bosses/BossData.h"

#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"

namespace Zendrik::Shared {

void BossData::Select() {
  Selected.SetValue(true);
  Active.SetValue(true);
}

AwardResult BossData::Fight() {
  const Nesting nesting(Description);  // throws an error if the fight's rewards lead to the same fight again and again
  auto result = Description.CombatReward.AwardExplicit(_user);
  if (result->CombatResult.AlliesSurvived()) Kill();
  return result;
}

void BossData::Kill() {
  Killed.SetValue(true);
  Selected.SetValue(false);
}

void BossData::Complete() {
  Killed.SetValue(false);
  Active.SetValue(false);
}

void BossData::Clear() {
  Selected.SetValue(false);
  Complete();
}

}  // namespace Zendrik::Shared
