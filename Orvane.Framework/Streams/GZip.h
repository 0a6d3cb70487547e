#pragma once

#include <limits>
#include <memory>
#include <span>

#include "Orvane.Framework/Streams/BinaryReadStream.h"

namespace Framework {

Bytes CompressGZip(std::span<const std::uint8_t> bytes);

// Gives the content of a GZip file while it is being decompressed. Data that is cut off ends early; data that is no
// GZip, fails its checksum or holds more than the limit throws FormatError.
class GZipSource : public IByteSource {
 public:
  // The compressed bytes outlive the source.
  explicit GZipSource(std::span<const std::uint8_t> compressed,
                      std::size_t limit = std::numeric_limits<std::size_t>::max());
  ~GZipSource() override;

  std::size_t Read(std::span<std::uint8_t> buffer) override;

 private:
  struct Inflater;
  std::unique_ptr<Inflater> _inflater;
  std::size_t _room;
};

}  // namespace Framework
