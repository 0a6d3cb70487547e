#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "LocalServer/Players/Records.h"
#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Events/EventHandlers.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::Shared {
struct ClientEvents;
}

namespace LocalServer {

class UserRoom;

// The events that a player's client can be told (Orvane.Local.Shared/Events/ClientEvents.h).
const Zendrik::Shared::ClientEvents& Events();

// All that the server keeps about one player: their state, the features' records about them, the number of their next
// message, and the version of the configuration that their client has loaded. All of this is stored in one file, which
// can still be read after the configuration has changed. A change to State() or Record() is stored by itself when the
// feature's call ends.
class Player {
 public:
  // Loads the player, or makes a new one if none is stored with this uid.
  Player(UserRoom& room, std::string uid);
  ~Player();

  const std::string& Uid() const { return _uid; }
  std::int64_t PublicId() const;
  Zendrik::Shared::UserClientData& State() const { return *_state; }
  // The number that the player's next message has to have.
  std::int64_t NextIndex() const { return _settled.NextIndex; }
  // Returns whether the server has refused the message with this number. Knows only the last 32 messages.
  bool HasRefused(std::int64_t index) const;
  // Returns whether the player's client has loaded the same configuration as the server. If not, they can't understand
  // each other, because messages name things by their positions in the configuration.
  bool IsUpToDate() const;
  // Returns true from the player's sign-in or reconnect until the connection ends.
  bool IsOnline() const { return _isOnline; }

  // Returns a feature's record about this player, for reading and changing.
  template <class T>
  T& Record() {
    Touch();
    return _records.Get<T>(/*forChange=*/true);
  }
  // Returns the record only for reading. This is cheaper, because the server doesn't look for changes afterwards.
  template <class T>
  const T& Peek() const {
    return _records.Get<T>(/*forChange=*/false);
  }

  // Sends an event to the player's client. If the player isn't connected, the event is lost.
  template <class T>
  void Tell(const Zendrik::Shared::EventHandler<T>& event, const std::type_identity_t<T>& value = {}) {
    Framework::BinaryWriteStream stream = BeginEvent(event);
    if constexpr (std::is_same_v<T, std::int32_t>) {
      stream.WriteInt(value);
    } else if constexpr (std::is_same_v<T, std::int64_t>) {
      stream.WriteLong(value);
    } else if constexpr (std::is_same_v<T, std::string>) {
      stream.WriteString(value);
    } else if constexpr (!std::is_same_v<T, Framework::Unit>) {
      value.WriteBinary(stream);
    }
    _told.push_back(stream.ToArray());
    Touch();
  }
  // Sends the client the part of the state that the server owns, even if this part hasn't changed.
  void PushImage();
  // Stores changes that were made outside of a feature's call. Otherwise they are stored at the next UserRoom::Serve.
  void Store();

 private:
  friend class UserRoom;

  // One direct child of the state. Only children that have changed are encoded again, because a message changes only a
  // few of them.
  struct Part {
    Part(std::string_view key, Framework::Replication::IData& data) : Key(key), Data(data), Observer(data) {}

    const std::string_view Key;
    const Framework::Replication::IData& Data;
    Framework::Replication::DataObserver Observer;
    std::optional<Framework::Bytes> Written;  // as encoded last; has no bytes if all values are the default ones
  };
  struct Snapshot {
    std::int64_t NextIndex = 0;
    std::uint32_t Refused = 0;  // one bit for each of the last 32 messages; the lowest bit is the latest message
    Framework::Bytes State;     // encoded as in the player's file
    Records::Texts Texts;       // the features' records
    Framework::Bytes Image;     // the part of the state that the server owns, encoded as for the client
  };
  // What the client is sent as soon as the player is stored.
  struct Pushes {
    bool HasImage = false;
    std::vector<Framework::Bytes> Events;
  };

  void CountMessage(bool isRefused);
  static Framework::BinaryWriteStream BeginEvent(const Framework::IHandler<>& event);
  void Touch();
  void OnStateChanged(Framework::Replication::DataObserver&);

  // Every change passes three stages:
  //  1. A feature changes _state or _records. If the feature's call fails, Revert goes back to _settled.
  //  2. When the call has succeeded, Settle copies the player as they are now to _settled.
  //  3. When _settled is on the disk, OnStored copies it to _stored, and SendPushes tells the client. If the disk can't
  //     be written, OnNotStored goes back to _stored.
  bool HasServersPartChanged() const;
  bool NeedsImage() const;
  Framework::Bytes WriteState();
  Snapshot TakeSnapshot();
  bool Settle(Snapshot snapshot);
  void Revert();
  void ForgetChanges();
  std::string File() const;
  void OnStored();
  void OnNotStored();
  void SendPushes();

  Framework::IValue HandOverState();
  void MakeNew();
  bool TryLoad();
  bool TryRead(const std::string& file);
  bool TryTake(const Framework::IValue& state);
  void Replace(std::unique_ptr<Zendrik::Shared::UserClientData> state);

  UserRoom& _room;
  const std::string _uid;
  std::unique_ptr<Zendrik::Shared::UserClientData> _state;
  std::deque<Part> _parts;
  mutable Records _records;
  std::int32_t _configuration = 0;  // the version that the client has loaded
  bool _isOnline = false;
  std::int64_t _nextTick = 0;    // when the features look at the player next, by Room.Now()
  std::int64_t _lastLookUp = 0;  // the number of the latest call of UserRoom::PlayerOf that has returned this player

  // What has happened since the last Settle or Revert.
  bool _isTouched = false;  // whether the player is in the room's list of those who may have changed
  bool _hasStateChanged = false, _wantsImage = false;
  std::vector<Framework::Bytes> _told;  // events for the client

  Snapshot _settled, _stored;
  Pushes _pushes;
  Framework::Bytes _imageAtClient;  // the last image that was sent
};

}  // namespace LocalServer
