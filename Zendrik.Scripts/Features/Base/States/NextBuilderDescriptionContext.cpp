#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

void NextBuilderDescriptionContext::SetWeaponContext(const Shared::BuilderDescription& builder) {
  _builderDescription = &builder;
  _context = ContextType::Weapon;
}

const Shared::BuilderDescription& NextBuilderDescriptionContext::GetDescription() const {
  if (_context == ContextType::Weapon) return *_builderDescription;
  if (const auto broken = Shared::HasBrokeBuilding(_user); IsManual() && broken && broken->Builder) {
    _clientData.InitialGlobalMapFocus = GlobalMapFocus::Character;
    return *broken->Builder;
  }
  return Shared::GetCurrentBuilder(_user).Description;
}

const Services<NextBuilderDescriptionContext> services;

}  // namespace Zendrik::Game
