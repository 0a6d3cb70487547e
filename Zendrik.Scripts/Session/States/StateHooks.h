#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// How a service works only while a game state is the current one:
//
//   class DiceRollController : public IStateActivatable<PathState>, public IStateTickable<PathState> { ... };
//
// The hooks of a state are activated one after the other, in the order of registration, once its scene is shown and its
// scope has started. They tick from then on, and are deactivated in the same order before the scene is hidden.
namespace Zendrik::Game {

// The states. A hook needs no more of them than this.
class EmptyState;
class PathState;
class BuilderState;
class CompletedBuilderState;
class FixingBuilderState;
class EquipState;
class GlobalMapState;
class CharacterCustomizationState;
class InventoryState;
class PvpState;
class RaidState;
class HeistState;

namespace Hooks {

struct StateActivatable : virtual Service {
  // The token is cancelled when the state is left.
  virtual Awaiter<> StateActivateAsync(CancellationToken token) = 0;
  // Also called where the activation has not got this far.
  virtual void StateDeactivate() = 0;
};
struct StateTickable : virtual Service {
  virtual void StateTick() = 0;
};
struct StateLateTickable : virtual Service {
  virtual void StateLateTick() = 0;
};
struct StateActivatePopUp : virtual Service {
  virtual void OnActivateState(CancellationToken token) = 0;
};
struct StateDeActivatePopUp : virtual Service {
  virtual void OnDeactivate() = 0;
};

}  // namespace Hooks

template <class TState>
struct IStateActivatable : virtual Hooks::StateActivatable {};
template <class TState>
struct IStateTickable : virtual Hooks::StateTickable {};
template <class TState>
struct IStateLateTickable : virtual Hooks::StateLateTickable {};

// For screens that open with a state, after its own hooks, or close with it.
template <class TState>
struct IStateActivatePopUpUIHandler : virtual Hooks::StateActivatePopUp {};
template <class TState>
struct IStateDeActivatePopUpUIHandler : virtual Hooks::StateDeActivatePopUp {};

// Holds such screens back: one of a class that it refuses is neither opened nor closed.
class IUIStatePopupFilter {
 public:
  virtual ~IUIStatePopupFilter() = default;
  virtual bool CanHandle(const std::type_info& type) const = 0;
};

}  // namespace Zendrik::Game
