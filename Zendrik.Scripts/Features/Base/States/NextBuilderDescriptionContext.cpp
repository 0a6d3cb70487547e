#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

// Called when a weapon is finished in the workshop. The player then goes back to this base.
void NextBuilderDescriptionContext::SetWeaponContext(const Shared::BuilderDescription& builder) {
  _builderDescription = &builder;
  _context = ContextType::Weapon;
}

// Returns the base that has to be opened next. `_context` says why a base is opened, and so decides which one.
const Shared::BuilderDescription& NextBuilderDescriptionContext::GetDescription() const {
  if (_context == ContextType::Weapon) return *_builderDescription;  // back to the base that the player came from

  // A player who wants to go to their base has to repair a damaged one first.
  const auto broken = Shared::HasBrokeBuilding(_user);
  if (IsManual() && broken && broken->Builder) {
    LetPlayerGoBack();  // a player who leaves the repair gets back to where they came from
    return *broken->Builder;
  }
  return Shared::GetCurrentBuilder(_user).Description;
}

// Lets the player go back from the repair to where they came from. They couldn't while this focus is "Builder"; see
// ZendrikStateMachine::MayGoBack.
void NextBuilderDescriptionContext::LetPlayerGoBack() const {
  _clientData.InitialGlobalMapFocus = GlobalMapFocus::Character;
}

const Services<NextBuilderDescriptionContext> services;

}  // namespace Zendrik::Game
