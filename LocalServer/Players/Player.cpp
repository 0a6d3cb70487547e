#include "LocalServer/Players/Player.h"

#include <fmt/format.h>

#include <algorithm>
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

Bytes PushOf(const ReadOnlyData& serverOwned) {
  BinaryWriteStream stream;
  stream.WriteByte(ImagePush);
  serverOwned.WriteBinary(stream);
  return stream.ToArray();
}

}  // namespace

const ClientEvents& Events() {
  static const ClientEvents events;
  return events;
}

Player::Player(UserRoom& room, std::string uid) : _room(room), _uid(std::move(uid)) {
  // Nobody else may hear of one who is not whole yet.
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
  _isTouched = true;
  Replace(nullptr);
}

std::int64_t Player::PublicId() const {
  return PublicIdOf(_uid);
}

bool Player::HasRefused(std::int64_t index) const {
  const std::int64_t since = _settled.NextIndex - 1 - index;
  return since >= 0 && since < 32 && (_settled.Refused >> since & 1) != 0;
}

bool Player::IsUpToDate() const {
  return _configuration == _room.Metadata().Version;
}

void Player::CountMessage(bool isRefused) {
  ++_settled.NextIndex;
  _settled.Refused = _settled.Refused << 1 | (isRefused ? 1 : 0);
}

void Player::PushImage() {
  _wantsImage = true;
  Touch();
}

void Player::Store() {
  _room.Change([] {});
}

BinaryWriteStream Player::BeginEvent(const IHandler<>& event) {
  std::uint8_t index = 0;
  while (Events().TryGetHandler(index) != &event) {
    if (!Events().TryGetHandler(++index)) throw ArgumentError("The event is not one of Events().");
  }
  BinaryWriteStream stream;
  stream.WriteByte(EventPush);
  stream.WriteByte(index);
  return stream;
}

void Player::Touch() {
  _nextTick = 0;
  if (!std::exchange(_isTouched, true)) _room._touched.push_back(this);
}

void Player::OnStateChanged(Replication::DataObserver&) {
  _hasStateChanged = true;
  Touch();
}

bool Player::HasServersPartChanged() const {
  const IData* const data = &_state->ReadOnly();
  return std::ranges::any_of(_parts,
                             [&](const Part& part) { return &part.Data == data && part.Observer.HasChanged(); });
}

bool Player::NeedsImage() const {
  return _wantsImage || (HasServersPartChanged() && PushOf(_state->ReadOnly()) != _settled.Image);
}

Player::Snapshot Player::TakeSnapshot() {
  return {_settled.NextIndex, _settled.Refused, _hasStateChanged ? WriteState() : _settled.State, _records.Write(),
          HasServersPartChanged() ? PushOf(_state->ReadOnly()) : _settled.Image};
}

Bytes Player::WriteState() {
  WrittenPairs pairs;
  for (Part& part : _parts) {
    if (part.Observer.HasChanged() || !part.Written) {
      // Only this form checks all bounds.
      BinaryWriteStream bounds;
      part.Data.WriteBinary(bounds);
      const IValue value = part.Data.WriteValue();
      part.Written = value.IsNull() ? Bytes() : WriteMessagePack(value);
    }
    if (!part.Written->empty()) pairs.emplace_back(part.Key, *part.Written);
  }
  return WriteMessagePack(pairs);
}

bool Player::Settle(Snapshot snapshot) {
  const bool hasChanged = _hasStateChanged || snapshot.Texts != _settled.Texts;
  _settled = std::move(snapshot);
  _pushes.HasImage |= std::exchange(_wantsImage, false);
  for (Bytes& event : std::exchange(_told, {})) _pushes.Events.push_back(std::move(event));
  _isTouched = _hasStateChanged = false;
  for (Part& part : _parts) part.Observer.CompleteChanges();
  return hasChanged;
}

void Player::Revert() {
  _isTouched = true;
  if (_hasStateChanged && !TryTake(MessagePackDecoder::Decode(_settled.State)))
    throw FormatError("The state can't be read back.");
  _records.Reset(_settled.Texts);
  _told.clear();
  _isTouched = _hasStateChanged = _wantsImage = false;
  for (Part& part : _parts) part.Observer.CompleteChanges();
}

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

void Player::OnNotStored() {
  _settled = _stored;
  _pushes = {};
  _hasStateChanged = true;
  Revert();
}

void Player::SendPushes() {
  const Pushes pushes = std::exchange(_pushes, {});
  if (!IsUpToDate()) return;
  if (pushes.HasImage || _settled.Image != _imageAtClient) _room.Pushed.Raise(_uid, _imageAtClient = _settled.Image);
  for (const Bytes& event : pushes.Events) _room.Pushed.Raise(_uid, event);
}

// The server then starts afresh from what it sends, as the client does, so that both go on from the same.
IValue Player::HandOverState() {
  IValue state = _state->WriteValue();
  if (!TryTake(state)) throw FormatError("The state can't be read back.");
  return state;
}

void Player::MakeNew() {
  const UserRoom::Surroundings& surroundings = _room._surroundings;
  auto state = std::make_unique<UserClientData>(surroundings.Metadata);
  std::random_device device;
  Zendrik::LocalGame::SetUpNewPlayer(*state, surroundings.Seed.value_or(std::uint64_t{device()} << 32 | device()),
                                     _room.Now(), surroundings.StartAt);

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

bool Player::TryLoad() {
  const Vault& vault = _room._surroundings.Vault;
  const std::optional<std::string> file = vault.Read(PlayerFileOf(_uid));
  if (!file) return false;
  std::string reason = "its state can't be read";
  try {
    const IValue stored = MessagePackDecoder::Decode(Bytes(file->begin(), file->end()));
    Records::Texts texts;
    for (const auto& [name, text] : stored["records"].AsMap()) texts[name.AsString()] = text.AsString();
    if (stored["state"].IsDictionary() && TryTake(stored["state"])) {
      _records.Reset(texts);
      Settle(TakeSnapshot());
      _settled.NextIndex = stored["next_index"].AsLong();
      // Older files lack these two.
      std::int64_t refused = 0;
      stored.TryGetNode("refused").TryAsLong(refused);
      _settled.Refused = static_cast<std::uint32_t>(refused);
      stored.TryGetNode("configuration").TryAsInt(_configuration);
      return true;
    }
  } catch (const Error& error) {
    reason = error.what();
  }
  vault.PutAside(PlayerFileOf(_uid),
                 fmt::format("the player no longer fits this version of the game and starts anew ({})", reason));
  _isTouched = true;
  return false;
}

bool Player::TryTake(const IValue& value) {
  auto state = std::make_unique<UserClientData>(_room.Metadata());
  if (!state->ReadValue(value)) return false;
  Replace(std::move(state));
  return true;
}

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
