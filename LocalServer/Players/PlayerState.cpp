#include "LocalServer/Players/PlayerState.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"
#include "Orvane.Framework/MessagePack/MessagePackWriter.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

// Returns no bytes if all values are the default ones.
Bytes EncodeForFile(const IData& data) {
  const IValue value = data.WriteValue();
  return value.IsNull() ? Bytes() : WriteMessagePack(value);
}

}  // namespace

PlayerState::PlayerState(const Metadata& metadata, std::function<void()> onChange)
    : _metadata(metadata), _onChange(std::move(onChange)) {}

PlayerState::~PlayerState() {
  Deactivate();
}

void PlayerState::Deactivate() {
  _parts.clear();  // first, because nobody has to hear of what changes in the old state now
  if (_data) _data->DeactivateAll();
}

// Also watches each part of the new state, such as the counters, so that Commit encodes only those that have changed.
void PlayerState::Replace(std::unique_ptr<UserClientData> data) {
  data->ActivateAll();  // from now on, parts such as quests follow the changes of other parts
  Deactivate();         // stops watching the old state, and empties _parts
  _data = std::move(data);

  _data->ForEachChild([this](std::string_view key, Replication::IData& child) {
    DataObserver& observer = _parts.emplace_back(key, child).Observer;
    observer.Changed.Subscribe(On<&PlayerState::OnPartChanged>(this));
    observer.Activate();  // reports all that is there as a change, so the next Commit encodes it
  });
}

void PlayerState::Read(const IValue& value) {
  auto data = std::make_unique<UserClientData>(_metadata);
  data->ForEachChild([&value](std::string_view key, Replication::IData& part) {
    const bool isRead = part.ReadValue(value.TryGetNode(key));
    if (!isRead) throw FormatError(fmt::format("The part \"{}\" of the state can't be read.", key));
  });
  Replace(std::move(data));
}

bool PlayerState::HasChanged() const {
  return std::ranges::any_of(_parts, [](const Part& part) { return part.Observer.HasChanged(); });
}

bool PlayerState::HasReadOnlyChanged() const {
  const IData* const readOnly = &_data->ReadOnly();
  return std::ranges::any_of(
      _parts, [readOnly](const Part& part) { return &part.Data == readOnly && part.Observer.HasChanged(); });
}

void PlayerState::CheckBounds() const {
  for (const Part& part : _parts) {
    if (!part.Observer.HasChanged()) continue;
    BinaryWriteStream unused;  // writing throws if a value is out of its bounds; the bytes aren't needed
    part.Data.WriteBinary(unused);
  }
}

// From now on, RollBack returns to the state as it is now.
bool PlayerState::Commit() {
  if (!HasChanged()) return false;

  // A message changes only a few parts of the state, such as the counters. For all others, `Written` still has the
  // bytes from the last time.
  WrittenPairs pairs;
  for (Part& part : _parts) {
    const bool isOutdated = part.Observer.HasChanged() || !part.Written;
    if (isOutdated) part.Written = EncodeForFile(part.Data);
    part.Observer.CompleteChanges();

    const bool isDefault = part.Written->empty();
    if (!isDefault) pairs.emplace_back(part.Key, *part.Written);
  }
  _committed = WriteMessagePack(pairs);
  return true;
}

void PlayerState::RollBack() {
  if (!HasChanged()) return;
  Read(MessagePackDecoder::Decode(_committed));

  // Reading has set all values, which the observers have noted as changes. Let them forget these, because the state is
  // the same again as at the last Commit.
  for (Part& part : _parts) part.Observer.CompleteChanges();
}

}  // namespace LocalServer
