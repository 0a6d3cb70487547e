#pragma once

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The steps that run one after the other when the game starts, before the lobby opens. The list is in
// Start/Boot/LoadController.cpp. Each step is a service, which is built when its turn comes. It stores its results in
// the LoadContext, and also reports failures there.
namespace Zendrik::Game {

struct LoadContext;

// For steps that may take a while, such as a download.
class AsyncStartStep : public virtual Service {
 public:
  // The token is cancelled when a step has reported a failure.
  virtual Awaiter<> Execute(LoadContext& context, CancellationToken token) = 0;
};

class SyncStartStep : public virtual Service {
 public:
  virtual void Execute(LoadContext& context) = 0;
};

}  // namespace Zendrik::Game
