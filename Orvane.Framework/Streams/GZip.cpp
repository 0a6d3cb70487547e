#include "Orvane.Framework/Streams/GZip.h"

#include <fmt/format.h>
#include <zlib.h>

#include <algorithm>
#include <limits>

#include "Orvane.Framework/Errors/Errors.h"

namespace Framework {
namespace {

constexpr int GZipWindowBits = 15 + 16;  // the largest window, in the GZip format

// zlib counts bytes in 32 bits, so it can only take so many of them at once.
uInt Portion(std::size_t size) {
  return static_cast<uInt>(std::min<std::size_t>(size, std::numeric_limits<uInt>::max()));
}

// `left` has the bytes that zlib has not got yet.
void Feed(z_stream& stream, std::span<const std::uint8_t>& left) {
  stream.next_in = const_cast<Bytef*>(left.data());  // zlib doesn't change them
  stream.avail_in = Portion(left.size());
  left = left.subspan(stream.avail_in);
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
  std::span<const std::uint8_t> Left;  // the compressed bytes that zlib has not got yet
  bool HasEnded = false;
};

GZipSource::GZipSource(std::span<const std::uint8_t> compressed, std::size_t limit)
    : _inflater(std::make_unique<Inflater>(compressed)), _room(limit) {}
GZipSource::~GZipSource() = default;

std::size_t GZipSource::Read(std::span<std::uint8_t> buffer) {
  z_stream& stream = _inflater->Stream;
  const uInt size = Portion(buffer.size());
  stream.next_out = buffer.data();
  stream.avail_out = size;

  // Don't stop as soon as the buffer is full. A checksum follows the content, and zlib may still have to read it.
  // Otherwise, a damaged file would go unnoticed if the buffer is exactly as large as the content.
  while (!_inflater->HasEnded) {
    if (stream.avail_in == 0) Feed(stream, _inflater->Left);
    const int result = inflate(&stream, Z_NO_FLUSH);
    // The buffer is full, or the file was cut off. That is no error here, because the caller notices that bytes are
    // missing.
    if (result == Z_BUF_ERROR) break;
    if (result != Z_OK && result != Z_STREAM_END) {
      throw FormatError(fmt::format("The data is not a GZip file: {}", stream.msg ? stream.msg : "broken"));
    }
    _inflater->HasEnded = result == Z_STREAM_END;
  }

  const std::size_t read = size - stream.avail_out;
  if (read > _room) throw FormatError("The GZip file holds too much");
  _room -= read;
  return read;
}

// zlib takes at most 4 GiB at once, so this may need several steps.
Bytes CompressGZip(std::span<const std::uint8_t> bytes) {
  z_stream stream{};
  constexpr int defaultMemory = 8;  // zlib's own default, for which it has no name
  const int status =
      deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZipWindowBits, defaultMemory, Z_DEFAULT_STRATEGY);
  if (status != Z_OK) throw std::bad_alloc();

  Bytes compressed(deflateBound(&stream, bytes.size()));  // large enough for the worst case
  std::size_t size = 0;                                   // how many bytes of it are used
  int result = Z_OK;
  while (result == Z_OK) {
    if (stream.avail_in == 0 && !bytes.empty()) Feed(stream, bytes);  // removes from `bytes` what zlib gets
    stream.next_out = compressed.data() + size;
    stream.avail_out = Portion(compressed.size() - size);
    const bool isLastPortion = bytes.empty();
    result = deflate(&stream, isLastPortion ? Z_FINISH : Z_NO_FLUSH);
    size = static_cast<std::size_t>(stream.next_out - compressed.data());
  }
  deflateEnd(&stream);
  compressed.resize(size);
  return compressed;
}

}  // namespace Framework
