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

// Exists while a request is under way. As long as it does, the queue sends nothing else. It also ends if sending throws
// an error.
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

CommandModel CommandManagerModel::Send(std::unique_ptr<Shared::UserMessage> message) {
  _encoder.Encode(*message);
  const Command& command = _commands.emplace_back(std::move(message));
  const CommandModel model{command.Answer.GetAwaiter()};
  _queueChanged.Call();
  _added.Call(*command.Message);
  return model;
}

void CommandManagerModel::SetCommandIndex(std::int64_t index) {
  _index = index;
  _isIndexKnown = true;
  if (!_commands.empty()) _queueChanged.Call();
}

std::vector<const Shared::UserMessage*> CommandManagerModel::GetUserRoomQueue() {
  if (!_isIndexKnown) return {};
  Number(_commands.size());
  std::vector<const Shared::UserMessage*> messages;
  for (const Command& command : _commands) messages.push_back(command.Message.get());
  return messages;
}

// Each command takes exactly one number, and none leaves unanswered: so a command's number never changes.
void CommandManagerModel::Number(std::size_t count) {
  for (std::size_t i = 0; i < count; ++i) _commands[i].Message->Index.SetValue(_index + static_cast<std::int64_t>(i));
}

void CommandManagerModel::ScopeTick() {
  if (_commands.empty() || !_isIndexKnown || _isSending.Value() || _waitingAside > 0 || !_channel.IsConnected()) return;
  constexpr std::size_t batch = Network::NetworkOptions::MessagesMergingLimitMax;
  Framework::Forget(SendHead(_commands.size() >= batch ? batch : 1));
}

Awaiter<> CommandManagerModel::SendHead(std::size_t count) {
  const Sending sending(*this);
  Number(count);
  _endOfSent = std::max(_endOfSent, _index + static_cast<std::int64_t>(count));
  Shared::SendMessagesRequest batch;
  const Framework::Message* request = _commands.front().Message.get();
  if (count > 1) {
    for (std::size_t i = 0; i < count; ++i) batch.Add(*_commands[i].Message, _encoder);
    request = &batch;
  }
  const Framework::Reply reply = co_await _channel.Request(*request, _attempts);
  if (!_isDisposed) Handle(count, reply);
}

void CommandManagerModel::Handle(std::size_t count, const Framework::Reply& reply) {
  if (Replies::IsLost(reply)) {
    if (_attempts <= _options.RequestTryResendCount) {
      ++_attempts;
    } else {
      Report(std::to_string(std::exchange(_attempts, 0)), reply.AsLeft());
    }
    return;
  }

  std::vector<Framework::Reply> replies(count, reply);
  if (count > 1 && reply.IsRight()) {
    const Framework::Reply invalid = Framework::Left(Framework::StringValue("invalid_reply"));
    replies = Replies::Split(reply.AsRight(), count).value_or(std::vector(count, invalid));
  }
  const auto kept = std::ranges::find_if(
      replies, [](const Framework::Reply& each) { return Replies::IsNotRun(each) || Replies::IsInvalid(each); });
  Answer({replies.begin(), kept});
  if (kept != replies.end()) Report(_commands.front().Message->ToString(), kept->AsLeft());
}

// Whoever hears of an answer finds the queue as it is after all of them.
void CommandManagerModel::Answer(std::span<const Framework::Reply> replies) {
  if (replies.empty()) return;
  std::vector<Command> answered;
  for (std::size_t i = 0; i < replies.size(); ++i) {
    answered.push_back(std::move(_commands.front()));
    _commands.pop_front();
    ++_index;
  }
  _attempts = 0;
  Engine::Guard([this] { _queueChanged.Call(); });
  for (std::size_t i = 0; i < replies.size(); ++i) Engine::Guard([&] { answered[i].Answer.Complete(replies[i]); });
}

void CommandManagerModel::Report(const std::string& subject, const Framework::IValue& left) {
  const Framework::Reply reply = Framework::Left(left);
  if (TryUpdate(reply)) return;
  _exceptions.Process(Replies::ErrorOf(reply, fmt::format("{0}, Left: {1}", subject, left.ToString())));
}

bool CommandManagerModel::TryUpdate(const Framework::Reply& reply) {
  if (!Replies::IsOfOtherConfiguration(reply)) return false;
  if (std::exchange(_lobby.Outdated, _metadata.Version) == _metadata.Version) return false;
  _lobby.Reload();
  return true;
}

Awaiter<Framework::Reply> CommandManagerModel::SendAside(const Framework::Message& message) {
  ++_waitingAside;
  while (_isSending.Value()) co_await Engine::NextFrame();
  --_waitingAside;
  const Sending sending(*this);
  for (int attempt = 0;; ++attempt) {
    while (!_channel.IsConnected()) co_await Engine::NextFrame();
    Framework::Reply reply = co_await _channel.Request(message, attempt);
    if (_isDisposed) throw Framework::CancelledError();
    if (!Replies::IsLost(reply) || attempt > _options.RequestTryResendCount) co_return reply;
    co_await Engine::NextFrame();  // by when a lost connection reads as lost
  }
}

}  // namespace Zendrik::Game
