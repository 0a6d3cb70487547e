#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string_view>

#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace LocalServer {

// The game's state of one player. Changes can be taken back: RollBack returns to the state as it was at the last
// Commit.
class PlayerState {
 public:
  // Calls onChange when a part of the state, such as the counters, changes. If the same part changes again, onChange
  // isn't called a second time before the next Commit or RollBack.
  PlayerState(const Zendrik::Shared::Metadata& metadata, std::function<void()> onChange);
  ~PlayerState();

  // The reference is valid until the next Replace, Read or RollBack.
  Zendrik::Shared::UserClientData& Get() const { return *_data; }
  // Calls ActivateAll of the new state, so don't call it before.
  void Replace(std::unique_ptr<Zendrik::Shared::UserClientData> data);
  // Replaces the state by one that was written as a value. If a part of it can't be read, keeps the present state, and
  // throws a FormatError that names the part.
  void Read(const Framework::IValue& value);

  bool HasReadOnlyChanged() const;  // since the last Commit or RollBack
  // Throws if a value that has changed is too large or too long for the client.
  void CheckBounds() const;
  // Returns whether the state has changed since the last Commit.
  bool Commit();
  void RollBack();
  const Framework::Bytes& Committed() const { return _committed; }  // encoded for the player's file

 private:
  // One part of the state, such as the counters. A message changes only a few parts, and only these are encoded again.
  struct Part {
    Part(std::string_view key, Framework::Replication::IData& data) : Key(key), Data(data), Observer(data) {}

    const std::string_view Key;
    const Framework::Replication::IData& Data;
    Framework::Replication::DataObserver Observer;
    std::optional<Framework::Bytes> Written;  // as encoded last; has no bytes if all values are the default ones
  };

  void Deactivate();
  void OnPartChanged(Framework::Replication::DataObserver&) { _onChange(); }
  bool HasChanged() const;

  const Zendrik::Shared::Metadata& _metadata;
  const std::function<void()> _onChange;
  std::unique_ptr<Zendrik::Shared::UserClientData> _data;
  std::deque<Part> _parts;
  Framework::Bytes _committed;
};

}  // namespace LocalServer
