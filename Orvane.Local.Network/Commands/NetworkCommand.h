#pragma once

#include <memory>
#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Tools/Awaiting/AwaitModel.h"
#include "Orvane.Tools/Awaiting/AwaitModelTask.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// A command does one thing for the session with the game server, such as starting the host or calling the account
// service. The session's models know nothing of networks: they only make commands, and the NetworkCommandController
// runs them. A command begins at once, before the function that has made it returns.
namespace Network {

struct NetworkContext;
class NetworkModel;
class NetworkComponent;

namespace Commands {

class INetworkCommand {
 public:
  virtual ~INetworkCommand() = default;
  virtual void Execute(NetworkContext& context, NetworkModel& model, NetworkComponent& component) = 0;
};

// A command with a result. The caller gets the command itself, and must keep it until the result is there, because
// destroying the command cancels it. In a state machine, the state's `waiter` keeps it:
//
//   const PeerConnectResult result = co_await waiter.Create(model.Connect());
template <class Result>
class NetworkCommand : public INetworkCommand, public Tools::BaseAsyncDisposeModel<Result> {
 public:
  void Execute(NetworkContext& context, NetworkModel& model, NetworkComponent& component) final {
    Tools::AwaitModelTask<> task = Run(context, model, component);
    // If it has failed at once, whoever makes the command gets the error. Start would only report it.
    if (task.IsFailed()) Framework::Promises::ThrowOperationError(task.Exception());
    _tasks.Start(std::move(task));
  }

 protected:
  // In the end, Run passes the result to CallComplete. The caller may destroy the command as soon as it has the result.
  virtual Tools::AwaitModelTask<> Run(NetworkContext& context, NetworkModel& model, NetworkComponent& component) = 0;

 private:
  Framework::Tasks _tasks;
};

}  // namespace Commands

// The session's models make their commands by Run. The NetworkCommandController listens here, and carries out each
// command as soon as it is made.
class ExecutingTrigger : public Tools::Trigger1<Commands::INetworkCommand&> {
 public:
  // Lets the command run until it has to wait, and returns it.
  template <class Command, class... Arguments>
  std::unique_ptr<Command> Run(Arguments&&... arguments) {
    auto command = std::make_unique<Command>(std::forward<Arguments>(arguments)...);
    Call(*command);
    return command;
  }
};

}  // namespace Network
