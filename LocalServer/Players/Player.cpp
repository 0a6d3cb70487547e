#include "LocalServer/Players/Player.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <random>

#include "LocalGame/NewPlayer.h"
#include "LocalServer/Players/PlayerFile.h"
#include "LocalServer/Players/UserRoom.h"
#include "LocalServer/Vault.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/MessagePack/MessagePackWriter.h"
#include "Orvane.Local.Shared/Avatars/DefaultAvatars.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

// The first byte of what the server sends without being asked: an event, or ReadOnly(), the part of the player's state
// that the server writes.
enum PushKind : std::uint8_t { EventPush = 0, ReadOnlyPush = 6 };

Bytes EncodeForPush(const ReadOnlyData& readOnly) {
  BinaryWriteStream stream;
  stream.WriteByte(ReadOnlyPush);
  readOnly.WriteBinary(stream);
  return stream.ToArray();
}

// The client knows an event by its position in Events().
std::uint8_t IndexOfEvent(const IHandler<>& event) {
  for (std::uint8_t index = 0; Events().TryGetHandler(index); ++index) {
    if (Events().TryGetHandler(index) == &event) return index;
  }
  throw ArgumentError("The event is not one of Events().");
}

}  // namespace

const ClientEvents& Events() {
  static const ClientEvents events;
  return events;
}

Player::Player(UserRoom& room, std::string uid)
    : _room(room), _uid(std::move(uid)), _state(room.Metadata(), [this] { OnChange(); }) {
  if (!TryLoad()) {
    MakeNew();
    // Write the new player's file at once. If a later change can't be stored, the player goes back to this file.
    CommitStep();  // File only returns what was committed
    std::string file = File();
    _room._surroundings.Vault.Write({{PlayerFileOf(_uid), file}});
    RememberFile(std::move(file));
  }
  // ReadOnly() is the part of the state that the server writes. The client gets it with the whole state when the game
  // starts, and again after each change. So remember what it has got.
  _readOnlyAtClient = EncodeForPush(State().ReadOnly());
}

std::int64_t Player::PublicId() const {
  return PublicIdOf(_uid);
}

// The last 32 messages are remembered, each as one bit of _refusedBits (see CountMessage).
bool Player::HasRefused(std::int64_t index) const {
  const std::int64_t laterMessages = _nextIndex - 1 - index;
  const bool isRemembered = laterMessages >= 0 && laterMessages < 32;
  return isRemembered && (_refusedBits >> laterMessages & 1) != 0;
}

// Each bit of _refusedBits stands for one message, and is 1 if that message was refused. The lowest bit stands for the
// newest message.
void Player::CountMessage(bool isRefused) {
  ++_nextIndex;
  _refusedBits = _refusedBits << 1 | (isRefused ? 1 : 0);
  _isFileOutdated = true;
  OnChange();
}

bool Player::HasSameConfiguration() const {
  return _configuration == _room.Metadata().Version;
}

// Notes that the client has loaded the server's configuration.
void Player::NoteSameConfiguration() {
  _configuration = _room.Metadata().Version;
  _isFileOutdated = true;
  OnChange();
}

// SendPushes sends ReadOnly() after the next Store, because an empty _readOnlyAtClient means that the client has
// nothing yet.
void Player::PushReadOnly() {
  _readOnlyAtClient.reset();
  _mayReadOnlyDiffer = true;
  OnChange();
}

void Player::Store() {
  _room.TryStore();
}

// Tell adds the event's value.
BinaryWriteStream Player::BeginEvent(const IHandler<>& event) {
  BinaryWriteStream stream;
  stream.WriteByte(EventPush);
  stream.WriteByte(IndexOfEvent(event));
  return stream;
}

// The next CommitStep looks for changes, and the next tick calls the features' OnPlayerTick for this player.
void Player::OnChange() {
  _mayHaveChanged = _room._mayHaveChanged = true;
  _hasChangedSinceTick = true;
}

// Throws if the player has a value that the client couldn't read, such as a text that is too long.
void Player::CheckBounds() const {
  if (_mayHaveChanged) _state.CheckBounds();
}

// UserRoom calls this when a step has succeeded, such as a message of the player. From now on, RollBackStep returns to
// this state. The changes are written to the disk later.
void Player::CommitStep() {
  if (!_mayHaveChanged) return;
  _mayHaveChanged = false;

  // ReadOnly() is the part of the state that the server writes. SendPushes sends these changes to the client, which
  // makes all others by itself.
  _mayReadOnlyDiffer |= _state.HasReadOnlyChanged();
  const bool hasStateChanged = _state.Commit();
  const bool haveRecordsChanged = _records.Commit();
  _isFileOutdated |= hasStateChanged || haveRecordsChanged;

  // _newEvents has the events since the last CommitStep. They are sent to the client once the changes are on the disk.
  std::ranges::move(_newEvents, std::back_inserter(_events));
  _newEvents.clear();
}

// UserRoom calls this when a step has failed, such as a message that was refused. Returns to the last CommitStep.
void Player::RollBackStep() {
  if (!_mayHaveChanged) return;
  _state.RollBack();
  _records.RollBack();
  _newEvents.clear();
  _mayHaveChanged = false;  // comes last, because _state.RollBack has set it to true again (OnChange)
}

// The content of the player's file. It only has changes that were committed, because a step that is still running, such
// as a message, may fail. "refused" has one bit for each of the last 32 messages, so that the server knows how it has
// answered a message that the client sends again.
std::string Player::File() const {
  std::vector<std::pair<std::string_view, IValue>> records;
  for (const auto& [name, text] : _records.Committed()) records.emplace_back(name, StringValue(text));
  const Bytes file = WriteMessagePack(WrittenPairs{{"next_index", WriteMessagePack(LongValue(_nextIndex))},
                                                   {"refused", WriteMessagePack(LongValue(_refusedBits))},
                                                   {"configuration", WriteMessagePack(IntValue(_configuration))},
                                                   {"state", _state.Committed()},
                                                   {"records", WriteMessagePack(DictionaryValue(std::move(records)))}});
  return {file.begin(), file.end()};
}

void Player::RememberFile(std::string file) {
  _file = std::move(file);
  _isFileOutdated = false;
}

// Takes back all that has changed since the player's file was written last.
void Player::ReturnToFile() {
  // Drop all events that still wait to be sent, because the client must not hear of what is taken back.
  _newEvents.clear();  // those of the last step, such as a message
  _events.clear();     // those of all steps before

  // _file has kept the content of the player's file in memory.
  const bool mayDifferFromFile = _isFileOutdated || _mayHaveChanged;
  if (!mayDifferFromFile) return;
  const bool isRestored = TryRead(_file);
  if (!isRestored) throw FormatError("The player can't be read back.");
}

// ReadOnly() is the part of the state that the server writes. A client with another configuration couldn't read it, and
// gets nothing.
bool Player::NeedsPush() const {
  return _mayReadOnlyDiffer && HasSameConfiguration() && EncodeForPush(State().ReadOnly()) != _readOnlyAtClient;
}

// Sends the events and, before them, ReadOnly(): the part of the state that the server writes.
void Player::SendPushes() {
  const std::vector<Bytes> events = std::exchange(_events, {});
  if (!HasSameConfiguration()) return;  // a client with another configuration would misunderstand everything

  if (NeedsPush()) {
    _readOnlyAtClient = EncodeForPush(State().ReadOnly());
    _room.Pushed.Raise(_uid, *_readOnlyAtClient);
  }
  _mayReadOnlyDiffer = false;  // the client has the newest one now
  for (const Bytes& event : events) _room.Pushed.Raise(_uid, event);
}

// The client starts the game with this state. The server replaces its own by what it reads from the same value, so that
// both go on from exactly the same state.
IValue Player::HandOverState() {
  IValue state = State().WriteValue();
  _state.Read(state);

  // ReadOnly() is a part of this state, so SendPushes needn't send it once more.
  _readOnlyAtClient = EncodeForPush(State().ReadOnly());
  return state;
}

// Lets the player begin the game, or begin it anew.
void Player::MakeNew() {
  const UserRoom::Surroundings& surroundings = _room._surroundings;
  auto state = std::make_unique<UserClientData>(surroundings.Metadata);
  std::random_device device;
  const std::uint64_t randomSeed = std::uint64_t{device()} << 32 | device();
  Zendrik::LocalGame::SetUpNewPlayer(*state, surroundings.Seed.value_or(randomSeed), _room.Now(), surroundings.StartAt);

  state->PublicId().SetValue(PublicId());
  state->Name().SetValue(fmt::format("Rookie {}", (PublicId() - FirstPublicId) % 1'000'000));
  state->Avatar().SetValue(std::string(DefaultAvatars[0]));
  const UserStatistics& statistics = UserStatisticDescription::Enum();
  state->ReadOnly().Statistics[statistics.CreatedTime].SetValue(_room.Now());
  // Players who start further on in the game (StartAt) already have a character.
  state->ReadOnly().Statistics[statistics.IsFirstCustomizeCompleted].SetValue(
      state->GetCounter("first_customization_complete").Amount());
  _state.Replace(std::move(state));
  _records.Clear();

  // Until a new player's client has told which configuration it has loaded, assume that it is the server's.
  _configuration = surroundings.Metadata.Version;
}

// A file that doesn't fit this version of the game is renamed, so that it is kept, but not read again.
bool Player::TryLoad() {
  const Vault& vault = _room._surroundings.Vault;
  const std::optional<std::string> file = vault.Read(PlayerFileOf(_uid));
  if (!file) return false;

  std::string reason = "its state can't be read";
  try {
    if (TryRead(*file)) return true;
  } catch (const Error& error) {
    reason = error.what();
  }
  vault.PutAside(PlayerFileOf(_uid),
                 fmt::format("the player no longer fits this version of the game and starts anew ({})", reason));
  return false;
}

// `file` is the content of the player's file. Returns false or throws if it doesn't fit. This is also called to take
// back changes that could not be written to the disk.
bool Player::TryRead(std::string file) {
  const IValue stored = MessagePackDecoder::Decode(Bytes(file.begin(), file.end()));
  Records::Texts texts;
  for (const auto& [name, text] : stored["records"].AsMap()) texts[name.AsString()] = text.AsString();
  if (!stored["state"].IsDictionary()) return false;
  _state.Read(stored["state"]);  // throws if the configuration no longer has something that is stored, such as a quest
  _records.Load(std::move(texts));
  CheckBounds();  // throws if the client couldn't read one of the values

  // Read the number of the next message only now. If something above has failed, the player begins anew, and their
  // messages are counted from 0 again.
  ReadNumbers(stored);

  CommitStep();                   // if the next step fails, the player goes back to this state
  RememberFile(std::move(file));  // if the disk can't be written later, the player goes back to this file
  return true;
}

// Files of older versions only have the first of these numbers. The other two are then 0.
void Player::ReadNumbers(const IValue& stored) {
  _nextIndex = stored["next_index"].AsLong();

  std::int64_t refused = 0;        // has a bit for each of the last messages
  std::int32_t configuration = 0;  // the version that the player's client has loaded
  stored.TryGetNode("refused").TryAsLong(refused);
  stored.TryGetNode("configuration").TryAsInt(configuration);
  _refusedBits = static_cast<std::uint32_t>(refused);
  _configuration = configuration;
}

}  // namespace LocalServer
