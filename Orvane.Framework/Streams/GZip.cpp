#include "Orvane.Framework/Streams/GZip.h"

#include <fmt/format.h>
#include <zlib.h>

#include <algorithm>
#include <limits>

#include "Orvane.Framework/Errors/Errors.h"

namespace Framework {
namespace {

constexpr int GZipWindowBits = 15 + 16;  // the largest window, in the GZip format

// zlib counts in 32 bits.
uInt Portion(std::size_t size) {
  return static_cast<uInt>(std::min<std::size_t>(size, std::numeric_limits<uInt>::max()));
}

}  // namespace

struct GZipSource::Inflater {
  explicit Inflater(std::span<const std::uint8_t> compressed) : Left(compressed) {
    if (inflateInit2(&Stream, GZipWindowBits) != Z_OK) throw std::bad_alloc();
  }
  ~Inflater() { inflateEnd(&Stream); }
  Inflater(const Inflater&) = delete;
  Inflater& operator=(const Inflater&) = delete;

  z_stream Stream{};
  std::span<const std::uint8_t> Left;
  bool Ended = false;
};

GZipSource::GZipSource(std::span<const std::uint8_t> compressed, std::size_t limit)
    : _inflater(std::make_unique<Inflater>(compressed)), _room(limit) {}
GZipSource::~GZipSource() = default;

std::size_t GZipSource::Read(std::span<std::uint8_t> buffer) {
  z_stream& stream = _inflater->Stream;
  const uInt size = Portion(buffer.size());
  stream.next_out = buffer.data();
  stream.avail_out = size;
  // Until nothing more is to be had: with the buffer full, that still is the checksum behind the content.
  while (!_inflater->Ended) {
    if (stream.avail_in == 0) {
      stream.next_in = const_cast<Bytef*>(_inflater->Left.data());
      stream.avail_in = Portion(_inflater->Left.size());
      _inflater->Left = _inflater->Left.subspan(stream.avail_in);
    }
    const int result = inflate(&stream, Z_NO_FLUSH);
    if (result == Z_BUF_ERROR) break;
    if (result != Z_OK && result != Z_STREAM_END) {
      throw FormatError(fmt::format("The data is no GZip file: {}", stream.msg ? stream.msg : "broken"));
    }
    _inflater->Ended = result == Z_STREAM_END;
  }
  const std::size_t read = size - stream.avail_out;
  if (read > _room) throw FormatError("The GZip file holds too much");
  _room -= read;
  return read;
}

Bytes CompressGZip(std::span<const std::uint8_t> bytes) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZipWindowBits, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::bad_alloc();
  }
  Bytes compressed(deflateBound(&stream, bytes.size()));
  std::size_t size = 0;
  int result = Z_OK;
  while (result == Z_OK) {
    if (stream.avail_in == 0 && !bytes.empty()) {
      stream.next_in = const_cast<Bytef*>(bytes.data());
      stream.avail_in = Portion(bytes.size());
      bytes = bytes.subspan(stream.avail_in);
    }
    stream.next_out = compressed.data() + size;
    stream.avail_out = Portion(compressed.size() - size);
    result = deflate(&stream, bytes.empty() ? Z_FINISH : Z_NO_FLUSH);
    size = static_cast<std::size_t>(stream.next_out - compressed.data());
  }
  deflateEnd(&stream);
  compressed.resize(size);
  return compressed;
}

}  // namespace Framework
