#include "LocalServer/Players/UserRoom.h"

#include <fmt/format.h>

#include "Engine/Log/Log.h"
#include "LocalServer/GameServer.h"
#include "LocalServer/Players/Replies.h"
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

enum PushKind : std::uint8_t { EventPush = 0, ImagePush = 6 };
constexpr std::uint8_t RestartTsChanged = 1;  // its place among the ClientEvents

Bytes PushOf(const ReadOnlyData& serverOwned) {
  BinaryWriteStream stream;
  stream.WriteByte(ImagePush);
  serverOwned.WriteBinary(stream);
  return stream.ToArray();
}

}  // namespace

Reply UserRoom::Handle(const std::string& uid, const std::string& type, BinaryReadStream& fields) {
  try {
    if (type == SendMessagesRequest().Type()) return AnswerBatch(uid, fields);
    const std::unique_ptr<UserMessage> message = Read(type, fields);
    return Answer(uid, {&message, 1}).front();
  } catch (const std::exception& error) {
    // Such as a full disk. What is not stored has not happened.
    Engine::Log::Error(fmt::format("{} can't be served: {}", uid, error.what()));
    _players.erase(uid);
    return Replies::OutOfSync();
  }
}

Player& UserRoom::PlayerOf(const std::string& uid) {
  return _players.try_emplace(uid, _surroundings, uid).first->second;
}

void UserRoom::AnnounceRestart(std::int64_t time) {
  BinaryWriteStream stream;
  stream.WriteByte(EventPush);
  stream.WriteByte(RestartTsChanged);
  stream.WriteLong(time);
  for (const auto& [uid, player] : _players) _push(uid, stream.ToArray());
}

// Developers' messages are read even where they are refused, for they too use up their number.
std::unique_ptr<UserMessage> UserRoom::Read(const std::string& type, BinaryReadStream& fields) const {
  std::unique_ptr<Message> message = BuildUserRoomMessage(_surroundings.Metadata, type, true);
  if (!dynamic_cast<UserMessage*>(message.get()) || !message->ReadImage(fields)) return nullptr;
  return std::unique_ptr<UserMessage>(static_cast<UserMessage*>(message.release()));
}

Reply UserRoom::AnswerBatch(const std::string& uid, BinaryReadStream& fields) {
  SendMessagesRequest batch;
  if (!batch.ReadImage(fields)) return Replies::Error();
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

std::vector<Reply> UserRoom::Answer(const std::string& uid, Player::Messages messages) {
  Player& player = PlayerOf(uid);
  const Bytes before = PushOf(player.State().ReadOnly());
  std::vector<Reply> replies = player.Answer(messages);
  const Bytes after = PushOf(player.State().ReadOnly());
  // Whoever comes back may have missed a push; whoever asks for the whole state needs none.
  const auto has = [&]<class T>(const T&) {
    return std::ranges::any_of(messages, [](const auto& message) { return dynamic_cast<const T*>(message.get()); });
  };
  const bool getsAll = messages.size() == 1 && has(GetUserDataRequest());
  if (has(SoftReconnectedRequest()) || (after != before && !getsAll)) _push(uid, after);
  return replies;
}

}  // namespace LocalServer
