// How the room answers its players' messages.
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

// Only its number could be read. No rule knows it, so it is refused in its turn.
struct UnreadableMessage : UserMessage {
  std::string_view Type() const override { return "unreadable"; }
};

template <class T>
const T* As(const UserMessage& message) {
  return dynamic_cast<const T*>(&message);
}

// It never goes back. Or a day that had begun would begin once more, and give again what it brings.
void GoOnTo(std::int64_t time, LongData& clock) {
  clock.SetValue(std::max(time, clock.Value()));
}

}  // namespace

Reply UserRoom::Handle(const std::string& uid, const std::string& type, BinaryReadStream& fields) {
  try {
    if (type != ConnectionInitRequest().Type() && !PlayerOf(uid).IsUpToDate()) return Replies::OtherConfiguration();
    if (type == SendMessagesRequest().Type()) return AnswerBatch(uid, fields);
    const std::unique_ptr<UserMessage> message = Read(type, fields);
    return Answer(uid, {&message, 1}).front();
  } catch (const std::system_error& error) {
    // Such as a full disk. What is not stored has not happened.
    Engine::Log::Error(fmt::format("The game of {} can't be stored: {}", uid, error.what()));
    return Replies::NotStored();
  } catch (const std::exception& error) {
    Engine::Log::Error(fmt::format("{} can't be served: {}", uid, error.what()));
    return Replies::OutOfSync();
  }
}

// Developers' messages are read even where they are refused.
std::unique_ptr<UserMessage> UserRoom::Read(const std::string& type, BinaryReadStream& fields) const {
  std::unique_ptr<Message> built = BuildUserRoomMessage(Metadata(), type, true);
  std::unique_ptr<UserMessage> message = std::make_unique<UnreadableMessage>();
  if (dynamic_cast<UserMessage*>(built.get())) message.reset(static_cast<UserMessage*>(built.release()));
  // The number comes first, and stays where the rest can't be read.
  message->Index.SetValue(-1);
  if (message->ReadImage(fields)) return message;
  if (As<ConnectionInitRequest>(*message)) return std::make_unique<ConnectionInitRequest>();
  if (message->Index.Value() < 0) return nullptr;
  auto unreadable = std::make_unique<UnreadableMessage>();
  unreadable->Index.SetValue(message->Index.Value());
  return unreadable;
}

Reply UserRoom::AnswerBatch(const std::string& uid, BinaryReadStream& fields) {
  SendMessagesRequest batch;
  if (!batch.ReadImage(fields)) return Replies::OutOfSync();
  std::vector<std::unique_ptr<UserMessage>> messages;
  for (const ByteArrayData& element : batch.Messages) {
    const Bytes encoded = element.Value().value_or(Bytes());
    BinaryReadStream stream(encoded);
    std::string type;
    messages.push_back(stream.TryReadString(type, GameServer::MaxTypeLength) ? Read(type, stream) : nullptr);
  }
  std::vector<IValue> pairs;
  for (const Reply& reply : Answer(uid, messages)) {
    pairs.push_back(ListValue({BoolValue(reply.IsRight()), reply.IsRight() ? reply.AsRight() : reply.AsLeft()}));
  }
  return Right(ListValue(std::move(pairs)));
}

std::vector<Reply> UserRoom::Answer(const std::string& uid, Messages messages) {
  SettleOutsideChanges();
  if (!_players.contains(uid) && _everybody.contains(PublicIdOf(uid)) && !_surroundings.StartAt.empty()) {
    Engine::Log::Message(fmt::format("{} has a game already, and goes on with it: \"{}\" is for new players.", uid,
                                     _surroundings.StartAt));
  }
  Player& player = PlayerOf(uid);
  // No message brings them so far ahead: they have played before this server noted its time.
  if (player.State().Time().Now() > Now() + MaxTimeAhead) GoOnFrom(player.State().Time().Now());
  std::vector<Reply> replies;
  std::vector<std::string> lines;
  bool arrives = false;
  for (const std::unique_ptr<UserMessage>& message : messages) {
    if (message && As<ConnectionInitRequest>(*message)) {
      replies.push_back(Greet(player, *message));
    } else if (!message || message->Index.Value() > player.NextIndex()) {
      replies.push_back(Replies::OutOfSync());
    } else if (message->Index.Value() < player.NextIndex()) {
      replies.push_back(player.HasRefused(message->Index.Value()) ? Replies::Error() : Replies::Duplicate());
      // The first answer may have been lost with another connection.
      if (As<SoftReconnectedRequest>(*message)) {
        Run(player, *message);
        arrives = true;
      }
    } else {
      replies.push_back(Run(player, *message));
      player.CountMessage(replies.back().IsLeft());
      _settled[&player] = true;
      arrives |= As<GetUserDataRequest>(*message) || As<SoftReconnectedRequest>(*message);
      if (_surroundings.LogsMessages) {
        lines.push_back(fmt::format("{} {} {} {}", uid, replies.back().IsRight() ? "ran" : "refused", message->Type(),
                                    message->ToString()));
      }
    }
  }
  Commit();
  if (arrives) {
    SetOnline(player, true);
    std::erase(_arriving, &player);
    _arriving.push_back(&player);
  }
  for (const std::string& line : lines) Engine::Log::Message(line);
  return replies;
}

Reply UserRoom::Greet(Player& player, const UserMessage& message) {
  const auto& init = static_cast<const ConnectionInitRequest&>(message);
  if (init.DataVersion.Value() != IUser::DataVersion) return Replies::Error();
  if (init.MetadataVersion.Value() != Metadata().Version) return Replies::OtherConfiguration();
  if (std::exchange(player._configuration, Metadata().Version) != Metadata().Version) _settled[&player] = true;
  return Right(ListValue({LongValue(player.NextIndex()), BoolValue(_surroundings.AllowsDeveloperMessages)}));
}

Reply UserRoom::Run(Player& player, const UserMessage& message) {
  if (As<GetUserDataRequest>(message)) return SignIn(player);
  if (As<SoftReconnectedRequest>(message)) Notify(&Feature::OnReconnect, player);
  Reply reply = Replies::Error();
  const bool hasHappened = Try(fmt::format("{} of {}", message.Type(), player.Uid()), [&] {
    reply = Apply(player, message);
    if (reply.IsLeft()) return false;
    if (const auto* made = As<ActionMakeRequest>(message)) {
      const auto [first, end] = _actionHooks.equal_range(made->Action.Value()->Id());
      for (auto hook = first; hook != end; ++hook) hook->second(player);
    }
    for (const auto& feature : _features) feature->AfterMessage(player, message);
    return true;
  });
  return hasHappened || reply.IsLeft() ? reply : Replies::Error();
}

Reply UserRoom::Apply(Player& player, const UserMessage& message) {
  if (const auto* timed = As<MessageWithTime>(message)) {
    // A client whose clock is wrong gains nothing by it, and loses nothing.
    GoOnTo(std::min(timed->Time.Value(), Now() + MaxTimeAhead), player.State().Time().CurrentTime);
  }
  if (const auto rule = _rules.find(typeid(message)); rule != _rules.end()) return rule->second(player, message);
  // Whoever comes back may have missed a push.
  if (As<SoftReconnectedRequest>(message)) player.PushImage();
  if (_surroundings.AllowsDeveloperMessages) {
    if (As<CheatsClearDataRequest>(message)) {
      player.MakeNew();
      return Replies::Ok();
    }
    if (RunDeveloperMessage(player.State(), message)) return Replies::Ok();
  }
  return RunMessage(player.State(), message) ? Replies::Ok() : Replies::Error();
}

Reply UserRoom::SignIn(Player& player) {
  Try(player.Uid(), [&] {
    GoOnTo(Now(), player.State().Time().CurrentTime);
    return true;
  });
  Notify(&Feature::OnSignIn, player);
  IValue state;
  const bool hasHappened = Try(player.Uid(), [&] {
    player.State().ReadOnly().Statistics[UserStatisticDescription::Enum().LastConnected].SetValue(Now());
    player.PushImage();
    Settle();
    state = player.HandOverState();
    return true;
  });
  if (!hasHappened) return Replies::Error();
  // Whoever gets the whole state needs no image.
  player._pushes.HasImage = false;
  player._imageAtClient = player._settled.Image;
  return Right(std::move(state));
}

}  // namespace LocalServer
