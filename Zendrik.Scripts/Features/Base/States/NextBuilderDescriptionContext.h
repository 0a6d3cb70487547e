#pragma once

#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Why the base is opened next, and so which. Whoever switches to it says so first.
class NextBuilderDescriptionContext final : public INextBuilderContext {
 public:
  enum class ContextType { None, Manual, Story, Weapon, Repaired };

  NextBuilderDescriptionContext(ClientData& clientData, Shared::IUser& user) : _clientData(clientData), _user(user) {}

  ContextType Type() const { return _context; }
  bool IsManual() const override { return _context == ContextType::Manual || _context == ContextType::Repaired; }
  void SetNoneContext() { _context = ContextType::None; }
  void SetManualContext() { _context = ContextType::Manual; }
  void SetStoryLineContext() { _context = ContextType::Story; }
  void SetWeaponContext(const Shared::BuilderDescription& builder);
  // The repair of that base leads on to the current one, which may be another.
  void SetRepairedContext(const Shared::BuilderDescription& builder);
  bool WasRepaired(const Shared::BuilderDescription& builder) const {
    return _context == ContextType::Repaired && _builderDescription == &builder;
  }

  // The player's current base; a damaged one comes first for a player who has asked themselves.
  const Shared::BuilderDescription& GetDescription() const;

 private:
  ClientData& _clientData;
  Shared::IUser& _user;
  const Shared::BuilderDescription* _builderDescription = nullptr;
  ContextType _context = ContextType::None;
};

}  // namespace Zendrik::Game
