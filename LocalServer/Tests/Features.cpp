// What the room promises to features.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "Engine/Rendering/Sprite.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "LocalServer/Companion.h"
#include "LocalServer/Feature.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Tests/Process.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;
using testing::ElementsAre;

// A test feature, Poking, joins a game server's room, and the tests check what the room does for
// it when a message fails, the disk refuses a file or the server dies midway. A poke changes three
// records at once: the sender's, the other player's and the world's. Counts() reads all three at
// the server, so a message that was half done shows up as numbers that differ. Poking also writes
// down the room's calls to it, from which the last tests read their order and number.
struct Pokes {
  static constexpr const char* RecordName = "pokes";
  int Count = 0;
  static constexpr Members<&Pokes::Count> DeclareFields;
};

// With this message a player pokes the one whose id is its amount: both of them and the world count it.
using PokeRequest = CheatsSetCounterRequest;

class Poking final : public Feature {
 public:
  explicit Poking(UserRoom& room) : Feature(room) {
    // OnMessage isn't told a message type, so it has to come from Poke's own parameter. OnBet is
    // tied to an action by name, and runs when a player makes "set_rate_2".
    OnMessage(&Poking::Poke);
    AfterAction("set_rate_2", &Poking::OnBet);
  }

  // The comma notes the call and then returns NextTick, the time before which the room needn't ask
  // again. With 0 it asks in each period.
  std::int64_t OnPlayerTick(Player&) override { return Calls.push_back("tick"), NextTick; }
  void OnSignIn(Player&) override { Calls.push_back("sign in"); }
  void OnReconnect(Player&) override { Calls.push_back("reconnect"); }
  void OnArrive(Player&) override { Calls.push_back("arrive"); }
  void OnLeave(Player&) override { Calls.push_back("leave"); }

  std::vector<std::string> Calls;
  std::int64_t NextTick = 0;
  std::function<Reply(Player& other)> End = [](Player&) { return Reply(Right(LongValue(7))); };

 private:
  Reply Poke(Player& sender, const PokeRequest& message) {
    // An unknown id is answered before anything has been changed.
    Player* const other = Room.Find(message.Amount.Value());
    if (!other) return Replies::Error();
    for (Pokes* pokes : {&sender.Record<Pokes>(), &other->Record<Pokes>(), &Room.Record<Pokes>()}) ++pokes->Count;
    other->State().ReadOnly().Platform.SetValue("poked");
    other->Tell(Events().PvpEmote, 4);
    // End comes after all the changes, so a test that puts a failure there checks that the room
    // takes back what was already done.
    return End(*other);
  }
  void OnBet(Player&) { Calls.push_back("bet"); }
};

class Features : public testing::Test {
 protected:
  Features() {
    // The room gets its features while it is built, so Poking has to join before StartServer().
    const Joins<Poking> joins;
    _now.Set(1'700'000'000'000);
    StartServer();
  }
  // The list of makers is shared by the whole process. Without this, rooms of later tests would
  // have a Poking too.
  ~Features() override { FeatureMakers().erase(typeid(Poking).name()); }

  void StartServer() {
    // The companions work on the server, so they go before emplace() destroys it. The new server
    // starts in the same folder and finds what the old one stored.
    _ann.reset();
    _bob.reset();
    _services.emplace(_folder, ServicesOptions{.Seed = 5, .Now = &_now, .StartAt = "board"});
    _ann.emplace(*_services, "ann");
    _bob.emplace(*_services, "bob");
  }
  Reply Poke(std::int64_t id, std::optional<std::int64_t> index = std::nullopt) {
    PokeRequest request(_ann->Metadata());
    request.Amount.SetValue(id);
    request.Time.SetValue(_services->Room.Now());
    return _ann->Send(std::move(request), index);
  }
  std::vector<int> Counts() {
    return {_ann->AtServer().Peek<Pokes>().Count, _bob->AtServer().Peek<Pokes>().Count,
            _services->Room.Peek<Pokes>().Count};
  }
  Poking& Own() { return _services->Room.Get<Poking>(); }

  // Members are destroyed from last to first: the companions, then the server, then the clock and
  // the folder it uses.
  Engine::TemporaryFolder _folder;
  SetNow _now;
  std::optional<LocalServices> _services;
  std::optional<Companion> _ann, _bob;
};

TEST_F(Features, AMessageReachesAnotherPlayerWholeOrNotAtAll) {
  std::vector<std::string> heard;
  // It notes what bob's client holds at the moment the emote arrives, so "poked" proves that the
  // state came before the event.
  const Listener hears(_bob->Events.PvpEmote.Handler,
                       [&](int) { heard.push_back(_bob->User().ReadOnly().Platform.Value().value_or("")); });
  const auto succeeds = Own().End;
  const std::function<Reply(Player&)> failures[] = {
      [](Player&) { return Replies::Error(); },
      [](Player&) -> Reply { throw Error("broken"); },
      [](Player& other) {
        // This one answers ok, yet after four more tokens for the other player the sender is still
        // to get an error.
        for (int i = 0; i < 4; ++i) other.State().ReadOnly().FCMTokens.Add();
        return Replies::Ok();
      },
  };
  for (const auto& failure : failures) {
    int runs = 0;
    Own().End = [&](Player& other) { return ++runs, failure(other); };
    // A failed message uses up its index as well, and its code runs once: it isn't tried again.
    const std::int64_t index = _ann->AtServer().NextIndex();
    EXPECT_TRUE(Poke(_bob->Id).IsLeft());
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(_ann->AtServer().NextIndex(), index + 1);
    EXPECT_THAT(Counts(), ElementsAre(0, 0, 0));
    EXPECT_EQ(_bob->AtServer().State().ReadOnly().Platform.Value(), std::nullopt);
    EXPECT_EQ(_bob->Images, 0);
  }
  Own().End = succeeds;
  // A folder under the name that the new journal is written to makes storing fail, although the
  // message itself went well.
  std::filesystem::create_directory(_folder / ".Journal.new");
  EXPECT_EQ(Poke(_bob->Id).AsLeft().AsString(), "not_stored");
  EXPECT_THAT(Counts(), ElementsAre(0, 0, 0));
  EXPECT_THAT(heard, ElementsAre());

  std::filesystem::remove(_folder / ".Journal.new");
  EXPECT_EQ(Poke(_bob->Id).AsRight().AsLong(), 7);
  EXPECT_THAT(heard, ElementsAre("poked"));
  // Nobody has the id after bob's, and asking for it mustn't create a third player.
  EXPECT_TRUE(Poke(_bob->Id + 1).IsLeft());
  EXPECT_EQ(_services->Room.Everybody().size(), 2u);
}

TEST_F(Features, AServerThatEndsBetweenTwoPlayersFilesFinishesAtItsNextStart) {
  const std::int64_t index = _ann->AtServer().NextIndex();
  const Engine::Files files(_folder);
  const auto bobBefore = files.Read("player2.player");
  std::filesystem::create_directory(_folder / ".player2.player.new");
  // The poke counts as done although bob's file couldn't be replaced. The journal holds the rest
  // until the next start.
  EXPECT_TRUE(Poke(_bob->Id).IsRight());
  ASSERT_EQ(files.Read("player2.player"), bobBefore);

  std::filesystem::remove(_folder / ".player2.player.new");
  StartServer();
  // The same index again is what a client sends that never got its answer. It is turned down, so
  // the counts stay at 1.
  EXPECT_EQ(Poke(_bob->Id, index).AsLeft().AsString(), "duplicate");
  EXPECT_THAT(Counts(), ElementsAre(1, 1, 1));
  EXPECT_EQ(_bob->User().ReadOnly().Platform.Value(), "poked");
  EXPECT_THAT(files.Read("Journal").value(), testing::Not(testing::HasSubstr("player2")));
}

TEST_F(Features, AKillAtAnyMomentSplitsNoMessageAndLosesNoneThatWasAnswered) {
  for (int round = 0; round < 8; ++round) {
    const int before = Counts()[0];
    // The process started below works in the same folder, so this one lets go of it first.
    _ann.reset();
    _bob.reset();
    _services.reset();
    Process server(_folder / "answers", [&] {
      StartServer();
      while (Poke(_bob->Id).IsRight() && write(STDOUT_FILENO, "+", 1) == 1) continue;
    });
    WaitUntil("it has answered", [&] { return server.Output().ends_with('+'); });
    std::this_thread::sleep_for(std::chrono::microseconds(1700 * round));
    ASSERT_TRUE(server.Kill());
    // With 3 pokes before and 5 plus signs, 8 were answered. The counts may also be 9, when the
    // kill came after storing but before the sign; all three must agree.
    const auto answered = before + std::ranges::count(server.Output(), '+');
    StartServer();
    EXPECT_THAT(Counts(), testing::AnyOf(testing::Each(answered), testing::Each(answered + 1)));
  }
}

TEST_F(Features, HearWhoComesAndGoesAndTickOnlyForThoseOnline) {
  _bob->Leave();
  // The clock stands still between these two, so ann arrives and ticks just once. Bob left before
  // the first and never arrives.
  _services->Serve();
  _services->Serve();
  EXPECT_TRUE(_ann->Make("set_rate_2"));
  _ann->Leave();
  _now.Set(_services->Room.Now() + UserRoom::TickMs);
  _services->Serve();
  _ann->Reconnect();
  // A hundred periods in one leap still make one tick.
  _now.Set(_services->Room.Now() + 100 * UserRoom::TickMs);
  _services->Serve();
  EXPECT_THAT(Own().Calls, ElementsAre("sign in", "sign in", "leave", "arrive", "tick", "bet", "leave", "reconnect",
                                       "arrive", "tick"));
}

TEST_F(Features, AreNotAskedAgainBeforeTheirTimeUnlessThePlayerHasChanged) {
  _bob->Leave();
  const auto ticksIn = [&](int ticks) {
    Own().Calls.clear();
    for (int i = 0; i < ticks; ++i) {
      _now.Set(_services->Room.Now() + UserRoom::TickMs);
      _services->Serve();
    }
    return std::ranges::count(Own().Calls, "tick");
  };
  ticksIn(4);
  EXPECT_EQ(ticksIn(4), 4);
  Own().NextTick = _services->Room.Now() + 6 * UserRoom::TickMs;
  // The first period asks and learns the time six periods after the start; the other four come
  // before it.
  EXPECT_EQ(ticksIn(5), 1);
  EXPECT_TRUE(_ann->Make("set_rate_2"));
  EXPECT_EQ(ticksIn(1), 1);
  Own().NextTick = Zendrik::Shared::NeverTs;
  EXPECT_EQ(ticksIn(10), 1);
  Poke(_bob->Id);
  // The poke is ann's own message and changes her record, so she is asked once more and then again
  // left alone.
  EXPECT_EQ(ticksIn(10), 1);
}

TEST_F(Features, AFullMailboxDropsItsOldestButNoUncollectedGift) {
  Player& ann = _ann->AtServer();
  const MailBuilders& kinds = MailBuilder::Enum();
  const auto& gifts = ann.State().ReadOnly().Mailbox.Mails[kinds.Reward];
  for (int i = 0; i < MailboxSharedData::MaxMailsOfKind; ++i) ASSERT_TRUE(AddMail(ann, kinds.Reward, i));
  EXPECT_FALSE(AddMail(ann, kinds.Reward, 50));
  // Only a collected gift may make room. Once the second has gone, the one added at 2 moves up to
  // its place.
  static_cast<CollectableMailData&>(gifts[1]).IsCollected.SetValue(true);
  EXPECT_TRUE(AddMail(ann, kinds.Reward, 51));
  EXPECT_EQ(gifts[1].Ts.Value(), 2);
  for (int i = 0; i < 60; ++i) AddMail(ann, kinds.PvpWin, i);
  _services->Serve();
  std::set<std::int64_t> ids;
  for (const MailData* mail : _ann->User().ReadOnly().Mailbox.GetMails()) ids.insert(mail->ID.Value());
  // These are the full kind of gifts and what is left of the 60 wins. A set counts them, so no id
  // may occur in both kinds.
  EXPECT_EQ(ids.size(), 100u);
}

TEST_F(Features, EachMadeUpPlayerHasACardAndAPortraitOfTheirOwn) {
  const std::string listed = Engine::ReadWholeFile("Content/Settings/BotAvatars.txt");
  const std::string looks = Engine::ReadWholeFile("Content/Characters/Looks.set.json"),
                    hairs = R"("HaircutColors": [")";
  std::set<std::string> portraits;
  for (const MadeUpPlayer& person : MadeUpPlayers()) {
    UserInfoData card;
    ASSERT_TRUE(_services->Room.TryWriteUserInfo(person.PublicId, card));
    BinaryWriteStream stream;
    EXPECT_NO_THROW(card.WriteBinary(stream)) << person.Name;
    // The line end keeps a name from passing as the beginning of a longer one.
    EXPECT_THAT(listed, testing::HasSubstr(person.Avatar + "\n"));
    const std::string file = _services->Room.Handle({"GET", "/UsersAvatars/" + person.Avatar, {}, ""})->Body;
    Engine::Texture portrait;
    ASSERT_TRUE(portrait.ReadBytes(file));
    // The colour that the figure has too.
    const std::uint8_t* const hair = &portrait.Pixels.at(static_cast<std::size_t>(30 * portrait.Size.X + 64) * 4);
    // A colour has 7 characters, and the quotes, comma and space up to the next one are 4 more. So
    // colour 2 begins 22 characters after the first.
    EXPECT_EQ(looks.substr(looks.find(hairs) + hairs.size() + std::size_t{person.HairColor} * 11, 7),
              fmt::format("#{:02X}{:02X}{:02X}", hair[0], hair[1], hair[2]))
        << person.Name;
    portraits.insert(file);
  }
  EXPECT_EQ(portraits.size(), MadeUpPlayers().size());
  EXPECT_EQ(_services->Room.Handle({"GET", "/UsersAvatars/nobody", {}, ""})->Status, 404);
}

}  // namespace
}  // namespace LocalServer
