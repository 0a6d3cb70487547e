#include "Orvane.Local.Shared/Quests/QuestTrigger.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"

namespace Zendrik::Shared {

// Lists all kinds of triggers, with their names in the configuration. The compiled configuration refers to a kind by
// its position in this list, so append new kinds at the end.
void TriggerDescription::DeclareVariants(Variants<TriggerPointer> variants) {
  variants.Add<HaveAmountTrigger>("have_amount");
  variants.Add<IncreaseAmountTrigger>("increase_counter");
  variants.Add<NeverTrigger>("never");
  variants.Add<TimeTrigger>("time");
  variants.Add<AndTrigger>("and");
  variants.Add<OrTrigger>("or");
  variants.Add<InstantTrigger>("instant");
  variants.Add<QuestTrigger>("quest");
}

}  // namespace Zendrik::Shared
