#pragma once

#include <limits>
#include <memory>
#include <span>

#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace Framework {

Bytes CompressGZip(std::span<const std::uint8_t> bytes);

// Decompresses a .gz file piece by piece, as it is read. If the file was cut off, the content simply ends earlier. Read
// throws a FormatError if the data is not a GZip file, if its checksum is wrong, or if its content has more bytes than
// `limit`: a small file can unpack to more than fits into memory.
class GZipSource : public IByteSource {
 public:
  // The compressed bytes must exist as long as the source is used.
  explicit GZipSource(std::span<const std::uint8_t> compressed,
                      std::size_t limit = std::numeric_limits<std::size_t>::max());
  ~GZipSource() override;

  std::size_t Read(std::span<std::uint8_t> buffer) override;

 private:
  struct Inflater;
  std::unique_ptr<Inflater> _inflater;
  std::size_t _room;  // how many bytes the content may still have
};

}  // namespace Framework
