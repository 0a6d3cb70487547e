#include <fmt/format.h>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/RefusedActions.h"
#include "Zendrik.Scripts/Session/Development/Cheats.h"

namespace Zendrik::Game {

// The client has already made this action. If the server refuses it, the client's state is wrong.
Awaiter<> RefusedActions::FollowUp(std::string id, CommandModel command) {
  const Framework::Reply reply = co_await command;
  if (Replies::HasRun(reply)) {
    _refusedIds.erase(id);  // all is well with this action, even if the server has refused it before
    co_return;
  }

  // If the server still refuses the action after the game was loaded again, loading hasn't helped.
  const bool isFirst = _refusedIds.insert(id).second;
  Engine::Logger::LogError(fmt::format("The server refuses \"{0}\" with {1}{2}", id, reply.AsLeft().ToString(),
                                       isFirst ? ", so the game is loaded anew" : " once more"));
  if (isFirst) _lobby.Reload();
}

// Sends each action that the client makes to the server, which runs it again by the same rules. The controller listens
// from its constructor on, because services may run actions as soon as they are started.
class RequestsController final : public IDisposable {
 public:
  RequestsController(Shared::IUser& user, CommandManagerModel& commands, RefusedActions& refused, DebugInfo& debugInfo)
      : _user(user), _commands(commands), _refused(refused), _debugInfo(debugInfo) {
    using Framework::On;
    ++_debugInfo.RequestsSubscribed;  // for developers

    // Whatever the client does by the rules is sent to the server, which does it again.
    for (const Shared::ActionDescription& action : user.Metadata().Actions) {
      _subscriptions.push_back(action.OnCheckedBeforeMake.Listen(On<&RequestsController::OnCheckedBeforeMake>(this)));
    }
    for (const Shared::CollectionsExchangerDescription& exchanger : user.Metadata().CollectionsExchangers) {
      _subscriptions.push_back(exchanger.OnExchange.Listen(On<&RequestsController::OnCollectionExchange>(this)));
    }
  }

  void Dispose() override {
    --_debugInfo.RequestsSubscribed;
    _subscriptions.clear();
  }

 private:
  void OnCheckedBeforeMake(const Shared::ActionDescription& action, Shared::IUser&) { SendAction(action); }

  // If the server refuses the action, FollowUp loads the game again.
  void SendAction(const Shared::ActionDescription& action) {
    // Observers are called in the middle of an action. They must not make a second one: the client makes it at once,
    // but the server only after the first one, and the results can differ.
    if (Framework::Replication::DataObserver::IsReporting()) {
      Engine::Logger::LogError(fmt::format("\"{0}\" is made inside an observer, and later at the server", action.Id()));
    }

    // Enum() lists all actions, and the command names this one by its place in the list.
    CommandModel command =
        _commands.Send<Shared::ActionMakeRequest>(_user.Metadata().Actions.Enum(), action, _user.Time().Now());
    Framework::Forget(_refused.FollowUp(action.Id(), std::move(command)));
  }

  // The player has traded duplicate cards. If the server refuses the same exchange, FollowUp loads the game again.
  void OnCollectionExchange(const Shared::CollectionsExchangerDescription& exchanger, int gradeIndex,
                            const std::vector<std::string>& duplicates, const Shared::IAwardResult&) {
    // The message contains no time, so the server runs it at the time of the last action. The action "empty" does
    // nothing but tell the server the present time.
    SendAction(_user.Metadata().Actions.Get("empty"));
    CommandModel command =
        _commands.Send<Shared::CollectionExchangeRequest>(_user.Metadata(), exchanger, gradeIndex, duplicates);
    Framework::Forget(_refused.FollowUp(exchanger.Id(), std::move(command)));
  }

  Shared::IUser& _user;
  CommandManagerModel& _commands;
  RefusedActions& _refused;
  DebugInfo& _debugInfo;
  std::vector<Framework::Subscription> _subscriptions;
};

const Services<RequestsController, RefusedActions> services;

}  // namespace Zendrik::Game
