#pragma once

#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// The reason why the player goes to a base, which decides what base that is. Set the reason before you open the base:
// the player wants to go there (Manual), a story leads there (Story), or the player comes back from the workshop with a
// new weapon (Weapon).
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

  // Returns the base to open. Usually this is the player's current base. But a player who wants to go to their base
  // gets to the damaged one first, if there is one.
  const Shared::BuilderDescription& GetDescription() const;

 private:
  void LetPlayerGoBack() const;

  ClientData& _clientData;
  Shared::IUser& _user;
  const Shared::BuilderDescription* _builderDescription = nullptr;
  ContextType _context = ContextType::None;
};

}  // namespace Zendrik::Game
