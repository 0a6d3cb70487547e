/*
 * Tests both directions of messaging: MessageEncoder turns a message's name and fields into bytes,
 * and Handlers reads an event number from a stream and passes the rest to the handler in that
 * slot. The handlers here report through a vector of names that the caller hands in.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Orvane.Framework/Messages/Handlers.h"
#include "Orvane.Framework/Messages/Message.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"

namespace Framework {
namespace {

using testing::ElementsAre;

struct Ping : Message {
  std::string Name = "ping";
  Replication::IntData Level{*this, "level", 0, 100};

  std::string_view Type() const override { return Name; }
};

TEST(Messages, EncodesTheNameAndTheFields) {
  MessageEncoder encoder;
  Ping ping;
  ping.Level.SetValue(42);
  // The name's length 4 takes nine bits, enough for 64 characters of up to four bytes. Level
  // follows in seven bits: 4 + 42 * 512 = 0x5404. The slot is padded to eight bytes before the
  // text.
  const Bytes encoded = {0x04, 0x54, 0, 0, 0, 0, 0, 0, 'p', 'i', 'n', 'g'};
  EXPECT_EQ(encoder.Encode(ping), encoded);

  // What failed half-way leaves nothing behind.
  ping.Level.SetValue(101);
  // SetValue takes 101 without complaint; the range is checked on encoding.
  EXPECT_THROW(encoder.Encode(ping), ArgumentRangeError);
  ping.Level.SetValue(42);
  EXPECT_EQ(encoder.Encode(ping), encoded);

  ping.Name = std::string(64, 'x');
  EXPECT_EQ(encoder.Encode(ping).size(), 8 + 64);
  ping.Name += 'x';
  EXPECT_THROW(encoder.Encode(ping), ArgumentRangeError);
}

struct Color : Replication::EnumItem {
  Color(std::string id, Replication::Enum<Color>& registry) : EnumItem(std::move(id), registry) {}
};

struct ColorEvents : Handlers<std::vector<std::string>&> {
  struct Handler : IHandler<std::vector<std::string>&> {
    ISerializer<const Color*> Read;
    explicit Handler(const Replication::Enum<Color>& colors) : Read(ReferenceSerializer(colors)) {}
    void Handle(BinaryReadStream& stream, std::vector<std::string>& seen) override {
      const Color* color;
      // The pointer has no value until Read succeeds, so it may be followed only then.
      seen.push_back(Read(stream, color) ? color->Id() : "none");
    }
  };

  // Slot 0 stays empty on purpose, for the case of a number without a handler.
  explicit ColorEvents(const Replication::Enum<Color>& colors) : Handlers(2) {
    _handlers[1] = std::make_unique<Handler>(colors);
  }
};

TEST(Messages, HandsEventsToTheirHandlers) {
  Replication::Enum<Color> colors;
  const Color red("red", colors), green("green", colors), blue("blue", colors);
  ColorEvents events(colors);
  std::vector<std::string> seen;
  const auto handle = [&](const Bytes& bytes) {
    BinaryReadStream stream(bytes);
    events.Handle(stream, seen);
  };
  // Event 1 with color 2, which is blue, as colors count from 0 in the order they were made.
  handle({1, 2});
  handle({1, 3});  // there is no fourth color
  handle({1});
  EXPECT_THAT(seen, ElementsAre("blue", "none", "none"));
  EXPECT_THROW(handle({0}), Error);  // no handler
  EXPECT_THROW(handle({2}), Error);  // no such event
  EXPECT_THROW(handle({}), Error);

  Headers headers;
  for (int i = 0; i < 255; ++i) EXPECT_EQ(headers.GetNextIndex(), i);
  EXPECT_THROW(headers.GetNextIndex(), OverflowError);
}

}  // namespace
}  // namespace Framework
