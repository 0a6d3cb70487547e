#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Network/Options/NetworkOptions.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"

namespace Zendrik::Game {

const Services<CommandManagerModel> services;

// As long as this object exists, the queue sends nothing else. It is also destroyed if sending throws an error.
class CommandManagerModel::Sending {
 public:
  explicit Sending(CommandManagerModel& queue) : _queue(queue) { _queue._isSending.SetValue(true); }
  ~Sending() {
    if (!_queue._isDisposed) Engine::Guard([this] { _queue._isSending.SetValue(false); });
  }

 private:
  CommandManagerModel& _queue;
};

CommandManagerModel::CommandManagerModel(ICommandChannel& channel, const Network::NetworkOptions& options,
                                         const Shared::Metadata& metadata, ExceptionsModel& exceptions,
                                         ILobbyReloadController& lobby)
    : _channel(channel), _options(options), _metadata(metadata), _exceptions(exceptions), _lobby(lobby) {}

CommandManagerModel::~CommandManagerModel() {
  _isDisposed = true;
  OwnCoroutines().Abandon();
}

// ScopeTick sends the command later.
CommandModel CommandManagerModel::Send(std::unique_ptr<Shared::UserMessage> message) {
  _encoder.Encode(*message);  // only to find out whether it is possible: this throws an error if it isn't
  const Command& command = _commands.emplace_back(std::move(message));
  const CommandModel model{command.Answer.GetAwaiter()};
  _queueChanged.Call();  // the queue is soon written to the disk

  // Some commands can't wait until a lost connection is back. For these, one of the listeners stops the game.
  _added.Call(*command.Message);
  return model;
}

void CommandManagerModel::SetCommandIndex(std::int64_t index) {
  _index = index;
  _isIndexKnown = true;
  if (!_commands.empty()) _queueChanged.Call();
}

// Returns the commands that the server hasn't answered yet, so that they can be written to a file.
std::vector<const Shared::UserMessage*> CommandManagerModel::GetUserRoomQueue() {
  if (!_isIndexKnown) return {};  // without SetCommandIndex, the commands can't get their numbers yet
  AssignNumbers(_commands.size());
  std::vector<const Shared::UserMessage*> messages;
  for (const Command& command : _commands) messages.push_back(command.Message.get());
  return messages;
}

// A command gets the same number in each call, because `_index` rises by one whenever a command leaves the queue.
void CommandManagerModel::AssignNumbers(std::size_t count) {
  for (std::size_t i = 0; i < count; ++i) _commands[i].Message->Index.SetValue(_index + static_cast<std::int64_t>(i));
}

void CommandManagerModel::ScopeTick() {
  if (_commands.empty() || !_channel.IsConnected()) return;
  if (!_isIndexKnown) return;  // the server hasn't said yet which number the next command must have

  // There is only one request at a time. Those that don't wait in the queue (SendBeforeQueue) go first.
  const bool areOthersWaiting = _waitingBeforeQueue > 0;
  if (_isSending.Value() || areOthersWaiting) return;

  // Commands are sent one by one. Only if many are waiting, such as after a lost connection, they are sent in batches.
  constexpr std::size_t batchSize = Network::NetworkOptions::MessagesMergingLimitMax;
  const std::size_t count = _commands.size() >= batchSize ? batchSize : 1;
  Framework::Forget(SendFirst(count));
}

Awaiter<> CommandManagerModel::SendFirst(std::size_t count) {
  const Sending sending(*this);  // nothing else is sent until this function ends
  AssignNumbers(count);
  NoteSent(count);  // from now on, the server may run them, even if its reply gets lost

  Shared::SendMessagesRequest batch;
  const Framework::Message* request = _commands.front().Message.get();
  if (count > 1) {
    for (std::size_t i = 0; i < count; ++i) batch.Add(*_commands[i].Message, _encoder);
    request = &batch;
  }

  // `_attempts` says how often the first command was already sent without a reply.
  const Framework::Reply reply = co_await _channel.Request(*request, _attempts);
  if (!_isDisposed) HandleReply(count, reply);  // removes the commands that have run
}

// After a lost connection, CanExpect uses `_endOfSent` to find out whether another client has played.
void CommandManagerModel::NoteSent(std::size_t count) {
  const std::int64_t nextNumber = _index + static_cast<std::int64_t>(count);
  _endOfSent = std::max(_endOfSent, nextNumber);
}

// The commands of the request stay in the queue, and the next tick sends them again.
void CommandManagerModel::HandleLostReply(const Framework::Reply& reply) {
  const bool canTryAgain = _attempts <= _options.RequestTryResendCount;
  if (canTryAgain) {
    ++_attempts;
  } else {
    const int attempts = std::exchange(_attempts, 0);  // if the game goes on, the next attempts count from 0
    ReportFailure(std::to_string(attempts), reply.AsLeft());
  }
}

namespace {

std::vector<Framework::Reply> RepliesToEach(std::size_t count, const Framework::Reply& reply) {
  // If there was only one command, or if the server has refused the whole batch, the same reply counts for each.
  const bool isResultOfBatch = count > 1 && reply.IsRight();
  if (!isResultOfBatch) return std::vector(count, reply);

  const Framework::Reply invalid = Framework::Left(Framework::StringValue("invalid_reply"));
  return Replies::Split(reply.AsRight(), count).value_or(std::vector(count, invalid));
}

}  // namespace

// `reply` belongs to a request with the first `count` commands of the queue.
void CommandManagerModel::HandleReply(std::size_t count, const Framework::Reply& reply) {
  if (Replies::IsLost(reply)) return HandleLostReply(reply);
  const std::vector<Framework::Reply> replies = RepliesToEach(count, reply);

  // The server runs commands in order, and stops at the first one that it can't run, such as when its disk is full.
  // Only the commands before this one leave the queue.
  const auto hasNotRun = [](const Framework::Reply& each) {
    return Replies::IsNotRun(each) || Replies::IsInvalid(each);
  };
  const auto firstNotRun = std::ranges::find_if(replies, hasNotRun);
  RemoveAnswered({replies.begin(), firstNotRun});

  // The command that hasn't been run is the first of the queue now.
  if (firstNotRun != replies.end()) ReportFailure(_commands.front().Message->ToString(), firstNotRun->AsLeft());
}

void CommandManagerModel::RemoveAnswered(std::span<const Framework::Reply> replies) {
  if (replies.empty()) return;

  // All are removed before anybody gets a reply, so that everybody finds the queue in its final state.
  std::vector<Command> answered;
  for (std::size_t i = 0; i < replies.size(); ++i) {
    answered.push_back(std::move(_commands.front()));
    _commands.pop_front();
    ++_index;  // the number of the command that is the first one now
  }
  _attempts = 0;  // counts how often the first command was sent in vain, and there is a new first command

  // If one of the functions that are called here throws an error, the others are called all the same.
  Engine::Guard([this] { _queueChanged.Call(); });
  for (std::size_t i = 0; i < replies.size(); ++i) Engine::Guard([&] { answered[i].Answer.Complete(replies[i]); });
}

// If the server has other rules than this client, TryUpdate loads the game again. Otherwise, the player is told.
void CommandManagerModel::ReportFailure(const std::string& subject, const Framework::IValue& left) {
  const Framework::Reply reply = Framework::Left(left);
  if (TryUpdate(reply)) return;
  _exceptions.Process(Replies::ErrorOf(reply, fmt::format("{0}, Left: {1}", subject, left.ToString())));
}

bool CommandManagerModel::TryUpdate(const Framework::Reply& reply) {
  if (!Replies::IsOfOtherConfiguration(reply)) return false;

  // `Outdated` is the version of the rules that the server refused the last time. If the client still has it, loading
  // the game once more wouldn't help.
  const bool wasReloadedInVain = _lobby.Outdated == _metadata.Version;
  if (wasReloadedInVain) return false;
  _lobby.Outdated = _metadata.Version;
  _lobby.Reload();  // to get the server's rules
  return true;
}

// For requests that the server must answer before it gets the commands in the queue, such as which command it expects.
Awaiter<Framework::Reply> CommandManagerModel::SendBeforeQueue(const Framework::Message& message) {
  // As long as _waitingBeforeQueue is above 0, ScopeTick sends no command, so the next request is this one.
  ++_waitingBeforeQueue;
  while (_isSending.Value()) co_await Engine::NextFrame();
  --_waitingBeforeQueue;

  const Sending sending(*this);  // nothing else is sent until this function ends

  // If the reply gets lost, the request is sent again, as often as a command of the queue would be (HandleLostReply).
  for (int attempt = 0;; ++attempt) {
    while (!_channel.IsConnected()) co_await Engine::NextFrame();
    Framework::Reply reply = co_await _channel.Request(message, attempt);
    if (_isDisposed) throw Framework::CancelledError();
    const bool isLastAttempt = attempt > _options.RequestTryResendCount;
    if (!Replies::IsLost(reply) || isLastAttempt) co_return reply;

    // IsConnected notices a lost connection only in the next frame.
    co_await Engine::NextFrame();
  }
}

}  // namespace Zendrik::Game
