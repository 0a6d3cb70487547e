#pragma once

#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Why the base is opened next, and so which. Whoever switches to it says so first.
class NextBuilderDescriptionContext final : public INextBuilderContext {
 public:
  enum class ContextType { None, Manual, Story, Weapon };

  NextBuilderDescriptionContext(ClientData& clientData, Shared::IUser& user) : _clientData(clientData), _user(user) {}

  ContextType Type() const { return _context; }
  bool IsManual() const override { return _context == ContextType::Manual; }
  void SetNoneContext() { _context = ContextType::None; }
  void SetManualContext() { _context = ContextType::Manual; }
  void SetStoryLineContext() { _context = ContextType::Story; }
  void SetWeaponContext(const Shared::BuilderDescription& builder);

  // The player's current base; a damaged one comes first for a player who has asked themselves.
  const Shared::BuilderDescription& GetDescription() const;

 private:
  ClientData& _clientData;
  Shared::IUser& _user;
  const Shared::BuilderDescription* _builderDescription = nullptr;
  ContextType _context = ContextType::None;
};

}  // namespace Zendrik::Game
