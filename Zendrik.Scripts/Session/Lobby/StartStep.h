#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The steps from the launch to the lobby. Each is a service of the load scope, built when its turn comes; the order
// stands in Start/Boot/LoadController.cpp. They leave what they make in the context, and report a failure there.
namespace Zendrik::Game {

struct LoadContext;

class AsyncStartStep : public virtual Service {
 public:
  // The token is cancelled when a failure has been reported.
  virtual Awaiter<> Execute(LoadContext& context, CancellationToken token) = 0;
};

class SyncStartStep : public virtual Service {
 public:
  virtual void Execute(LoadContext& context) = 0;
};

}  // namespace Zendrik::Game
