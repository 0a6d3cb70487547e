#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Requirements/LogicRequirements.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// The file stores the position in this list, so a new kind goes to the end.
void Requirement::DeclareVariants(Variants<RequirementPointer> variants) {
  variants.Add<AmountRequirement>("amount");
  variants.Add<RangeRequirement>("range");
  variants.Add<TrueRequirement>("true");
  variants.Add<FalseRequirement>("false");
  variants.Add<NotRequirement>("not");
  variants.Add<AndRequirement>("and");
  variants.Add<OrRequirement>("or");
  variants.Add<StandRequirement>("stand");
  variants.Add<BitAmountRequirement>("bit_amount");
}

}  // namespace Zendrik::Shared
