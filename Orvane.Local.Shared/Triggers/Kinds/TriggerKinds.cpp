#include "Orvane.Local.Shared/Quests/QuestTrigger.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"

namespace Zendrik::Shared {

// The compiled configuration stores the position in this list, so a new kind goes to the end.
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
