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

// The one road to the game server. Commands go in order, one request at a time, each with the next number. The server
// runs a number once, so that whatever is not answered can be sent again.
//
//   commands.Send<SetLanguageRequest>("en");
//   const Reply reply = co_await commands.Send<CreateInvitationRequest>();
//
// A command leaves the queue only with the server's answer. Where none can be had, it stays, and the error bus is told.
// Where the server has got another configuration, it stays too, and the game is loaded anew.
namespace Zendrik::Game {

class ExceptionsModel;
class ILobbyReloadController;

// Completes with the server's answer; it need not be waited for. Never, when the lobby ends first.
struct CommandModel : Awaiter<Framework::Reply> {};

class CommandManagerModel final : public IScopeTickableUnpausable<LobbyInstaller>, public IDisposable {
 public:
  CommandManagerModel(ICommandChannel& channel, const Network::NetworkOptions& options,
                      const Shared::Metadata& metadata, ExceptionsModel& exceptions, ILobbyReloadController& lobby);
  ~CommandManagerModel() override;

  // Throws for a message that can't be encoded, which would otherwise hold up all that follow.
  CommandModel Send(std::unique_ptr<Shared::UserMessage> message);
  template <class TMessage, class... Arguments>
  CommandModel Send(Arguments&&... arguments) {
    return Send(std::make_unique<TMessage>(std::forward<Arguments>(arguments)...));
  }

  // Those under way included.
  std::size_t Count() const { return _commands.size(); }
  const Tools::Property<bool>& IsSending() const { return _isSending; }
  const Tools::Trigger1<const Shared::UserMessage&>& Added() const { return _added; }
  const Tools::Trigger& QueueChanged() const { return _queueChanged; }

  // The number that the server expects next. Commands wait until it is known.
  void SetCommandIndex(std::int64_t index);
  // Whether the server can expect this number next, after what it has been sent. Else another client has played.
  bool CanExpect(std::int64_t index) const { return index >= _index && index <= std::max(_index, _endOfSent); }
  // Every message that is not answered yet, in order, each with the number that it has or will get. Nothing before the
  // server has said which number it expects.
  std::vector<const Shared::UserMessage*> GetUserRoomQueue();

  // Sends one request that the queue does not number, ahead of all that waits, and again until the server answers it.
  // Where the resends are used up, it gives their last failure. The message outlives the call.
  Awaiter<Framework::Reply> SendAside(const Framework::Message& message);
  // True where the answer is that the server has another configuration: the game is then loaded anew. False also where
  // that has brought the same one again, for it would go on without end.
  bool TryUpdate(const Framework::Reply& reply);

  void ScopeTick() override;
  void Dispose() override { _isDisposed = true; }

 private:
  struct Command {
    std::unique_ptr<Shared::UserMessage> Message;
    Framework::Deferred<Framework::Reply> Answer;
  };
  class Sending;

  Awaiter<> SendHead(std::size_t count);
  void Handle(std::size_t count, const Framework::Reply& reply);
  void Answer(std::span<const Framework::Reply> replies);
  void Number(std::size_t count);
  void Report(const std::string& subject, const Framework::IValue& left);

  ICommandChannel& _channel;
  const Network::NetworkOptions& _options;
  const Shared::Metadata& _metadata;
  ExceptionsModel& _exceptions;
  ILobbyReloadController& _lobby;
  std::deque<Command> _commands;
  std::int64_t _index = 0;  // of the first of them
  std::int64_t _endOfSent = 0;
  bool _isIndexKnown = false;
  int _attempts = 0;
  int _waitingAside = 0;
  bool _isDisposed = false;
  Framework::MessageEncoder _encoder;
  Tools::Property<bool> _isSending;
  Tools::Trigger1<const Shared::UserMessage&> _added;
  Tools::Trigger _queueChanged;
};

}  // namespace Zendrik::Game
