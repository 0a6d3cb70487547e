#pragma once

#include <memory>
#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Tools/Awaiting/AwaitModel.h"
#include "Orvane.Tools/Awaiting/AwaitModelTask.h"
#include "Orvane.Tools/Reactive/Trigger.h"

// Everything that the session does to its host, its peers, the account service and the token store is a command. A
// model makes it and raises it; the NetworkCommandController runs it at once, up to its first wait.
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

// A command with a result. Whoever asked for it holds it, and calls it off by letting it go:
//
//   const PeerConnectResult result = co_await waiter.Create(model.Connect());
template <class Result>
class NetworkCommand : public INetworkCommand, public Tools::BaseAsyncDisposeModel<Result> {
 public:
  void Execute(NetworkContext& context, NetworkModel& model, NetworkComponent& component) final {
    _tasks.Start(Run(context, model, component));
  }

 protected:
  // Ends with CallComplete.
  virtual Tools::AwaitModelTask<> Run(NetworkContext& context, NetworkModel& model, NetworkComponent& component) = 0;

 private:
  Framework::Tasks _tasks;
};

}  // namespace Commands

class ExecutingTrigger : public Tools::Trigger1<Commands::INetworkCommand&> {
 public:
  // Makes a command, runs it up to its first wait and gives it to whoever asked for it.
  template <class Command, class... Arguments>
  std::unique_ptr<Command> Run(Arguments&&... arguments) {
    auto command = std::make_unique<Command>(std::forward<Arguments>(arguments)...);
    Call(*command);
    return command;
  }
};

}  // namespace Network
