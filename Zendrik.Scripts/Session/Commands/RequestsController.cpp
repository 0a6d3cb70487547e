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

// Waits for the server's reply to an action that the client has already made. If the server refuses the action, the
// game is loaded again, because the client's state is wrong.
Awaiter<> RefusedActions::FollowUp(std::string id, CommandModel command) {
  const Framework::Reply reply = co_await command;
  if (Replies::HasRun(reply)) {
    _refusedIds.erase(id);  // all is well with this action, even if the server has refused it before
    co_return;
  }

  // Load the game again only once. If the server still refuses the action afterwards, loading hasn't helped.
  const bool isFirst = _refusedIds.insert(id).second;
  Engine::Logger::LogError(fmt::format("The server refuses \"{0}\" with {1}{2}", id, reply.AsLeft().ToString(),
                                       isFirst ? ", so the game is loaded anew" : " once more"));
  if (isFirst) _lobby.Reload();
}

// Sends each action that the client makes to the server, which runs it again by the same rules. Each exchange of
// duplicate cards is sent to the server as well. The controller listens from its constructor on, because services may
// run actions as soon as they are started.
class RequestsController final : public IDisposable {
 public:
  // Begins to listen to all actions, and to all trades of duplicate cards, so that each one can be sent to the server.
  RequestsController(Shared::IUser& user, CommandManagerModel& commands, RefusedActions& refused, DebugInfo& debugInfo)
      : _user(user), _commands(commands), _refused(refused), _debugInfo(debugInfo) {
    using Framework::On;
    ++_debugInfo.RequestsSubscribed;  // for developers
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
  // Called just before the client runs an action, such as a roll. The client has already checked that the action is
  // possible.
  void OnCheckedBeforeMake(const Shared::ActionDescription& action, Shared::IUser&) { SendAction(action); }

  // Sends the action to the server, which runs it too. If the server refuses it, FollowUp loads the game again.
  void SendAction(const Shared::ActionDescription& action) {
    // Observers are called as soon as a value of the player's state changes, so in the middle of an action. They must
    // not make a second action: the client makes it at once, but the server only after the first one, and the results
    // can differ. So log this mistake. The second action is still sent, because the client makes it in any case.
    if (Framework::Replication::DataObserver::IsReporting()) {
      Engine::Logger::LogError(fmt::format("\"{0}\" is made inside an observer, and later at the server", action.Id()));
    }

    CommandModel command =
        _commands.Send<Shared::ActionMakeRequest>(_user.Metadata().Actions.Enum(), action, _user.Time().Now());
    Framework::Forget(_refused.FollowUp(action.Id(), std::move(command)));
  }

  // Called when the player has traded duplicate cards. Lets the server make the same exchange. If the server refuses
  // it, FollowUp loads the game again.
  void OnCollectionExchange(const Shared::CollectionsExchangerDescription& exchanger, int gradeIndex,
                            const std::vector<std::string>& duplicates, const Shared::IAwardResult&) {
    // The message about the exchange contains no time, so the server runs it at the time of the last action. So first
    // send the action "empty", which does nothing but tell the server the present time.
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
