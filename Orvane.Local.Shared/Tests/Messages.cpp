/*
 * Pins the exact bytes of encoded messages, their equality and the limits of a batch. Fields are
 * packed bit by bit into 64-bit little-endian words, while the characters of a text stand between
 * the words as they are. Changing the order or width of a field therefore breaks the expected
 * bytes.
 */
#include <gtest/gtest.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"

namespace Zendrik::Shared {
namespace {

using Framework::Bytes;
using Framework::MessageEncoder;

struct Actions : Enum<ActionDescription> {
  ActionDescription Roll{"roll", *this};
  ActionDescription Build{"build", *this};
  ActionDescription Claim{"claim", *this};
};
const Actions actions;

struct Influences : CompositeData {
  LongData Energy{*this, "0", 0, MaxLong};
  LongData Coins{*this, "1", 0, MaxLong};
};

Bytes Concat(std::initializer_list<std::string_view> parts) {
  Bytes all;
  for (const std::string_view part : parts) all.insert(all.end(), part.begin(), part.end());
  return all;
}

TEST(UserMessages, TravelAsTheirNameAndTheirFields) {
  using namespace std::string_view_literals;
  MessageEncoder encoder;
  // The length of the name takes 9 bits and the number 63, so the last 8 come behind the name.
  GetUserDataRequest getData;
  getData.Index.SetValue(5);
  // The first word is 21, the length of the name, plus 5 shifted by 9 bits: 0x0A15, stored as 15
  // 0A.
  EXPECT_EQ(encoder.Encode(getData), Concat({"\x15\x0A\0\0\0\0\0\0"sv, "get_user_data_request", "\0"sv}));

  // Then 63 bits of the time, 3 of the action, and 32 for the length of the text.
  Influences influences;
  // Coins stays at 0 and is left out of the text, which is {"0":12}.
  influences.Energy.SetValue(12);
  const ActionMakeRequest action(actions, actions.Claim, 1, &influences);
  // In the last word 0x4680 follows 7 bits of the time. The next three, 101, are a set bit and the
  // index 2 of claim; then come a set bit and the text length 8.
  EXPECT_EQ(encoder.Encode(action), Concat({"\x13\0\0\0\0\0\0\0"sv, "action_make_request", "\0\1\0\0\0\0\0\0"sv,
                                            "\x80\x46\0\0\0\0\0\0"sv, R"({"0":12})"}));
  EXPECT_EQ(action.ToString(), R"({"time":1,"action":"claim","influencing_data":"{"0":12}"})");
}

TEST(UserMessages, AreEqualWithTheSameContent) {
  const auto make = [](std::int64_t index, std::int64_t time) {
    auto message = std::make_unique<ActionMakeRequest>(actions, actions.Roll, time);
    message->Index.SetValue(index);
    return message;
  };
  EXPECT_EQ(*make(1, 2), *make(1, 2));
  EXPECT_NE(*make(1, 2), *make(1, 3));
  EXPECT_NE(*make(1, 2), *make(2, 2));

  // As it is kept for the next start.
  Framework::BinaryWriteStream stream;
  // The saved image has no name in it, so the reader must already know the type.
  make(1, 2)->WriteBinary(stream);
  const Bytes saved = stream.ToArray();
  Framework::BinaryReadStream reading(saved);
  ActionMakeRequest copy(actions);
  EXPECT_TRUE(copy.ReadImage(reading));
  EXPECT_EQ(copy, *make(1, 2));

  // Neither message has been given a value, so the type alone must make them differ.
  EXPECT_NE(static_cast<const UserMessage&>(GetUserDataRequest()),
            static_cast<const UserMessage&>(SoftReconnectedRequest()));
}

TEST(SendMessagesRequest, HoldsTenMessages) {
  MessageEncoder encoder;
  SendMessagesRequest batch;
  const ConnectionInitRequest message(6, 42);
  ConnectionInitRequest broken(-1, 42);
  for (int i = 0; i < 10; ++i) batch.Add(message, encoder);
  // Add encodes at once, so the message with -1 throws here and the batch keeps its ten.
  EXPECT_THROW(batch.Add(broken, encoder), Framework::ArgumentRangeError);
  EXPECT_EQ(batch.ToString(), "count: 10");
  EXPECT_EQ(batch.Messages[9].Value(), encoder.Encode(message));
  EXPECT_NO_THROW(encoder.Encode(batch));
  // An eleventh message is accepted by Add; the limit is enforced when the batch is encoded.
  batch.Add(message, encoder);
  EXPECT_THROW(encoder.Encode(batch), Framework::ArgumentRangeError);
}

}  // namespace
}  // namespace Zendrik::Shared
