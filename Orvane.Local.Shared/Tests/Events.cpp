/*
 * Feeds raw bytes to the client's event dispatcher and notes what listeners hear. The first byte
 * picks the event and the rest are its fields; BeforeHandle tells the name and whether a handler
 * is attached, then the handler gets the value. Bad input may raise Framework::Error and nothing
 * else.
 */
#include <gmock/gmock.h>

#include <random>

#include "Orvane.Local.Shared/Events/ClientEvents.h"

namespace Zendrik::Shared {
namespace {

using Framework::Bytes;
using Framework::Listener;

void Push(ClientEvents& events, const Bytes& bytes) {
  Framework::BinaryReadStream stream(bytes);
  events.Handle(stream);
}

// An event of zeros is whole for each of them.
TEST(ClientEvents, KeepTheirIndices) {
  ClientEvents events;
  std::vector<std::string> names;
  const Listener hear(events.BeforeHandle, [&](std::string_view name, bool) { names.emplace_back(name); });
  for (std::uint8_t index = 0; index < 13; ++index) {
    Bytes event(100);
    event[0] = index;
    Push(events, event);
  }
  EXPECT_THAT(names, testing::ElementsAre("PublicIdRegistered", "RestartTsChanged", "NewChatMessageNotification",
                                          "FetchChatHistory", "UpdateChatHistory", "CreateClanResult", "ClanNews",
                                          "ProductPurchased", "PvpOpponentDecided", "PvpEmote",
                                          "ReceiveEnemyPvpChatMessage", "ReceiveMyPvpChatMessage", "CheatsTimeOffset"));
  // The parentheses make 100 bytes of value 13, one past the last index. Empty input lacks even
  // the index.
  EXPECT_THROW(Push(events, Bytes(100, 13)), Framework::Error);
  EXPECT_THROW(Push(events, {}), Framework::Error);
}

TEST(ClientEvents, ReachThoseWhoListen) {
  ClientEvents events;
  std::string heard;
  const Listener before(events.BeforeHandle,
                        [&](std::string_view, bool hasHandler) { heard += hasHandler ? "+" : "-"; });
  const Listener restart(events.RestartTsChanged.Handler, [&](std::int64_t time) { heard += std::to_string(time); });
  const Listener clan(events.CreateClanResult.Handler,
                      [&](const ClanCreationResult* result) { heard += result->Id(); });
  const Listener chat(events.ReceiveMyPvpChatMessage.Handler, [&](const std::string& text) { heard += text; });
  // Event 9 has no listener and notes "-". The next one carries -2 as a little-endian 64-bit
  // number, and the last has a 64-bit length of 2 before its text.
  Push(events, {9, 1, 0, 0, 0});
  Push(events, {1, 0xFE, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF});
  Push(events, {5, 2});
  Push(events, {11, 2, 0, 0, 0, 0, 0, 0, 'h', 'i'});
  EXPECT_EQ(heard, "-+-2+duplicate_name+hi");

  EXPECT_THROW(Push(events, {1, 0xFE, 0xFF, 0xFF}), Framework::Error);  // half a time
  EXPECT_THROW(Push(events, {5, 5}), Framework::Error);                 // no such result
  // Neither broken event added a "+", so BeforeHandle fires only once an event has been read
  // whole.
  EXPECT_EQ(heard, "-+-2+duplicate_name+hi");
}

TEST(ClientEvents, OutliveBrokenData) {
  ClientEvents events;
  std::mt19937 random(1);
  for (int round = 0; round < 5000; ++round) {
    Bytes event(1 + random() % 300);
    // About half the bytes are zero, so small lengths are common and reading often gets beyond
    // them.
    for (std::uint8_t& byte : event) byte = static_cast<std::uint8_t>(random() % 2 == 0 ? 0 : random());
    event[0] = static_cast<std::uint8_t>(random() % 14);
    try {
      Push(events, event);
    } catch (const Framework::Error&) {
    }
  }
}

}  // namespace
}  // namespace Zendrik::Shared
