#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "LocalServer/Players/PlayerState.h"
#include "LocalServer/Players/Records.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Events/EventHandlers.h"

namespace Zendrik::Shared {
struct ClientEvents;
}

namespace LocalServer {

class UserRoom;

// The events that the server can send to a player's client (Orvane.Local.Shared/Events/ClientEvents.h).
const Zendrik::Shared::ClientEvents& Events();

// All that the server keeps about one player:
//
//   State()             the player's game. The client has the same state, and makes the same changes to it.
//   State().ReadOnly()  the part of the state that the server writes. It sends each change to the client.
//   Record()            what a feature of the server notes about the player. The client never gets it.
//
// All of this is stored in one file, which can still be read after the configuration has changed. A change to State()
// or Record() is stored by itself when the feature's call ends.
class Player {
 public:
  // Loads the player, or makes a new one if none is stored with this uid.
  Player(UserRoom& room, std::string uid);

  const std::string& Uid() const { return _uid; }
  std::int64_t PublicId() const;
  Zendrik::Shared::UserClientData& State() const { return _state.Get(); }
  std::int64_t NextIndex() const { return _nextIndex; }  // the number that the player's next message must have
  // Only the last 32 messages are known.
  bool HasRefused(std::int64_t index) const;
  // Returns whether the player's client has loaded the same configuration as the server. If not, they can't understand
  // each other, because messages name things by their positions in the configuration.
  bool HasSameConfiguration() const;
  bool IsOnline() const { return _isOnline; }

  template <class T>
  T& Record() {
    OnChange();
    return _records.Get<T>();
  }
  // Cheaper than Record, because the server doesn't look for changes afterwards.
  template <class T>
  const T& Peek() const {
    return _records.Peek<T>();
  }

  // If the player isn't connected, the event is lost.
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
    _newEvents.push_back(stream.ToArray());
    OnChange();
  }
  // The server sends all changes in ReadOnly() by itself. So call this only if the client has to get it even though
  // nothing has changed.
  void PushReadOnly();
  // Only tests need this, because the server stores by itself what a feature has changed.
  void Store();

 private:
  friend class UserRoom;

  void OnChange();
  static Framework::BinaryWriteStream BeginEvent(const Framework::IHandler<>& event);

  bool TryLoad();
  bool TryRead(std::string file);
  void ReadNumbers(const Framework::IValue& stored);
  void MakeNew();
  Framework::IValue HandOverState();
  void CountMessage(bool isRefused);
  void NoteSameConfiguration();

  // UserRoom calls the following functions. UserRoom.h explains when.
  void CheckBounds() const;
  void CommitStep();
  void RollBackStep();
  std::string File() const;
  void RememberFile(std::string file);
  void ReturnToFile();
  bool NeedsPush() const;
  void SendPushes();

  UserRoom& _room;
  const std::string _uid;
  PlayerState _state;
  Records _records;
  std::int64_t _nextIndex = 0;
  std::uint32_t _refusedBits = 0;   // one bit for each of the last 32 messages; the lowest bit is the latest message
  std::int32_t _configuration = 0;  // the version that the client has loaded

  bool _isOnline = false;
  std::int64_t _lastLookUp = 0;  // the number of the latest call of UserRoom::PlayerOf that has returned this player
  std::int64_t _nextTick = 0;    // when a feature wants to look at the player next, by UserRoom::Now()
  bool _hasChangedSinceTick = false;

  bool _mayHaveChanged = false;  // since the last CommitStep or RollBackStep
  std::string _file;             // the content of the player's file on the disk
  bool _isFileOutdated = false;  // whether the player has changed since the file was written

  std::vector<Framework::Bytes> _newEvents;           // for the client, since the last CommitStep or RollBackStep
  std::vector<Framework::Bytes> _events;              // those that were kept, and are sent when the player is stored
  std::optional<Framework::Bytes> _readOnlyAtClient;  // ReadOnly() as it was sent last; absent to have it sent again
  bool _mayReadOnlyDiffer = false;                    // whether ReadOnly() may be newer here than at the client
};

}  // namespace LocalServer
