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

std::unique_ptr<UserMessage> ToUserMessage(std::unique_ptr<Message> message) {
  auto* const userMessage = dynamic_cast<UserMessage*>(message.get());
  if (userMessage) message.release();
  return std::unique_ptr<UserMessage>(userMessage);
}

template <class T>
const T* As(const UserMessage& message) {
  return dynamic_cast<const T*>(&message);
}

// The clock is never set back: otherwise the same day could begin twice, and the player would get its gifts again.
void SetForward(LongData& clock, std::int64_t time) {
  clock.SetValue(std::max(time, clock.Value()));
}

// Some messages contain the time of what the player has done: "dice_roll" at 12:05, for example.
void SetClockByMessage(Player& player, const UserMessage& message, std::int64_t latestTime) {
  const auto* const timed = As<MessageWithTime>(message);
  if (timed) SetForward(player.State().Time().CurrentTime, std::min(timed->Time.Value(), latestTime));
}

// The content of this message couldn't be read. Returns a message in its place that the server refuses, so that the
// client gets a reply and can go on with its next message.
std::unique_ptr<UserMessage> MakeRefusable(const UserMessage& message) {
  // A client's first message, the greeting, has no number. Return an empty greeting, which Greet refuses.
  const bool isGreeting = As<ConnectionInitRequest>(message);
  if (isGreeting) return std::make_unique<ConnectionInitRequest>();

  const std::int64_t number = message.Index.Value();
  const bool hasNumber = number >= 0;
  if (!hasNumber) return nullptr;
  auto unreadable = std::make_unique<UnreadableMessage>();
  unreadable->Index.SetValue(number);
  return unreadable;
}

}  // namespace

Reply UserRoom::Handle(const std::string& uid, const std::string& type, BinaryReadStream& fields) {
  try {
    // With a greeting, a client tells which configuration it has loaded. If this isn't the server's configuration, the
    // server would misunderstand all other messages, and so refuses them.
    const bool isGreeting = type == ConnectionInitRequest().Type();
    if (!isGreeting && !PlayerOf(uid).HasSameConfiguration()) return Replies::OtherConfiguration();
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

// If the message can't be read, returns another one in its place, which the server refuses, or null if not even the
// number of the message can be read.
std::unique_ptr<UserMessage> UserRoom::Read(const std::string& type, BinaryReadStream& fields) const {
  // Developers' messages are read even if the server doesn't allow them. Then Apply refuses them.
  std::unique_ptr<UserMessage> message =
      ToUserMessage(BuildUserRoomMessage(Metadata(), type, /*withDeveloperMessages=*/true));
  const bool isTypeKnown = message != nullptr;
  if (!isTypeKnown) message = std::make_unique<UnreadableMessage>();  // has only a number, and is refused

  // The first field of a message is its number. So the number may be there even if reading fails later.
  constexpr std::int64_t noNumber = -1;  // MakeRefusable checks whether there is a number
  message->Index.SetValue(noNumber);
  const bool isRead = message->ReadImage(fields);
  if (!isRead) return MakeRefusable(*message);
  return message;
}

// The reply is a list with a pair for each message: whether the message was accepted, and its own reply.
Reply UserRoom::AnswerBatch(const std::string& uid, BinaryReadStream& fields) {
  SendMessagesRequest batch;
  if (!batch.ReadImage(fields)) return Replies::OutOfSync();

  std::vector<std::unique_ptr<UserMessage>> messages;
  for (const ByteArrayData& element : batch.Messages) {
    const Bytes encoded = element.Value().value_or(Bytes());
    BinaryReadStream stream(encoded);
    std::string type;
    const bool hasType = stream.TryReadString(type, GameServer::MaxTypeLength);
    messages.push_back(hasType ? Read(type, stream) : nullptr);  // Answer refuses a message that is null
  }

  std::vector<IValue> pairs;
  for (const Reply& reply : Answer(uid, messages)) {
    pairs.push_back(ListValue({BoolValue(reply.IsRight()), reply.IsRight() ? reply.AsRight() : reply.AsLeft()}));
  }
  return Right(ListValue(std::move(pairs)));
}

// The server's argument --start-at lets new players begin further on in the game.
void UserRoom::LogIfStartAtIsIgnored(const std::string& uid) const {
  const bool isLoaded = _players.contains(uid);  // if so, say nothing, or it would be logged at each message
  const bool hasPlayedBefore = _everybody.contains(PublicIdOf(uid));
  if (isLoaded || !hasPlayedBefore || _surroundings.StartAt.empty()) return;
  Engine::Log::Message(fmt::format("{} has a game already, and goes on with it: \"{}\" is for new players.", uid,
                                   _surroundings.StartAt));
}

// The server's clock is far behind if the machine's date was set back, and the file with its last time was lost.
void UserRoom::CatchUpWithClockOf(const Player& player) {
  const std::int64_t playersTime = player.State().Time().Now();
  const bool isFarBehind = Now() + MaxTimeAhead < playersTime;
  if (isFarBehind) SetClockForward(playersTime);
}

std::vector<Reply> UserRoom::Answer(const std::string& uid, Messages messages) {
  LogIfStartAtIsIgnored(uid);  // the server's option --start-at is only for new players
  Player& player = PlayerOf(uid);
  CatchUpWithClockOf(player);  // sets the server's clock forward if it is far behind the player's

  std::vector<Reply> replies;
  AfterStore afterStore;  // AnswerInTurn notes here what can only be done once the changes are stored
  for (const std::unique_ptr<UserMessage>& message : messages) {
    replies.push_back(AnswerInTurn(player, message.get(), afterStore));
  }

  // If the disk can't be written, Store throws, and takes back all that these messages have done.
  Store();
  if (afterStore.MarksAsOnline) MarkAsOnline(player);
  for (const std::string& line : afterStore.LogLines) Engine::Log::Message(line);
  return replies;
}

// The message is null if its number can't be read. `afterStore` collects what is done once all changes are stored.
Reply UserRoom::AnswerInTurn(Player& player, const UserMessage* message, AfterStore& afterStore) {
  if (!message) return Replies::OutOfSync();
  if (As<ConnectionInitRequest>(*message)) return Greet(player, *message);  // a greeting has no number

  // A client numbers its messages. The server runs them in this order, and each of them once.
  const std::int64_t number = message->Index.Value();
  const bool isEarlierOneMissing = number > player.NextIndex();
  if (isEarlierOneMissing) return Replies::OutOfSync();
  const bool wasRunBefore = number < player.NextIndex();
  if (wasRunBefore) return AnswerAgain(player, *message, afterStore);
  return AnswerNext(player, *message, afterStore);
}

Reply UserRoom::AnswerNext(Player& player, const UserMessage& message, AfterStore& afterStore) {
  Reply reply = Run(player, message);
  player.CountMessage(/*isRefused=*/reply.IsLeft());

  // Once all changes are stored, Answer marks the player as online, and writes the message to the log.
  const bool startsGame = As<GetUserDataRequest>(message);
  const bool hasReconnected = As<SoftReconnectedRequest>(message);
  if (startsGame || hasReconnected) afterStore.MarksAsOnline = true;
  if (_surroundings.LogsMessages) {
    afterStore.LogLines.push_back(fmt::format("{} {} {} {}", player.Uid(), reply.IsRight() ? "ran" : "refused",
                                              message.Type(), message.ToString()));
  }
  return reply;
}

// The client sends this message again, because the line was cut before it got the reply.
Reply UserRoom::AnswerAgain(Player& player, const UserMessage& message, AfterStore& afterStore) {
  // No message is run twice, except this one: the client has reconnected once more, and the features have to know.
  const bool hasReconnected = As<SoftReconnectedRequest>(message);
  if (hasReconnected) {
    Run(player, message);
    afterStore.MarksAsOnline = true;
  }
  // The client is told what became of the message the first time. Duplicate means that it was accepted.
  const bool wasRefused = player.HasRefused(message.Index.Value());
  return wasRefused ? Replies::Error() : Replies::Duplicate();
}

// The next Serve calls the features' OnArrive. By then, the reply has been sent.
void UserRoom::MarkAsOnline(Player& player) {
  SetOnline(player, true);
  std::erase(_arriving, &player);
  _arriving.push_back(&player);
}

// The client has just connected. It numbers its messages, and is told which number the server expects next (NextIndex),
// so that it sends again what was lost.
Reply UserRoom::Greet(Player& player, const UserMessage& message) {
  const auto& greeting = static_cast<const ConnectionInitRequest&>(message);
  // DataVersion is the version of the format in which the state is sent, and MetadataVersion that of the configuration.
  if (greeting.DataVersion.Value() != IUser::DataVersion) return Replies::Error();
  if (greeting.MetadataVersion.Value() != Metadata().Version) return Replies::OtherConfiguration();

  // Handle only accepts messages from a client that has the server's configuration.
  if (!player.HasSameConfiguration()) player.NoteSameConfiguration();
  return Right(ListValue({LongValue(player.NextIndex()), BoolValue(_surroundings.AllowsDeveloperMessages)}));
}

// If Apply or one of the features fails, Try takes back all that was changed, and the message is refused.
Reply UserRoom::Run(Player& player, const UserMessage& message) {
  const bool startsGame = As<GetUserDataRequest>(message);
  if (startsGame) return SignIn(player);
  const bool hasReconnected = As<SoftReconnectedRequest>(message);
  if (hasReconnected) Notify(&Feature::OnReconnect, player);

  Reply reply = Replies::Error();  // stays if Apply throws
  const bool hasSucceeded = Try(fmt::format("{} of {}", message.Type(), player.Uid()), [&] {
    reply = Apply(player, message);
    const bool isAccepted = reply.IsRight();
    if (isAccepted) TellFeatures(player, message);
    return isAccepted;
  });

  const bool hasFeatureFailed = reply.IsRight() && !hasSucceeded;
  return hasFeatureFailed ? Replies::Error() : reply;
}

// Features have registered the functions in _actionHooks by AfterAction.
void UserRoom::TellFeatures(Player& player, const UserMessage& message) {
  if (const auto* const request = As<ActionMakeRequest>(message)) {
    const auto [first, end] = _actionHooks.equal_range(request->Action.Value()->Id());
    for (auto hook = first; hook != end; ++hook) hook->second(player);
  }
  for (const auto& feature : _features) feature->AfterMessage(player, message);
}

// If this returns an error, the caller takes back what was changed.
Reply UserRoom::Apply(Player& player, const UserMessage& message) {
  // Don't let the player's clock get far ahead of the server's: the player would get energy and gifts too early.
  SetClockByMessage(player, message, /*latestTime=*/Now() + MaxTimeAhead);

  const auto rule = _rules.find(typeid(message));
  const bool hasFeatureRule = rule != _rules.end();
  if (hasFeatureRule) return rule->second(player, message);

  // A client that has reconnected may have missed changes in ReadOnly(), the part of the player's state that the server
  // writes.
  const bool hasReconnected = As<SoftReconnectedRequest>(message);
  if (hasReconnected) player.PushReadOnly();

  // All other kinds of messages only change the player's own state.
  const bool isDone = TryApplyForDeveloper(player, message) || RunMessage(player.State(), message);
  return isDone ? Replies::Ok() : Replies::Error();
}

bool UserRoom::TryApplyForDeveloper(Player& player, const UserMessage& message) {
  if (!_surroundings.AllowsDeveloperMessages) return false;
  if (As<CheatsClearDataRequest>(message)) {
    player.MakeNew();
    return true;
  }
  return RunDeveloperMessage(player.State(), message);
}

// The client starts the game, and gets the player's whole state.
Reply UserRoom::SignIn(Player& player) {
  // The features need the player's clock in OnSignIn, where they catch up on the time that the player was away.
  Try(player.Uid(), [&] { SetForward(player.State().Time().CurrentTime, Now()); });
  Notify(&Feature::OnSignIn, player);

  IValue state;
  const bool hasSucceeded = Try(player.Uid(), [&] {
    player.State().ReadOnly().Statistics[UserStatisticDescription::Enum().LastConnected].SetValue(Now());
    // Some values in the state change with the time. BeforePush brings them up to date.
    for (const auto& feature : _features) feature->BeforePush(player);
    state = player.HandOverState();
  });
  if (!hasSucceeded) return Replies::Error();
  return Right(std::move(state));
}

}  // namespace LocalServer
