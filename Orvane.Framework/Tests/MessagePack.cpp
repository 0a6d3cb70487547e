/*
 * Feeds byte sequences to MessagePackDecoder::Decode and checks the value's kind, its printed
 * form, or the error. One sample reply serves three times: whole, cut at each length, and as the
 * base for random damage. Broken input has to end in an exception of the Error family, since the
 * last test catches nothing else.
 */
#include <gtest/gtest.h>

#include <random>

#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"

namespace Framework {
namespace {

// A reply with everything that the decoder understands.
const Bytes Everything = {
    0xDE, 0x00, 0x06,                                                        // six pairs
    0xA2, 'o',  'k',  0x93, 0xC0, 0xC2, 0xC3,                                // constants
    0xD9, 0x01, 'i',  0xDC, 0x00, 0x08, 0x7F, 0xE0, 0xCC, 0xFF, 0xCD, 0x01,  // numbers
    0x00, 0xCE, 0x00, 0x01, 0x00, 0x00, 0xD0, 0xFE, 0xD1, 0x80, 0x00, 0xD2, 0x80, 0x00, 0x00, 0x00, 0x05, 0x92,
    0xCF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFE, 0xD3, 0x00, 0x00, 0x00, 0x01, 0x00, 0x00, 0x00, 0x00,
    0xDA, 0x00, 0x01, 'f',  0xDD, 0x00, 0x00, 0x00, 0x02, 0xCA, 0x3F, 0x00, 0x00, 0x00, 0xCB, 0xBF, 0xF8, 0x00,
    0x00, 0x00, 0x00, 0x00, 0x00, 0xDB, 0x00, 0x00, 0x00, 0x01, 'b',  0x93, 0xC4, 0x02, 0x01, 0x02, 0xC5, 0x00,
    0x01, 0x03, 0xC6, 0x00, 0x00, 0x00, 0x00, 0xA2, 0xC3, 0xA9, 0xDF, 0x00, 0x00, 0x00, 0x01, 0x01, 0x80,
};

TEST(MessagePack, DecodesEveryFormatIntoItsKind) {
  // The format decides the kind, not the size of the number: 5 comes back as a byte, short, int or
  // long value depending on its first byte. An unsigned 16-bit number becomes an int and an
  // unsigned 32-bit one a long, so that their upper halves fit. In the last case decoding stops
  // after the text, and the 0xC1 behind it is ignored.
  const std::pair<Bytes, IValue> cases[] = {
      {{0x05}, ByteValue(5)},
      {{0xCC, 0x05}, ByteValue(5)},
      {{0xD0, 0x05}, IntValue(5)},
      {{0xCD, 0x00, 0x05}, IntValue(5)},
      {{0xD1, 0x00, 0x05}, ShortValue(5)},
      {{0xD2, 0x00, 0x00, 0x00, 0x05}, IntValue(5)},
      {{0xCE, 0x00, 0x00, 0x00, 0x05}, LongValue(5)},
      {{0xFF}, IntValue(-1)},
      {{0xA2, 'o', 'k', 0xC1}, StringValue("ok")},
  };
  for (const auto& [bytes, value] : cases) EXPECT_EQ(MessagePackDecoder::Decode(bytes), value) << value.ToString();
  // The unsigned 64-bit 0xFFFFFFFFFFFFFFFE prints as -2, because it wraps into a signed long.
  EXPECT_EQ(MessagePackDecoder::Decode(Everything).ToString(),
            "{\"ok\":[null,False,True],\"i\":[127,-32,255,256,65536,-2,-32768,-2147483648],5:[-2,4294967296],"
            "\"f\":[0.5,-1.5],\"b\":[<<1,2>>,<<3>>,<<>>],\"é\":{1:{}}}");
}

TEST(MessagePack, RefusesWhatIsBrokenOrClaimsTooMuch) {
  // The sample's last byte is the value of its last pair, so no shorter prefix, the empty one
  // included, is a whole reply.
  for (std::size_t size = 0; size < Everything.size(); ++size) {
    EXPECT_THROW(MessagePackDecoder::Decode(std::span(Everything).first(size)), Error) << size;
  }
  const Bytes cases[] = {
      {0xC1},
      {0xC7, 0x01, 0x01, 0x00},
      {0xD4, 0x01, 0x00},
      {0xDD, 0x3B, 0x9A, 0xCA, 0x00, 0x01},              // a billion items
      {0xDF, 0xFF, 0xFF, 0xFF, 0xFF, 0x01},              // four billion pairs
      {0xDB, 0x7F, 0xFF, 0xFF, 0xFF, 'a', 'b', 'c'},     // a text of 2 GiB
      {0xC6, 0xFF, 0xFF, 0xFF, 0xFF, 0x01, 0x02, 0x03},  // 4 GiB
  };
  for (const Bytes& bytes : cases) EXPECT_THROW(MessagePackDecoder::Decode(bytes), Error) << int{bytes[0]};
  // This length is 2^31, one more than a signed 32-bit number can hold, and gets an error of its
  // own kind.
  EXPECT_THROW(MessagePackDecoder::Decode(Bytes{0xDB, 0x80, 0x00, 0x00, 0x00}), ArgumentRangeError);
  EXPECT_THROW(MessagePackDecoder::Decode(Bytes{0x82, 0xA1, 'a', 0x01, 0xA1, 'a', 0x02}), DuplicateKeyError);

  // Each 0x91 opens an array of one item. Nesting this deep has to end in an exception, not in an
  // exhausted stack.
  EXPECT_THROW(MessagePackDecoder::Decode(Bytes(100'000, 0x91)), Error);
  Bytes deepest(MessagePackDecoder::MaxDepth, 0x91);
  deepest.push_back(0x01);
  // MaxDepth arrays around a 1 are still accepted. They print as MaxDepth opening brackets, one
  // digit and MaxDepth closing brackets.
  EXPECT_EQ(MessagePackDecoder::Decode(deepest).ToString().size(), 2 * MessagePackDecoder::MaxDepth + 1);
}

TEST(MessagePack, TakesRandomAndDamagedBytes) {
  std::mt19937 random(1);
  const auto next = [&](std::size_t end) { return static_cast<std::size_t>(random() % end); };
  int decoded = 0;
  for (int i = 0; i < 50'000; ++i) {
    Bytes bytes = Everything;
    // Odd rounds decode up to 63 purely random bytes; even rounds change one to four bytes of the
    // sample, which gets deeper into the decoder.
    if (i % 2) {
      bytes.resize(next(64));
      for (std::uint8_t& byte : bytes) byte = static_cast<std::uint8_t>(random());
    } else {
      for (std::size_t j = next(4) + 1; j > 0; --j) bytes[next(bytes.size())] = static_cast<std::uint8_t>(random());
    }
    try {
      const IValue value = MessagePackDecoder::Decode(bytes);
      ASSERT_FALSE(value.ToString().empty());
      for (const auto& pair : value.IsDictionary() ? value.AsMap() : ValuePairs({}))
        ASSERT_TRUE(value.Contains(pair.Key));
      ++decoded;
    } catch (const Error&) {
    }
  }
  // Without a minimum the test would also pass if every input were refused.
  EXPECT_GT(decoded, 500);
}

}  // namespace
}  // namespace Framework
