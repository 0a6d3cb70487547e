#include "Orvane.Framework/Replication/Data.h"

#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace Framework::Replication {

constinit thread_local int KeepRemoved::_open = 0;
constinit thread_local IData* KeepRemoved::_removed = nullptr;

bool IData::ReadImage(BinaryReadStream& stream) {
  KeepRemoved keep;
  return TryReadBinary(stream, BinaryForm::Image);
}

bool IData::ReadDelta(BinaryReadStream& stream) {
  KeepRemoved keep;
  return TryReadBinary(stream, BinaryForm::Delta);
}

bool IData::ReadValue(const IValue& value) {
  KeepRemoved keep;
  return TryReadValue(value);
}

bool IData::TryReadCount(BinaryReadStream& stream, int capacity, int& count) {
  // Every item takes a bit at least.
  return stream.TryReadInt(count, 0, capacity) && stream.CanHold(static_cast<std::uint64_t>(count));
}

void KeepRemoved::Take(std::unique_ptr<IData> node) {
  node->_next = _removed;
  _removed = node.release();
}

void KeepRemoved::DestroyRemoved() {
  while (_removed) {
    const std::unique_ptr<IData> node(_removed);
    _removed = node->_next;
  }
}

}  // namespace Framework::Replication
