/*
 * Checks how messages are rebuilt from their names and which rules they keep. A message is encoded
 * with its name; the receiver reads that, lets BuildUserRoomMessage make an object of the type,
 * and fills it with ReadImage. The other tests cover the bounds applied when encoding and the
 * texts that may be sent but not printed or saved.
 */
#include <gmock/gmock.h>

#include "Orvane.Framework/Streams/BinaryReadStream.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/ClanMessages.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Messages/MessagesExtensions.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"

namespace Zendrik::Shared {
namespace {

using testing::HasSubstr;
using testing::Not;

TEST(MessageCatalogue, KnowsDevelopersNamesOnlyWhenAsked) {
  const Metadata metadata;
  const struct {
    const char* Name;
    bool IsRegular, IsKnown;
  } cases[] = {{"set_heist_user_data_request", true, true},
               {"send_messages_request", true, true},
               {"check_request", false, true},
               {"fake_friends_request", false, true},
               {"ACTION_MAKE_REQUEST", false, false},
               {"", false, false}};
  // The last argument admits the developers' names. An unknown name gives null and not an error,
  // and upper case doesn't match.
  for (const auto& [name, isRegular, isKnown] : cases) {
    EXPECT_EQ(BuildUserRoomMessage(metadata, name, false) != nullptr, isRegular) << name;
    EXPECT_EQ(BuildUserRoomMessage(metadata, name, true) != nullptr, isKnown) << name;
  }
}

TEST(MessageCatalogue, ARebuiltMessageRefersToTheGivenConfiguration) {
  const TestConfiguration metadata(R"({"counters": {"supply": "default", "energy": "default"}})");
  CheatsSetCounterRequest sent(metadata);
  sent.Counter.SetValue(&metadata.Counters.Get("energy"));
  sent.Amount.SetValue(5);

  const Framework::Bytes bytes = Framework::MessageEncoder().Encode(sent);
  Framework::BinaryReadStream stream(bytes);
  std::string name;
  // The name must be read first, as it decides which type goes on reading the stream.
  ASSERT_TRUE(stream.TryReadString(name, 64));
  const auto rebuilt = BuildUserRoomMessage(metadata, name, true);
  ASSERT_TRUE(rebuilt->ReadImage(stream));
  // Compares addresses: the rebuilt message points to the very description of energy in this
  // configuration, not to a copy.
  EXPECT_EQ(dynamic_cast<CheatsSetCounterRequest&>(*rebuilt).Counter.Value(), sent.Counter.Value());
  EXPECT_TRUE(dynamic_cast<UserMessage&>(*rebuilt) == sent);
}

TEST(MessageCatalogue, BoundsHoldWhenEncoding) {
  Framework::MessageEncoder encoder;
  GetClanRatingPageRequest page;
  CheatCheckRequest check;
  // With 0 the values lie exactly on their bounds, 100, 5 and 16 items, and must encode; with 1
  // each is one too large. The setters accept both, so the error comes from the encoder.
  for (const int over : {0, 1}) {
    page.PageId.SetValue(100 + over);
    check.IdIndex.SetValue(5 + over);
    const MarkCollectionItemsAsViewedRequest viewed(std::vector<std::string>(16 + over, "card"));
    for (const UserMessage* message : std::initializer_list<const UserMessage*>{&page, &check, &viewed}) {
      EXPECT_EQ(ErrorOf([&] { encoder.Encode(*message); }) != "no error", over == 1) << message->Type();
    }
  }
}

TEST(MessageCatalogue, TokensAndWhatPlayersWriteTravelButAreNeverPrintedOrSaved) {
  const RegisterFCMTokenRequest push("hush");
  const GrabFriendsFromFacebookRequest social("hush");
  CheatsCloneAccountRequest clone;
  clone.NewAccountId.SetValue("hush");
  const SendChatMessageRequest chat("hush");
  const SendPvpChatMessageRequest pvp("hush");
  Framework::MessageEncoder encoder;
  for (const UserMessage* message : std::initializer_list<const UserMessage*>{&push, &social, &clone, &chat, &pvp}) {
    SendMessagesRequest batch;
    batch.Add(*message, encoder);
    const Framework::Bytes bytes = encoder.Encode(batch);
    // The text has to be in the bytes, or its absence from the printed forms below would prove
    // nothing.
    EXPECT_THAT(std::string(bytes.begin(), bytes.end()), HasSubstr("hush"));
    EXPECT_THAT(message->ToString() + message->WriteValue().ToString(), Not(HasSubstr("hush")));
    // A batch prints only how many messages it holds, so it can't give away their content.
    EXPECT_EQ(batch.WriteValue().AsString(), "count: 1");
    EXPECT_FALSE(message->IsSaved());
  }
}

}  // namespace
}  // namespace Zendrik::Shared
