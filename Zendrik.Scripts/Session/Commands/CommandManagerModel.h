#pragma once

#include <algorithm>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Commands/CommandChannel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Network {
class NetworkOptions;
}

// The command queue. A command is a message that asks the game server to do something, such as to run an action that
// the client has already made. Every command goes through this queue:
//
//   commands.Send<SetLanguageRequest>("en");
//   const Reply reply = co_await commands.Send<CreateInvitationRequest>();
//
// The queue sends its commands in order, and waits for a reply before it sends more. Each command gets a number, which
// is one higher than the number of the command before. The server runs each number only once. So if a reply is lost
// with the connection, the queue can safely send the command again.
//
// A command leaves the queue only when the server has replied. If the server can't be reached for too long, the player
// is told by the ExceptionsModel, and the command stays in the queue. If the server has another configuration of the
// rules than this client, the command stays too, and the game is loaded again.
namespace Zendrik::Game {

class ExceptionsModel;
class ILobbyReloadController;

// If the lobby is closed first, the reply never comes.
struct CommandModel : Awaiter<Framework::Reply> {};

class CommandManagerModel final : public IScopeTickableUnpausable<LobbyInstaller>, public IDisposable {
 public:
  CommandManagerModel(ICommandChannel& channel, const Network::NetworkOptions& options,
                      const Shared::Metadata& metadata, ExceptionsModel& exceptions, ILobbyReloadController& lobby);
  ~CommandManagerModel() override;

  // Throws an error if the message can't be encoded, because it would block all later ones in the queue.
  CommandModel Send(std::unique_ptr<Shared::UserMessage> message);
  template <class TMessage, class... Arguments>
  CommandModel Send(Arguments&&... arguments) {
    return Send(std::make_unique<TMessage>(std::forward<Arguments>(arguments)...));
  }

  // How many commands have no reply yet.
  std::size_t Count() const { return _commands.size(); }
  const Tools::Property<bool>& IsSending() const { return _isSending; }
  // Called for each new command.
  const Tools::Trigger1<const Shared::UserMessage&>& Added() const { return _added; }
  // Called when commands have been added, numbered or answered.
  const Tools::Trigger& QueueChanged() const { return _queueChanged; }

  // `index` is the number that the server expects next. Before this call, the queue sends nothing.
  void SetCommandIndex(std::int64_t index);
  // If this client has got replies up to command 5, and has sent the commands up to 7, the server can expect 6, 7 or 8
  // next. If it expects another number, another client has played with the same account.
  bool CanExpect(std::int64_t index) const { return index >= _index && index <= std::max(_index, _endOfSent); }
  // Returns all commands that have no reply yet, with their numbers. Before SetCommandIndex, the result is empty.
  std::vector<const Shared::UserMessage*> GetUserRoomQueue();

  // Sends a message that isn't a command of the queue, before all waiting commands. If the reply is lost, sends it
  // again, and after too many attempts returns the last failure. `message` must exist until this function has ended.
  Awaiter<Framework::Reply> SendBeforeQueue(const Framework::Message& message);
  // If the reply says that the server has other rules than this client, loads the game again, to get them, and returns
  // true. If this was in vain the last time, returns false.
  bool TryUpdate(const Framework::Reply& reply);

  void ScopeTick() override;
  void Dispose() override { _isDisposed = true; }

 private:
  struct Command {
    std::unique_ptr<Shared::UserMessage> Message;
    Framework::Deferred<Framework::Reply> Answer;
  };
  class Sending;

  void AssignNumbers(std::size_t count);
  Awaiter<> SendFirst(std::size_t count);
  void NoteSent(std::size_t count);
  void HandleReply(std::size_t count, const Framework::Reply& reply);
  void HandleLostReply(const Framework::Reply& reply);
  void RemoveAnswered(std::span<const Framework::Reply> replies);
  void ReportFailure(const std::string& subject, const Framework::IValue& left);

  ICommandChannel& _channel;
  const Network::NetworkOptions& _options;
  const Shared::Metadata& _metadata;
  ExceptionsModel& _exceptions;
  ILobbyReloadController& _lobby;
  std::deque<Command> _commands;
  std::int64_t _index = 0;      // the number of the first command in the queue
  std::int64_t _endOfSent = 0;  // one more than the highest number that has been sent
  bool _isIndexKnown = false;
  int _attempts = 0;            // how often the first command has been sent without a reply
  int _waitingBeforeQueue = 0;  // how many calls of SendBeforeQueue wait for their turn
  bool _isDisposed = false;
  Framework::MessageEncoder _encoder;
  Tools::Property<bool> _isSending;
  Tools::Trigger1<const Shared::UserMessage&> _added;
  Tools::Trigger _queueChanged;
};

}  // namespace Zendrik::Game
