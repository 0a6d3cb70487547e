#pragma once

#include "Zendrik.Scripts/Session/States/StateHooks.h"

// A base is shown in three game states: BuilderState while it is built, FixingBuilderState while it is repaired, and
// CompletedBuilderState when the player visits a finished base. Services that work in several of these states implement
// the interfaces below. Each state creates its own instance of such a service.
namespace Zendrik::Game {

// For services that are active while a base is built or repaired.
struct IWorkedBaseActivatable : IStateActivatable<BuilderState>, IStateActivatable<FixingBuilderState> {};
struct IWorkedBaseTickable : IStateTickable<BuilderState>, IStateTickable<FixingBuilderState> {};

// For services that are active while a base is built, repaired or visited.
struct IAnyBaseActivatable : IWorkedBaseActivatable, IStateActivatable<CompletedBuilderState> {};
struct IAnyBaseTickable : IWorkedBaseTickable, IStateTickable<CompletedBuilderState> {};

// The banner that welcomes the player to a base. While it is shown, nothing else may appear at the top of the screen.
class IBuilderWelcomeViewController {
 public:
  virtual ~IBuilderWelcomeViewController() = default;
  // Returns true if the banner is going to appear soon.
  virtual bool WaitActivatingView() const = 0;
  // Returns true while the banner is shown.
  virtual bool IsActiveView() const = 0;
};

}  // namespace Zendrik::Game
