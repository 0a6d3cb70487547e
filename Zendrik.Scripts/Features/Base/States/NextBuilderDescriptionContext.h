#pragma once

#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Says which base opens when the player goes to their base. This depends on why they go there, so call one of the Set
// functions first.
class NextBuilderDescriptionContext final : public INextBuilderContext {
 public:
  // Why the player goes to a base.
  enum class ContextType {
    None,
    Manual,  // the player has chosen to go there
    Story,   // a story, or the game itself, leads the player there
    Weapon,  // the player comes back from the workshop, where they have finished a weapon
  };

  NextBuilderDescriptionContext(ClientData& clientData, Shared::IUser& user) : _clientData(clientData), _user(user) {}

  ContextType Type() const { return _context; }
  bool IsManual() const override { return _context == ContextType::Manual; }
  void SetNoneContext() { _context = ContextType::None; }
  void SetManualContext() { _context = ContextType::Manual; }
  void SetStoryLineContext() { _context = ContextType::Story; }
  // Call this when the player goes back from the workshop to a base (`builder`).
  void SetWeaponContext(const Shared::BuilderDescription& builder);

  // Returns the base that the player gets to:
  // - after SetWeaponContext, the base that was passed to it;
  // - after SetManualContext, the base that raiders have damaged, if there is one;
  // - otherwise, the player's current base.
  const Shared::BuilderDescription& GetDescription() const;

 private:
  void LetPlayerGoBackFromRepair() const;

  ClientData& _clientData;
  Shared::IUser& _user;
  const Shared::BuilderDescription* _builderDescription = nullptr;  // set by SetWeaponContext
  ContextType _context = ContextType::None;
};

}  // namespace Zendrik::Game
