// The part of UserRoom that answers the players' messages.
#include <fmt/format.h>

#include "Engine/Log/Log.h"
#include "LocalServer/Feature.h"
#include "LocalServer/GameServer.h"
#include "LocalServer/Players/MessageRules.h"
#include "LocalServer/Players/PlayerFile.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

// Stands for a message of which only the number could be read. There is no rule for this class, so the server refuses
// the message.
struct UnreadableMessage : UserMessage {
  std::string_view Type() const override { return "unreadable"; }
};

// Returns the message as a player's message, or null if it is another kind.
std::unique_ptr<UserMessage> ToUserMessage(std::unique_ptr<Message> message) {
  auto* const userMessage = dynamic_cast<UserMessage*>(message.get());
  if (userMessage) message.release();
  return std::unique_ptr<UserMessage>(userMessage);
}

// Returns the message as a T, or null if it is of another class.
template <class T>
const T* As(const UserMessage& message) {
  return dynamic_cast<const T*>(&message);
}

// Sets a player's clock forward to the time. Never sets it back: otherwise the same day could begin twice, and the
// player would get the day's gifts again.
void SetForward(LongData& clock, std::int64_t time) {
  clock.SetValue(std::max(time, clock.Value()));
}

}  // namespace

// Called by the game server when a player's client has sent a message, or several messages as one. Runs them, and
// returns the reply.
Reply UserRoom::Handle(const std::string& uid, const std::string& type, BinaryReadStream& fields) {
  try {
    // A client that connects first sends a greeting, which tells which configuration the client has loaded. Until it is
    // the server's, all other messages are refused, because the server would misunderstand them.
    const bool isGreeting = type == ConnectionInitRequest().Type();
    if (!isGreeting && !PlayerOf(uid).IsUpToDate()) return Replies::OtherConfiguration();
    if (type == SendMessagesRequest().Type()) return AnswerBatch(uid, fields);

    const std::unique_ptr<UserMessage> message = Read(type, fields);
    return Answer(uid, {&message, 1}).front();
  } catch (const std::system_error& error) {
    // The disk may be full, for example. Store has taken back all that could not be stored.
    Engine::Log::Error(fmt::format("The game of {} can't be stored: {}", uid, error.what()));
    return Replies::NotStored();
  } catch (const std::exception& error) {
    Engine::Log::Error(fmt::format("{} can't be served: {}", uid, error.what()));
    return Replies::OutOfSync();
  }
}

// Reads a message of this type. Returns an UnreadableMessage if only its number can be read, and null if not even that.
std::unique_ptr<UserMessage> UserRoom::Read(const std::string& type, BinaryReadStream& fields) const {
  // Developers' messages are read even if the server doesn't allow them. Then Apply refuses them.
  std::unique_ptr<UserMessage> message =
      ToUserMessage(BuildUserRoomMessage(Metadata(), type, /*withDeveloperMessages=*/true));
  const bool isTypeKnown = message != nullptr;
  if (!isTypeKnown) message = std::make_unique<UnreadableMessage>();

  message->Index.SetValue(-1);  // stays if the number can't be read
  if (message->ReadImage(fields)) return message;

  // A greeting that can't be read becomes an empty one, which Greet refuses because it has no DataVersion.
  if (As<ConnectionInitRequest>(*message)) return std::make_unique<ConnectionInitRequest>();

  // The number is a message's first field, so it may have been read before the failure.
  if (message->Index.Value() < 0) return nullptr;
  auto unreadable = std::make_unique<UnreadableMessage>();
  unreadable->Index.SetValue(message->Index.Value());
  return unreadable;
}

// Answers several messages that the client has sent as one. The reply is a list with a pair for each message: whether
// the message was accepted, and its own reply.
Reply UserRoom::AnswerBatch(const std::string& uid, BinaryReadStream& fields) {
  SendMessagesRequest batch;
  if (!batch.ReadImage(fields)) return Replies::OutOfSync();

  std::vector<std::unique_ptr<UserMessage>> messages;
  for (const ByteArrayData& element : batch.Messages) {
    const Bytes encoded = element.Value().value_or(Bytes());
    BinaryReadStream stream(encoded);
    std::string type;
    const bool hasType = stream.TryReadString(type, GameServer::MaxTypeLength);
    messages.push_back(hasType ? Read(type, stream) : nullptr);
  }

  std::vector<IValue> pairs;
  for (const Reply& reply : Answer(uid, messages)) {
    pairs.push_back(ListValue({BoolValue(reply.IsRight()), reply.IsRight() ? reply.AsRight() : reply.AsLeft()}));
  }
  return Right(ListValue(std::move(pairs)));
}

// Logs why a player who has played before doesn't begin at StartAt. Call this before the player is loaded: afterwards
// it does nothing, so that the log says it only once.
void UserRoom::ExplainIgnoredStart(const std::string& uid) const {
  const bool isLoaded = _players.contains(uid);
  const bool hasPlayedBefore = _everybody.contains(PublicIdOf(uid));
  if (isLoaded || !hasPlayedBefore || _surroundings.StartAt.empty()) return;
  Engine::Log::Message(fmt::format("{} has a game already, and goes on with it: \"{}\" is for new players.", uid,
                                   _surroundings.StartAt));
}

// Runs those messages whose turn it is, stores what they have changed, and returns a reply for each message. Messages
// are numbered, and are run in this order.
std::vector<Reply> UserRoom::Answer(const std::string& uid, Messages messages) {
  ExplainIgnoredStart(uid);
  Player& player = PlayerOf(uid);

  // If the player's clock is far ahead of the server's, the machine's date was set back after the player had played,
  // and the server has lost its note of the time. The player's clock is right in this case.
  const std::int64_t playersTime = player.State().Time().Now();
  if (playersTime > Now() + MaxTimeAhead) GoOnFrom(playersTime);

  std::vector<Reply> replies;
  AfterStore afterStore;
  for (const std::unique_ptr<UserMessage>& message : messages) {
    replies.push_back(AnswerInTurn(player, message.get(), afterStore));
  }

  Store();  // if this throws, nothing has happened: nobody has arrived, and there is nothing to log
  if (afterStore.HasArrived) Arrive(player);
  for (const std::string& line : afterStore.LogLines) Engine::Log::Message(line);
  return replies;
}

// Runs the message if it is its turn, and returns the reply. A client numbers its messages, and the server runs them in
// this order, each of them once. The message is null if its number can't be read. Notes in afterStore what has to be
// done once all changes are stored.
Reply UserRoom::AnswerInTurn(Player& player, const UserMessage* message, AfterStore& afterStore) {
  if (!message) return Replies::OutOfSync();
  if (As<ConnectionInitRequest>(*message)) return Greet(player, *message);  // a greeting has no number

  const std::int64_t index = message->Index.Value();
  const bool isTooEarly = index > player.NextIndex();
  if (isTooEarly) return Replies::OutOfSync();

  const bool isReconnect = As<SoftReconnectedRequest>(*message);
  const bool wasRunBefore = index < player.NextIndex();
  if (wasRunBefore) {
    // The client sends this message again, because the line was cut before it got the reply. Usually, the message isn't
    // run a second time. But if it says that the client has reconnected, the client has now reconnected once more, and
    // the features have to hear of this, too.
    if (isReconnect) {
      Run(player, *message);
      afterStore.HasArrived = true;
    }
    return player.HasRefused(index) ? Replies::Error() : Replies::Duplicate();
  }

  Reply reply = Run(player, *message);
  player.CountMessage(/*isRefused=*/reply.IsLeft());
  // With these two messages, a client connects again, or starts the game. In both cases the player is online now.
  if (isReconnect || As<GetUserDataRequest>(*message)) afterStore.HasArrived = true;
  if (_surroundings.LogsMessages) {
    afterStore.LogLines.push_back(fmt::format("{} {} {} {}", player.Uid(), reply.IsRight() ? "ran" : "refused",
                                              message->Type(), message->ToString()));
  }
  return reply;
}

// Marks the player as online. The next Serve, when the client has got the reply, calls the features' OnArrive.
void UserRoom::Arrive(Player& player) {
  SetOnline(player, true);
  std::erase(_arriving, &player);
  _arriving.push_back(&player);
}

// Answers a client that has just connected: with the number of the message that the server expects next, and whether
// developers' messages are allowed.
Reply UserRoom::Greet(Player& player, const UserMessage& message) {
  const auto& greeting = static_cast<const ConnectionInitRequest&>(message);
  if (greeting.DataVersion.Value() != IUser::DataVersion) return Replies::Error();
  if (greeting.MetadataVersion.Value() != Metadata().Version) return Replies::OtherConfiguration();

  // The client has loaded the same configuration as the server. Note this, so that Handle accepts its messages.
  if (!player.IsUpToDate()) player.SetUpToDate();
  return Right(ListValue({LongValue(player.NextIndex()), BoolValue(_surroundings.AllowsDeveloperMessages)}));
}

// Runs a message whose turn it is, and then tells the features about it. If the message or one of the features fails,
// the message is refused, and Try takes back all that was changed.
Reply UserRoom::Run(Player& player, const UserMessage& message) {
  // By the first of these messages, a client starts the game. By the second one, a client whose line was cut tells that
  // it is back.
  if (As<GetUserDataRequest>(message)) return SignIn(player);
  if (As<SoftReconnectedRequest>(message)) Notify(&Feature::OnReconnect, player);

  Reply reply = Replies::Error();
  const bool hasSucceeded = Try(fmt::format("{} of {}", message.Type(), player.Uid()), [&] {
    reply = Apply(player, message);
    if (reply.IsLeft()) return false;

    if (const auto* const request = As<ActionMakeRequest>(message)) {
      // Call the functions that features have registered by AfterAction for this action.
      const auto [first, end] = _actionHooks.equal_range(request->Action.Value()->Id());
      for (auto hook = first; hook != end; ++hook) hook->second(player);
    }
    for (const auto& feature : _features) feature->AfterMessage(player, message);
    return true;
  });

  // If a feature has failed after the message was accepted, the message is refused after all.
  const bool isRefused = reply.IsLeft();
  return hasSucceeded || isRefused ? reply : Replies::Error();
}

// Does what the message asks for. If it returns an error, the caller takes back what was changed. Some features have
// registered a function for a kind of message; all others are handled by MessageRules.cpp.
Reply UserRoom::Apply(Player& player, const UserMessage& message) {
  if (const auto* const timed = As<MessageWithTime>(message)) {
    // The limit keeps a client whose clock is ahead from getting energy and gifts too early.
    const std::int64_t latestTime = Now() + MaxTimeAhead;
    SetForward(player.State().Time().CurrentTime, std::min(timed->Time.Value(), latestTime));
  }

  const auto rule = _rules.find(typeid(message));
  if (rule != _rules.end()) return rule->second(player, message);

  // The client may have missed changes in ReadOnly() while it was not connected, so it is sent again.
  if (As<SoftReconnectedRequest>(message)) player.PushReadOnly();

  if (_surroundings.AllowsDeveloperMessages) {
    if (As<CheatsClearDataRequest>(message)) {
      player.MakeNew();
      return Replies::Ok();
    }
    if (RunDeveloperMessage(player.State(), message)) return Replies::Ok();
  }
  return RunMessage(player.State(), message) ? Replies::Ok() : Replies::Error();
}

// Answers a client that starts the game, with the player's whole state.
Reply UserRoom::SignIn(Player& player) {
  // Set the player's clock first. The features need it in OnSignIn, where they catch up on the time that the player was
  // away.
  Try(player.Uid(), [&] { SetForward(player.State().Time().CurrentTime, Now()); });
  Notify(&Feature::OnSignIn, player);

  IValue state;
  const bool hasSucceeded = Try(player.Uid(), [&] {
    player.State().ReadOnly().Statistics[UserStatisticDescription::Enum().LastConnected].SetValue(Now());
    // The state contains ReadOnly(). Let the features update those values in it that change with the time.
    for (const auto& feature : _features) feature->BeforePush(player);
    state = player.HandOverState();
  });
  if (!hasSucceeded) return Replies::Error();
  return Right(std::move(state));
}

}  // namespace LocalServer
