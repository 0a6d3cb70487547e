#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

void NextBuilderDescriptionContext::SetWeaponContext(const Shared::BuilderDescription& builder) {
  _builderDescription = &builder;
  _context = ContextType::Weapon;
}

// Returns the base that opens when the player goes to their base.
const Shared::BuilderDescription& NextBuilderDescriptionContext::GetDescription() const {
  const bool comesFromWorkshop = _context == ContextType::Weapon;
  if (comesFromWorkshop) return *_builderDescription;  // SetWeaponContext has stored this base

  // If raiders have damaged a base, the player has to repair it first. But if a story leads the player, IsManual is
  // false, and the repair has to wait.
  const auto broken = Shared::HasBrokeBuilding(_user);
  const bool mustRepair = IsManual() && broken && broken->Builder;
  if (!mustRepair) return Shared::GetCurrentBuilder(_user).Description;

  // Usually, the player can go back from a base to the map. But if they saw the map only on the way from one base to
  // the next, they can't. For a repair, allow it in any case.
  LetPlayerGoBackFromRepair();
  return *broken->Builder;
}

// While InitialGlobalMapFocus is `Builder`, ZendrikStateMachine doesn't allow the way back, for example to the map.
void NextBuilderDescriptionContext::LetPlayerGoBackFromRepair() const {
  _clientData.InitialGlobalMapFocus = GlobalMapFocus::Character;
}

const Services<NextBuilderDescriptionContext> services;

}  // namespace Zendrik::Game
