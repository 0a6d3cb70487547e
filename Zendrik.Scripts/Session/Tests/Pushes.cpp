/*
 * Checks how packets pushed by the server are taken apart and handed on. The fixture puts raw
 * bytes into a peer, and the active controller reads the first byte as the kind: 0 raises an
 * event, 6 overwrites the read-only state. The tests look at the listeners, that state and the
 * log, first with well-formed packets, then with odd and damaged ones.
 */
#include <gmock/gmock.h>

#include <random>

#include "Engine/Log/Log.h"
#include "Orvane.Framework/Replication/PrimitiveData.h"
#include "Orvane.Local.Network/Tests/TestLog.h"
#include "Zendrik.Scripts/Session/Network/UserEntityController.h"

namespace Zendrik::Game {
namespace {

using namespace Framework;
using namespace Framework::Replication;

struct ClanData : CompositeData {
  LongData Id{*this, "id", 0, 1000};
  StringData Name{*this, "name", 16};
};
struct ReadOnlyData : CompositeData {
  Child<ClanData> Clan{*this, "clan"};
  LongData Wins{*this, "wins", 0, 1000};
};
// An event's number in a packet is its place in this list, from 0: ClanNews is 1 and
// PvpOpponentDecided is 2. Reordering them changes the meaning of the bytes below.
struct Events : Shared::EventHandlers {
  Shared::EventHandler<std::int64_t>& RestartTsChanged = Add("RestartTsChanged", LongSerializer);
  Shared::EventHandler<ClanData>& ClanNews = Add<ClanData>("ClanNews");
  Shared::EventHandler<Unit>& PvpOpponentDecided = Add("PvpOpponentDecided", UnitSerializer);
};

class Pushes : public testing::Test {
 protected:
  Pushes() { _controller.Activate(); }

  // The packet is handled within this call, so an error in it is thrown to the test.
  void Push(Bytes bytes) { _peer.AddReliablePacket({0, std::move(bytes)}); }
  static Bytes Pushed(std::uint8_t kind, const std::function<void(BinaryWriteStream&)>& write) {
    BinaryWriteStream stream;
    stream.WriteByte(kind, 0, 255);
    write(stream);
    return stream.ToArray();
  }

  Network::TestLog _log;
  Network::NetworkPeerModel _peer{Network::NetworkSource::User, _log};
  Events _events;
  ReadOnlyData _readOnly;
  // Last, since it is built from references to the members above.
  UserEntityController _controller{_peer, _events, _readOnly};
};

TEST_F(Pushes, ReachTheirListenersAndTheServersPartOfTheState) {
  ReadOnlyData source;
  source.Wins.SetValue(7);
  source.Clan.Name.SetValue("Bears");
  Push(Pushed(6, [&](BinaryWriteStream& stream) { source.WriteBinary(stream); }));
  EXPECT_EQ(_readOnly.Wins.Value(), 7);
  EXPECT_EQ(_readOnly.Clan.Name.Value(), "Bears");

  std::string heard;
  const Listener before(_events.BeforeHandle, [&](std::string_view name, bool hasHandler) {
    heard += std::string(name) + (hasHandler ? "+ " : "- ");
  });
  const Listener news(_events.ClanNews.Handler, [&](const ClanData& clan) { heard += *clan.Name.Value(); });
  const Bytes event = Pushed(0, [&](BinaryWriteStream& stream) {
    stream.WriteByte(1, 0, 255);
    source.Clan.WriteBinary(stream);
  });
  // Events are taken from the unreliable channel as well.
  _peer.AddUnreliablePacket({0, event});
  Push({0, 2});
  EXPECT_EQ(heard, "ClanNews+ BearsPvpOpponentDecided- ");
  // There is no event 3, and the bytes 1, 2 are no proper value for event 0. Both throw before
  // BeforeHandle is raised, so heard stays as it was.
  EXPECT_THROW(Push({0, 3}), Error);
  EXPECT_THROW(Push({0, 0, 1, 2}), Error);
  EXPECT_EQ(heard, "ClanNews+ BearsPvpOpponentDecided- ");

  std::vector<std::string> errors;
  const Listener logged(Engine::Log::Written(), [&](const Engine::LogEntry& entry) { errors.push_back(entry.Text); });
  // An empty packet is passed over in silence. An unknown kind is logged but not thrown, and after
  // Deactivate not even that happens.
  Push({});
  Push({5, 1});
  EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("Undefined ClientMessageType:5; bytes: '5,1'")));

  _controller.Deactivate();
  Push({5, 1});
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(Pushes, BrokenOnesDoNoHarm) {
  // A fixed seed, so that a failure can be repeated.
  std::mt19937 random(5);
  ReadOnlyData source;
  source.Clan.Name.SetValue("Bears");
  const Bytes image = Pushed(6, [&](BinaryWriteStream& stream) { source.WriteBinary(stream); });
  for (int i = 0; i < 20'000; ++i) {
    Bytes push = image;
    push[0] = std::array<std::uint8_t, 3>{0, 6, 7}[random() % 3];
    for (auto changes = random() % 4; changes > 0; --changes) {
      // The index starts at 1 to leave the kind chosen above in place.
      push[1 + random() % (push.size() - 1)] = static_cast<std::uint8_t>(random());
    }
    // Keeps between 1 and all of the bytes, so the kind is always there.
    push.resize(1 + random() % push.size());
    try {
      Push(std::move(push));
    } catch (const Error&) {
    }
  }
  Push(image);
  EXPECT_EQ(_readOnly.Clan.Name.Value(), "Bears");
}

}  // namespace
}  // namespace Zendrik::Game
