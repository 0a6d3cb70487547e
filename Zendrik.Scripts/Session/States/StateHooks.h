#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The base classes of services that work only in one game state (see State.h), such as on the board:
//
//   class DiceRollController : public IStateActivatable<PathState>, public IStateTickable<PathState> { ... };
//
// When a state has been entered and its scene is shown, the services with IStateActivatable are activated one after the
// other, in the order in which they are registered. After that, the tickables are called in each frame. When the state
// is left, the services are deactivated in the same order, while the scene is still shown.
namespace Zendrik::Game {

// The templates below only need the names of the game states.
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

// Services don't derive directly from these structs, but from the templates below, such as IStateTickable.
struct StateActivatable : virtual Service {
  // The services after this one wait until this function has ended. The token is cancelled when the state is left.
  virtual Awaiter<> StateActivateAsync(CancellationToken token) = 0;
  // If the state is left very soon, StateActivateAsync may not have been called or may not have ended.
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

// For screens that are opened after all other services of a state are active, and closed when the state is left.
template <class TState>
struct IStateActivatePopUpUIHandler : virtual Hooks::StateActivatePopUp {};
template <class TState>
struct IStateDeActivatePopUpUIHandler : virtual Hooks::StateDeActivatePopUp {};

// If CanHandle returns false for the class of a screen, the screen stays as it is when the game state changes.
class IUIStatePopupFilter {
 public:
  virtual ~IUIStatePopupFilter() = default;
  virtual bool CanHandle(const std::type_info& type) const = 0;
};

}  // namespace Zendrik::Game
