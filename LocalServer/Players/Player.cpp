#include "LocalServer/Players/Player.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <random>

#include "Engine/Log/Log.h"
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

enum PushKind : std::uint8_t { EventPush = 0, ImagePush = 6 };

// Encodes the part of a player's state that the server owns, as it is sent to the client.
Bytes EncodeImage(const ReadOnlyData& serverOwned) {
  BinaryWriteStream stream;
  stream.WriteByte(ImagePush);
  serverOwned.WriteBinary(stream);
  return stream.ToArray();
}

// Encodes data for the player's file. Returns no bytes if all values are the default ones.
Bytes EncodeForFile(const IData& data) {
  // WriteBinary throws if a value is out of its bounds, which WriteValue doesn't check.
  BinaryWriteStream unused;
  data.WriteBinary(unused);

  const IValue value = data.WriteValue();
  return value.IsNull() ? Bytes() : WriteMessagePack(value);
}

}  // namespace

const ClientEvents& Events() {
  static const ClientEvents events;
  return events;
}

Player::Player(UserRoom& room, std::string uid) : _room(room), _uid(std::move(uid)) {
  // Keeps Touch from telling the room about this player before the player is complete.
  _isTouched = true;
  if (!TryLoad()) {
    MakeNew();
    Settle(TakeSnapshot());
    _room._surroundings.Vault.Write({{PlayerFileOf(_uid), File()}});
  }
  _stored = _settled;
  _imageAtClient = _settled.Image;
}

Player::~Player() {
  _isTouched = true;  // keeps Touch from telling the room about a player who is being destroyed
  Replace(nullptr);
}

std::int64_t Player::PublicId() const {
  return PublicIdOf(_uid);
}

bool Player::HasRefused(std::int64_t index) const {
  const std::int64_t laterMessages = _settled.NextIndex - 1 - index;
  const bool isRemembered = laterMessages >= 0 && laterMessages < 32;
  return isRemembered && (_settled.Refused >> laterMessages & 1) != 0;
}

bool Player::IsUpToDate() const {
  return _configuration == _room.Metadata().Version;
}

// Notes that the player's next message was run or refused. The lowest bit of Refused stands for this message.
void Player::CountMessage(bool isRefused) {
  ++_settled.NextIndex;
  _settled.Refused = _settled.Refused << 1 | (isRefused ? 1 : 0);
}

void Player::PushImage() {
  _wantsImage = true;
  Touch();
}

void Player::Store() {
  _room.Change([] {});  // any change also stores those that were made before
}

// Begins a message that tells the client about an event. The client knows the event by its index in Events().
BinaryWriteStream Player::BeginEvent(const IHandler<>& event) {
  std::uint8_t index = 0;
  while (Events().TryGetHandler(index) != &event) {
    ++index;
    if (!Events().TryGetHandler(index)) throw ArgumentError("The event is not one of Events().");
  }

  BinaryWriteStream stream;
  stream.WriteByte(EventPush);
  stream.WriteByte(index);
  return stream;
}

// Notes that this player may have changed.
void Player::Touch() {
  _nextTick = 0;  // has the features look at the player in the next tick
  if (_isTouched) return;
  _isTouched = true;
  _room._touched.push_back(this);
}

void Player::OnStateChanged(Replication::DataObserver&) {
  _hasStateChanged = true;
  Touch();
}

// Returns whether the part of the state that the server owns has changed since the last Settle or Revert.
bool Player::HasServersPartChanged() const {
  const IData* const serversPart = &_state->ReadOnly();
  for (const Part& part : _parts) {
    if (&part.Data == serversPart) return part.Observer.HasChanged();
  }
  return false;
}

// Returns whether the client has to be sent a new image of the part that the server owns.
bool Player::NeedsImage() const {
  return _wantsImage || (HasServersPartChanged() && EncodeImage(_state->ReadOnly()) != _settled.Image);
}

// Encodes the player as they are now. What hasn't changed is copied from _settled, which is faster. Throws if a value
// can't be encoded.
Player::Snapshot Player::TakeSnapshot() {
  return {.NextIndex = _settled.NextIndex,
          .Refused = _settled.Refused,
          .State = _hasStateChanged ? WriteState() : _settled.State,
          .Texts = _records.Write(),
          .Image = HasServersPartChanged() ? EncodeImage(_state->ReadOnly()) : _settled.Image};
}

// Encodes the state for the player's file. Only parts that have changed since the last call are encoded again.
Bytes Player::WriteState() {
  WrittenPairs pairs;
  for (Part& part : _parts) {
    const bool isOutdated = part.Observer.HasChanged() || !part.Written;
    if (isOutdated) part.Written = EncodeForFile(part.Data);

    const bool isDefault = part.Written->empty();
    if (!isDefault) pairs.emplace_back(part.Key, *part.Written);
  }
  return WriteMessagePack(pairs);
}

// Accepts all changes since the last call. The snapshot is the player with these changes. Returns whether the player's
// file has to be written.
bool Player::Settle(Snapshot snapshot) {
  const bool hasChanged = _hasStateChanged || snapshot.Texts != _settled.Texts;
  _settled = std::move(snapshot);

  // The client is told only when the player is stored.
  _pushes.HasImage |= _wantsImage;
  std::ranges::move(_told, std::back_inserter(_pushes.Events));

  ForgetChanges();
  return hasChanged;
}

// Takes back all changes since the last Settle.
void Player::Revert() {
  _isTouched = true;  // keeps Touch from reporting the state that is read back as a new change
  if (_hasStateChanged) {
    const bool isRestored = TryTake(MessagePackDecoder::Decode(_settled.State));
    if (!isRestored) throw FormatError("The state can't be read back.");
  }
  _records.Reset(_settled.Texts);
  ForgetChanges();
}

// Begins to watch for new changes.
void Player::ForgetChanges() {
  _isTouched = _hasStateChanged = _wantsImage = false;
  _told.clear();
  for (Part& part : _parts) part.Observer.CompleteChanges();
}

// Returns the content of the player's file.
std::string Player::File() const {
  std::vector<std::pair<std::string_view, IValue>> records;
  for (const auto& [name, text] : _settled.Texts) records.emplace_back(name, StringValue(text));
  const Bytes file = WriteMessagePack(WrittenPairs{{"next_index", WriteMessagePack(LongValue(_settled.NextIndex))},
                                                   {"refused", WriteMessagePack(LongValue(_settled.Refused))},
                                                   {"configuration", WriteMessagePack(IntValue(_configuration))},
                                                   {"state", _settled.State},
                                                   {"records", WriteMessagePack(DictionaryValue(std::move(records)))}});
  return {file.begin(), file.end()};
}

void Player::OnStored() {
  _stored = _settled;
}

// Takes back all changes since the player was last stored, because the disk can't be written.
void Player::OnNotStored() {
  _settled = _stored;
  _pushes = {};
  _hasStateChanged = true;  // has Revert read the state from _settled
  Revert();
}

// Sends the client the image and the events that belong to the changes which have just been stored.
void Player::SendPushes() {
  const Pushes pushes = std::exchange(_pushes, {});
  if (!IsUpToDate()) return;  // the client would misunderstand them

  const bool isImageOutdated = _settled.Image != _imageAtClient;
  if (pushes.HasImage || isImageOutdated) {
    _imageAtClient = _settled.Image;
    _room.Pushed.Raise(_uid, _imageAtClient);
  }
  for (const Bytes& event : pushes.Events) _room.Pushed.Raise(_uid, event);
}

// Returns the whole state for the client. The server reads its own state from the same value as the client does, so
// that both go on from exactly the same state.
IValue Player::HandOverState() {
  IValue state = _state->WriteValue();
  const bool isRead = TryTake(state);
  if (!isRead) throw FormatError("The state can't be read back.");
  return state;
}

// Gives the player the state of somebody who begins the game, and no records.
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
  state->ReadOnly().Statistics[statistics.IsFirstCustomizeCompleted].SetValue(
      state->GetCounter("first_customization_complete").Amount());
  Replace(std::move(state));
  _records.Reset({});
  _configuration = surroundings.Metadata.Version;
}

// Returns false if there is no file of this player, or if the file doesn't fit this version of the game. Puts such a
// file aside.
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
  _isTouched = true;  // TryRead may have reset this, but the player isn't complete yet
  return false;
}

// Fills the player from the content of their file. Returns false or throws if the content doesn't fit.
bool Player::TryRead(const std::string& file) {
  const IValue stored = MessagePackDecoder::Decode(Bytes(file.begin(), file.end()));
  Records::Texts texts;
  for (const auto& [name, text] : stored["records"].AsMap()) texts[name.AsString()] = text.AsString();
  const bool hasState = stored["state"].IsDictionary() && TryTake(stored["state"]);
  if (!hasState) return false;

  _records.Reset(texts);
  Settle(TakeSnapshot());
  _settled.NextIndex = stored["next_index"].AsLong();

  // Files of older versions lack these two values, which then stay 0.
  std::int64_t refused = 0;
  stored.TryGetNode("refused").TryAsLong(refused);
  _settled.Refused = static_cast<std::uint32_t>(refused);
  stored.TryGetNode("configuration").TryAsInt(_configuration);
  return true;
}

// Replaces the state by the one in the value. Returns false, and keeps the old state, if the value doesn't fit.
bool Player::TryTake(const IValue& value) {
  auto state = std::make_unique<UserClientData>(_room.Metadata());
  if (!state->ReadValue(value)) return false;
  Replace(std::move(state));
  return true;
}

// Replaces the state, and begins to watch the new one for changes. Null only destroys the old one.
void Player::Replace(std::unique_ptr<UserClientData> state) {
  if (state) state->ActivateAll();
  _parts.clear();
  if (_state) _state->DeactivateAll();
  _state = std::move(state);
  if (!_state) return;

  _state->ForEachChild([this](std::string_view key, Replication::IData& child) {
    DataObserver& observer = _parts.emplace_back(key, child).Observer;
    observer.Changed.Subscribe(On<&Player::OnStateChanged>(this));
    observer.Activate();
  });
}

}  // namespace LocalServer
