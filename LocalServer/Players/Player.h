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

// What a player can be told (Orvane.Local.Shared/Events/ClientEvents.h).
const Zendrik::Shared::ClientEvents& Events();

// One player as the server keeps them: their state, the features' records, the number of the message that is run next,
// and the configuration that their client has loaded. All stand in one file, in the open form, which outlasts a change
// of the configuration. Changes are noticed by themselves.
class Player {
 public:
  // Makes them anew where nobody is stored under that id.
  Player(UserRoom& room, std::string uid);
  ~Player();

  const std::string& Uid() const { return _uid; }
  std::int64_t PublicId() const;
  Zendrik::Shared::UserClientData& State() const { return *_state; }
  std::int64_t NextIndex() const { return _settled.NextIndex; }
  // Whether a message was refused that had this number, one of the last 32. Its sender may not have heard of it.
  bool HasRefused(std::int64_t index) const;
  // Whether their client names things by their places in the same configuration as the server. It may have been playing
  // since before the server got another.
  bool IsUpToDate() const;
  // From the handing over of their state, or a soft reconnect, until the connection ends.
  bool IsOnline() const { return _isOnline; }

  template <class T>
  T& Record() {
    Touch();
    return _records.Get<T>(true);
  }
  // Cheaper, for a look in every tick.
  template <class T>
  const T& Peek() const {
    return _records.Get<T>(false);
  }

  // Lost on one who is not connected.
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
  // Even where it has not changed.
  void PushImage();
  // For changes from outside a feature, which otherwise wait until the services are served next.
  void Store();

 private:
  friend class UserRoom;

  // One of the state's own records. Each is written only when it has changed, for most of a player stands still while
  // they play.
  struct Part {
    Part(std::string_view key, Framework::Replication::IData& data) : Key(key), Data(data), Observer(data) {}

    const std::string_view Key;
    const Framework::Replication::IData& Data;
    Framework::Replication::DataObserver Observer;
    std::optional<Framework::Bytes> Written;  // empty where all is at its default
  };
  struct Snapshot {
    std::int64_t NextIndex = 0;
    std::uint32_t Refused = 0;  // a bit for each number before that, the latest in the lowest
    Framework::Bytes State;     // as it stands in the file
    Records::Texts Texts;
    Framework::Bytes Image;  // of the server's part, as it is pushed
  };
  struct Pushes {
    bool HasImage = false;
    std::vector<Framework::Bytes> Events;
  };

  void CountMessage(bool isRefused);
  static Framework::BinaryWriteStream BeginEvent(const Framework::IHandler<>& event);
  void Touch();
  void OnStateChanged(Framework::Replication::DataObserver&);

  // A change goes from the live state to the settled one, and from there to the stored one.
  bool HasServersPartChanged() const;
  bool NeedsImage() const;
  Framework::Bytes WriteState();
  Snapshot TakeSnapshot();         // throws for what can't be written
  bool Settle(Snapshot snapshot);  // whether there is something to store
  void Revert();
  std::string File() const;
  void OnStored();
  void OnNotStored();
  void SendPushes();

  Framework::IValue HandOverState();
  void MakeNew();
  bool TryLoad();
  bool TryTake(const Framework::IValue& state);
  void Replace(std::unique_ptr<Zendrik::Shared::UserClientData> state);

  UserRoom& _room;
  const std::string _uid;
  std::unique_ptr<Zendrik::Shared::UserClientData> _state;
  std::deque<Part> _parts;
  mutable Records _records;
  std::int32_t _configuration = 0;
  bool _isOnline = false;
  std::int64_t _nextTick = 0;
  std::int64_t _lastLookUp = 0;
  bool _isTouched = false, _hasStateChanged = false, _wantsImage = false;
  std::vector<Framework::Bytes> _told;
  Snapshot _settled, _stored;
  Pushes _pushes;
  Framework::Bytes _imageAtClient;
};

}  // namespace LocalServer
