/*
 * Pins down the bit-packed stream format and the reading of gzip data. Numbers are stored as
 * offsets from their minimum, lowest bits first, in slots of eight bytes; the bytes of texts and
 * arrays follow the slot in which their length ends. Each sample is written, compared with the
 * expected bytes, and read back both from memory and from a source that gives little at a time.
 * Wrong arguments throw, while data that ends too early makes the TryRead methods return false.
 */
#include <gtest/gtest.h>

#include <functional>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Framework/Streams/GZip.h"

namespace Framework {
namespace {

constexpr std::int32_t MinInt = std::numeric_limits<std::int32_t>::min();
constexpr std::int32_t MaxInt = std::numeric_limits<std::int32_t>::max();

// Gives its bytes a few at a time.
class Trickle : public IByteSource {
 public:
  explicit Trickle(Bytes bytes) : _bytes(std::move(bytes)) {}
  std::size_t Read(std::span<std::uint8_t> buffer) override {
    // At most three bytes a call, so a slot never arrives in one piece. At the end the size is 0,
    // which tells the reader that nothing is left.
    const std::size_t size = std::min({buffer.size(), _bytes.size() - _next, std::size_t{3}});
    std::copy_n(_bytes.begin() + static_cast<std::ptrdiff_t>(_next), size, buffer.begin());
    _next += size;
    return size;
  }

 private:
  Bytes _bytes;
  std::size_t _next = 0;
};

struct Format {
  const char* Name;
  std::function<void(BinaryWriteStream&)> Write;
  Bytes Expected;
  std::function<bool(BinaryReadStream&)> Read;
};

// Callers read into a variable and pass it in the same call. It is taken by reference, so the
// comparison sees what was read, whichever argument is evaluated first. A wrong value is reported
// here, and only the success of the read is returned.
template <class T>
bool Reads(bool read, const T& value, const T& expected) {
  EXPECT_EQ(value, expected);
  return read;
}

TEST(BitPackedStream, MatchesTheFormatBitForBit) {
  const Format formats[] = {
      {"nothing",
       [](auto&) {},
       {},
       [](auto& in) {
         bool b;
         return !in.TryReadBool(b);
       }},
      {"bool and a range of 3 bits",
       [](auto& out) {
         // The bool is bit 0 and the 5 takes the three bits above it: 1 + 5 * 2 = 0x0B.
         out.WriteBool(true);
         out.WriteInt(5, 0, 7);
       },
       {0x0B},
       [](auto& in) {
         bool b;
         std::int32_t i;
         return in.TryReadBool(b) && b && Reads(in.TryReadInt(i, 0, 7), i, 5);
       }},
      {"block behind its slot",
       [](auto& out) {
         out.WriteBool(true);
         // A length from 0 to 3 takes two bits: 1 + 2 * 2 = 0x05. The slot is filled up to eight
         // bytes before the block.
         out.WriteByteArray(Bytes{0xAA, 0xBB}, 3);
       },
       {0x05, 0, 0, 0, 0, 0, 0, 0, 0xAA, 0xBB},
       [](auto& in) {
         bool b;
         Bytes a;
         return in.TryReadBool(b) && Reads(in.TryReadByteArray(a, 3), a, Bytes{0xAA, 0xBB});
       }},
      {"value across two slots",
       [](auto& out) {
         out.WriteLong(0, 0, (1LL << 60) - 1);
         // Only four bits are left in the first slot. They take the low half of 0xFF, and the high
         // half opens the next slot as 0x0F.
         out.WriteByte(0xFF, 0, 255);
       },
       {0, 0, 0, 0, 0, 0, 0, 0xF0, 0x0F},
       [](auto& in) {
         std::int64_t l;
         std::uint8_t b;
         return Reads(in.TryReadLong(l, 0, (1LL << 60) - 1), l, std::int64_t{0}) &&
                Reads(in.TryReadByte(b, 0, 255), b, std::uint8_t{0xFF});
       }},
      {"full range is an offset, not two's complement",
       [](auto& out) { out.WriteInt(-1, MinInt, MaxInt); },
       {0xFF, 0xFF, 0xFF, 0x7F},
       [](auto& in) {
         // -1 lies 0x7FFFFFFF above the minimum, and that is what is stored, lowest byte first.
         std::int32_t i;
         return Reads(in.TryReadInt(i, MinInt, MaxInt), i, -1);
       }},
      {"range of width 4 takes 3 bits",
       [](auto& out) {
         // Five values are possible, one more than two bits can tell apart. The offsets are 1 and
         // 4, so the byte is 1 + 4 * 8 = 0x21.
         out.WriteShort(-1, -2, 2);
         out.WriteShort(2, -2, 2);
       },
       {0x21},
       [](auto& in) {
         std::int16_t s, t;
         return in.TryReadShort(s, -2, 2) && in.TryReadShort(t, -2, 2) && s == -1 && t == 2;
       }},
      {"prefix after a full slot, two blocks, then the next slot",
       [](auto& out) {
         out.WriteDouble(1.0);
         // The double has filled a slot, so the three lengths open a new one: 2 in three bits, as
         // one character may take four bytes, then 1 and 0 in one bit each. That makes 0x0A in
         // five bits. The long's offset fills the other 59 with ones, giving 0xEA, and its last
         // five bits follow behind the blocks as 0x0F.
         out.WriteString("\xC3\xA9", 1);
         out.WriteByteArray(Bytes{7}, 1);
         out.WriteByteArray(Bytes{}, 1);
         out.WriteLong(-1, std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max());
       },
       {0, 0, 0, 0, 0, 0, 0xF0, 0x3F, 0xEA, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xC3, 0xA9, 7, 0x0F},
       [](auto& in) {
         double d;
         std::string s;
         Bytes a, b;
         std::int64_t l;
         return in.TryReadDouble(d) && d == 1.0 && in.TryReadString(s, 1) && s == "\xC3\xA9" &&
                in.TryReadByteArray(a, 1) && a == Bytes{7} && in.TryReadByteArray(b, 1) && b.empty() &&
                Reads(in.TryReadLong(l, std::numeric_limits<std::int64_t>::min(),
                                     std::numeric_limits<std::int64_t>::max()),
                      l, std::int64_t{-1});
       }},
  };
  BinaryWriteStream out(1);
  for (const Format& format : formats) {
    SCOPED_TRACE(format.Name);
    // One stream serves all formats, so Reset must leave nothing of the one before.
    out.Reset();
    format.Write(out);
    EXPECT_EQ(out.ToArray(), format.Expected);
    BinaryReadStream whole(format.Expected);
    EXPECT_TRUE(format.Read(whole));
    Trickle source(format.Expected);
    BinaryReadStream trickled(source);
    EXPECT_TRUE(format.Read(trickled));
  }
}

TEST(BitPackedStream, RefusesWhatDoesNotFit) {
  BinaryWriteStream out;
  const std::pair<std::function<void()>, std::string> cases[] = {
      {[] { BinaryWriteStream none(0); }, "capacity"},
      {[&] { out.WriteInt(1, 3, 3); }, "Invalid range values: min (3) max (3)"},
      {[&] { out.WriteByte(9, 1, 8); }, "Value 9 out of range [1, 8]"},
      {[&] { out.WriteByteArray(Bytes{1}, 0); }, "MaxLength (0) is zero of negative"},
      {[&] { out.WriteByteArray(Bytes{1, 2}, 1); }, "Value length (2) is greater than maxLength (1)"},
      {[&] { out.WriteString("a", MaxInt); }, "MaxLength 2147483647 is out of range [1, 536870911]"},
      {[&] { out.WriteString("\xF0\x9F\x98\x80", 1); }, "Value length 2 is greater than maxLength 1"},
      {[&] { out.WriteString("\x80\x80\x80\x80\x80\x80\x80", 1); }, "Value length 3 is greater than maxLength 1"},
      {[] {
         // A range the wrong way round is the caller's mistake and throws, even though the stream
         // is empty and a proper read would just return false.
         std::int32_t i;
         BinaryReadStream(Bytes{}).TryReadInt(i, 3, 2);
       },
       "Invalid range values: min (3) max (2)"},
  };
  for (const auto& [act, message] : cases) {
    try {
      act();
      ADD_FAILURE() << "accepted: " << message;
    } catch (const ArgumentError& error) {
      EXPECT_EQ(error.what(), message);
    }
  }
  // Every refused write went to this one stream. It is still empty, so arguments are checked
  // before anything is written.
  EXPECT_TRUE(out.ToArray().empty());
}

TEST(BitPackedStream, EndsWithoutAnError) {
  // The last slot may be asked for more bits than it holds, once.
  const Bytes last{0, 0, 0, 0, 0, 0, 0, 0, 0xFF};
  BinaryReadStream in(last);
  std::int64_t l;
  std::int16_t s;
  EXPECT_TRUE(in.TryReadLong(l));
  EXPECT_TRUE(in.TryReadShort(s));
  // The slot holds eight bits and sixteen were asked for; the missing upper ones count as zeros.
  EXPECT_EQ(s, 0xFF);
  EXPECT_FALSE(in.TryReadShort(s));
  bool b;
  EXPECT_FALSE(in.TryReadBool(b));

  // A length that the data can't hold costs nothing.
  const Bytes claim{0xFF, 0xFF, 0xFF, 0x7F, 0, 0, 0, 0, 1, 2, 3};
  Bytes bytes;
  std::string text;
  Trickle source(claim);
  BinaryReadStream whole(claim), trickled(source);
  // The claimed length is 2^31 - 1 with three bytes behind it. The buffers must not grow to the
  // claim before the data is there, which the capacities below show.
  EXPECT_FALSE(whole.TryReadByteArray(bytes));
  EXPECT_FALSE(trickled.TryReadString(text));
  EXPECT_LT(text.capacity() + bytes.capacity(), 100u);

  const Bytes broken{0x2, 0, 0, 0, 0, 0, 0, 0, 'a', 0xC3};
  // The limit of one character allows up to four bytes, so these two pass. The 0xC3 starts a
  // character that never ends and becomes the replacement character.
  EXPECT_TRUE(BinaryReadStream(broken).TryReadString(text, 1));
  EXPECT_EQ(text, "a\xEF\xBF\xBD");
}

TEST(GZip, GivesTheContentWhileItIsDecompressed) {
  Bytes content(300'000);
  for (std::size_t i = 0; i < content.size(); ++i) content[i] = static_cast<std::uint8_t>(i * i >> 7);
  Bytes file = CompressGZip(content);
  EXPECT_LT(file.size(), content.size());
  const auto read = [](std::span<const std::uint8_t> compressed, std::size_t step) {
    GZipSource source(compressed);
    Bytes read, part(step);
    // A size of 0 ends the loop, whether the content is complete or the file was cut short.
    while (const std::size_t size = source.Read(part)) {
      read.insert(read.end(), part.begin(), part.begin() + static_cast<std::ptrdiff_t>(size));
    }
    return read;
  };
  EXPECT_EQ(read(file, 1000), content);
  const Bytes cut = read(std::span(file).first(file.size() / 2), 1000);
  // Half a file yields the beginning of the content and no error, whereas bytes that aren't gzip
  // at all throw.
  EXPECT_GT(cut.size(), 1000u);
  EXPECT_TRUE(std::equal(cut.begin(), cut.end(), content.begin()));
  EXPECT_THROW(read(content, 1000), FormatError);

  Bytes all(content.size());
  // The second argument limits the decompressed size: exactly the content's size is accepted, one
  // byte less throws.
  EXPECT_EQ(GZipSource(file, all.size()).Read(all), all.size());
  EXPECT_THROW(GZipSource(file, all.size() - 1).Read(all), FormatError);

  // The checksum fails even when nobody asks for more than the content.
  file[file.size() - 6] ^= 1;
  // A gzip file ends with four bytes of checksum and four of length, so the sixth byte from the
  // end belongs to the checksum.
  EXPECT_THROW(GZipSource(file).Read(all), FormatError);
}

}  // namespace
}  // namespace Framework
