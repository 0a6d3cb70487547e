#pragma once

#include "Zendrik.Scripts/Session/States/StateHooks.h"

// For services that work alike in several of the base's states. Each state's scope has one of its own.
namespace Zendrik::Game {

// While the base is built or repaired.
struct IWorkedBaseActivatable : IStateActivatable<BuilderState>, IStateActivatable<FixingBuilderState> {};
struct IWorkedBaseTickable : IStateTickable<BuilderState>, IStateTickable<FixingBuilderState> {};

// Also while a finished one is visited.
struct IAnyBaseActivatable : IWorkedBaseActivatable, IStateActivatable<CompletedBuilderState> {};
struct IAnyBaseTickable : IWorkedBaseTickable, IStateTickable<CompletedBuilderState> {};

// What greets the player, and has the top of the screen to itself.
class IBuilderWelcomeViewController {
 public:
  virtual ~IBuilderWelcomeViewController() = default;
  virtual bool WaitActivatingView() const = 0;
  virtual bool IsActiveView() const = 0;
};

}  // namespace Zendrik::Game
