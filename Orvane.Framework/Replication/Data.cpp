#include "Orvane.Framework/Replication/Data.h"

#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace Framework::Replication {

constinit thread_local KeepRemoved* KeepRemoved::_outermost = nullptr;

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
  if (!stream.TryReadInt(count, 0, capacity)) return false;

  // An item usually takes at least one bit, so there can't be more items than bits that are left. Only records without
  // children take no bits. No collection has more than a few of them, so small counts are always accepted.
  constexpr int maxEmptyItems = 128;
  const bool isSmall = count <= maxEmptyItems;
  return isSmall || stream.CanHold(static_cast<std::uint64_t>(count));
}

}  // namespace Framework::Replication
