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
  // Every item takes a bit at least, but for records without children, of which nobody has many.
  constexpr int MaxEmptyItems = 128;
  return stream.TryReadInt(count, 0, capacity) &&
         ((count >= 0 && count <= MaxEmptyItems) || stream.CanHold(static_cast<std::uint64_t>(count)));
}

}  // namespace Framework::Replication
