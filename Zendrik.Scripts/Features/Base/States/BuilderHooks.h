#pragma once

#include "Zendrik.Scripts/Session/States/StateHooks.h"

// A base is shown in three game states: BuilderState while it is built, FixingBuilderState while it is repaired, and
// CompletedBuilderState when the player visits a finished base. Services that work in several of these states implement
// the interfaces below. Each state has its own instance of such a service.
namespace Zendrik::Game {

struct IWorkedBaseActivatable : IStateActivatable<BuilderState>, IStateActivatable<FixingBuilderState> {};
struct IWorkedBaseTickable : IStateTickable<BuilderState>, IStateTickable<FixingBuilderState> {};

struct IAnyBaseActivatable : IWorkedBaseActivatable, IStateActivatable<CompletedBuilderState> {};
struct IAnyBaseTickable : IWorkedBaseTickable, IStateTickable<CompletedBuilderState> {};

// The banner that welcomes the player to a base. The panel with the base's progress appears after it.
class IBuilderWelcomeViewController {
 public:
  virtual ~IBuilderWelcomeViewController() = default;
  virtual bool WaitActivatingView() const = 0;  // the banner is going to appear soon
  virtual bool IsActiveView() const = 0;
};

}  // namespace Zendrik::Game
