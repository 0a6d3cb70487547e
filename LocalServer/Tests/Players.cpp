// What the server makes of its players' messages.
#include <fcntl.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <fstream>

#include "Engine/Log/Log.h"
#include "Engine/Storage/Flushing.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/RandomMoves.h"
#include "LocalServer/LocalServices.h"
#include "LocalServer/Players/MessageRules.h"
#include "LocalServer/Tests/Online.h"
#include "Orvane.Framework/MessagePack/MessagePackWriter.h"
#include "Orvane.Framework/Network.Client/EnetHost.h"
#include "Orvane.Framework/Tests/NoFreeFiles.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumData.h"
#include "Orvane.Local.Shared/Albums/Duplicates.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Messages/ActionMakeRequest.h"
#include "Orvane.Local.Shared/Messages/DeveloperMessages.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Messages/SendMessagesRequest.h"
#include "Orvane.Local.Shared/Messages/SessionMessages.h"
#include "Orvane.Local.Shared/Purchases/OfferData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;

// A client with the rules, on real sockets.
class Players : public testing::Test {
 protected:
  static constexpr std::int64_t StartTime = 1'700'000'000'000;

  Players() {
    _now.Set(StartTime);
    StartServer();
  }
  ~Players() override {
    if (_user) _user->DeactivateAll();
  }

  // Nothing is left of the one before but its files.
  void StartServer(bool allowsDeveloperMessages = false) {
    // The order matters: the subscription belongs to the old client's peer, and the client talks
    // to the old services. The new client signs in and is connected before its pushes are listened
    // to, so a test begins with the line open.
    _pushes = {};
    _client.reset();
    _services.emplace(_files.Folder(),
                      ServicesOptions{.AllowsDeveloperMessages = allowsDeveloperMessages, .Seed = 5, .Now = &_now});
    _client = std::make_unique<Client>(_folder / "phone", _services->Url(), _web);
    // Longer than the 20 seconds of RunUntil, so a stuck test ends with that error and not with a
    // lost connection.
    _client->Params.EnetMaxTimeout = _client->Params.EnetMinTimeout = 30'000;
    _client->Auth.SetToken(Wait(_client->Auth.RequestNewToken()));
    _client->Model.Start();
    RunUntil([&] { return _client->IsConnected(); });
    _pushes = _client->Model.UserPeer.PacketReceived.OnCall.Listen(On<&Players::OnPush>(this));
  }
  void RunUntil(const std::function<bool()>& condition) {
    for (const auto start = std::chrono::steady_clock::now(); !condition();) {
      if (std::chrono::steady_clock::now() - start > std::chrono::seconds(20)) throw std::runtime_error("no end");
      _services->Serve(1);
      _loop.Step(std::chrono::milliseconds(1));
      _client->Frame();
    }
  }
  template <class T>
  T Wait(const Awaiter<T>& awaiter) {
    RunUntil([&] { return awaiter.IsCompleted(); });
    return awaiter.GetResult();
  }
  // The first byte tells the kind: 0 is an event for the client, 6 the image of what the server
  // owns. That image is read into _user, so Load has to come before it. Another kind fails the
  // test.
  void OnPush(const ReceivedNetworkPeerPacket& packet) {
    BinaryReadStream stream(packet.Bytes);
    std::uint8_t kind;
    stream.TryReadByte(kind);
    if (kind == 0) return _events.Handle(stream);
    EXPECT_TRUE(kind == 6 && _user->ReadOnly().ReadImage(stream));
  }

  // Frames run until the reply is here, so pushes that come before it have been handled when this
  // returns.
  Reply Request(const Message& message) { return Wait(_client->UserPeer()->Request(_encoder.Encode(message))); }
  std::string Send(const Message& message) {
    const Reply reply = Request(message);
    return reply.IsRight() ? reply.AsRight().ToString() : "refused: " + reply.AsLeft().AsString();
  }
  // Leaves _index alone, for tests that choose their numbers. SendNext moves it on even if the
  // message is refused, as the server does with a message that breaks a rule.
  std::string Send(std::int64_t index, UserMessage&& message) {
    message.Index.SetValue(index);
    return Send(message);
  }
  std::string SendNext(UserMessage&& message) { return Send(_index++, std::move(message)); }
  // The answer is the number that the server awaits next and whether it takes developers'
  // messages.
  std::string Greet() { return Send(ConnectionInitRequest(IUser::DataVersion, _metadata->Version)); }
  // Takes a number like the other messages, which is why tests that number by hand go on with 1
  // after the first Load. The old user is deactivated before emplace destroys it.
  void Load() {
    GetUserDataRequest request;
    request.Index.SetValue(_index++);
    if (_user) _user->DeactivateAll();
    _user.emplace(*_metadata);
    ASSERT_TRUE(_user->ReadValue(Request(request).AsRight()));
    _user->ActivateAll();
  }
  ActionMakeRequest Action(std::string_view id, std::int64_t time = StartTime) {
    return {_metadata->Actions.Enum(), _metadata->Actions.Get(id), time};
  }
  void AddTo(SendMessagesRequest& batch, std::int64_t index, UserMessage&& message) {
    message.Index.SetValue(index);
    batch.Add(message, _encoder);
  }
  UserClientData& Kept() { return _services->Room.PlayerOf("player1").State(); }

  Engine::TemporaryFolder _folder;
  const Engine::Files _files{_folder / "server"};
  Engine::FrameLoop _loop;
  Engine::WebRequests _web;
  SetNow _now;
  std::optional<LocalServices> _services;
  std::unique_ptr<Client> _client;
  const std::unique_ptr<Metadata> _metadata = Zendrik::LocalGame::LoadConfiguration();
  std::optional<UserClientData> _user;
  ClientEvents _events;
  MessageEncoder _encoder;
  std::int64_t _index = 0;
  Subscription _pushes;
};

struct UnknownRequest : UserMessage {
  std::string_view Type() const override { return "unknown_request"; }
};

const std::string Ok = StringValue("ok").ToString();

// Client and server make the same random moves and must have equal images after each batch. The
// seeds are fixed, so a run can be repeated.
TEST_F(Players, TwentyThousandRandomActionsLeaveBothSidesTheSameImage) {
  Load();
  Zendrik::LocalGame::RandomMoves moves(11);
  std::mt19937 random(11);
  std::map<std::string, int> made;
  int restarts = 0;
  std::int64_t pause = 0;
  for (int count = 0; count < 20'000;) {
    SendMessagesRequest batch;
    // Sizes of 1 to 9 come once in twenty each and ten the rest of the time, because 11 to 20 are
    // cut to it: 7.75 on average, or about 2,600 batches and 26 restarts for the 20,000 actions.
    for (const int size = 1 + static_cast<int>(random() % 20); batch.Messages.Count() < std::min(size, 10);) {
      _user->Time().CurrentTime.SetValue(_user->Time().Now() + pause + static_cast<std::int64_t>(random() % 3000));
      const ActionDescription* action = moves.Choose(*_user);
      // With no move to make, the player waits three hours before the next look, so that time can
      // bring something new.
      pause = action ? 0 : DayMs / 8;
      // Schedules note when they were looked at, so the server has to see every time that the client does.
      if (!action) action = &_metadata->Actions.Get("empty");
      // The server's clock follows the client's, so no time in the batch is ahead of it when the
      // batch is sent.
      _now.Set(_user->Time().Now());
      AddTo(batch, _index++, Action(action->Id(), _user->Time().Now()));
      ASSERT_TRUE(action->Make(*_user).IsRight());
      ++made[action->Id()];
      ++count;
    }
    ASSERT_THAT(Send(batch), testing::Not(testing::HasSubstr("False"))) << "before action " << count;
    if (random() % 100 == 0) {
      StartServer();
      ++restarts;
    }
    ASSERT_EQ(DifferenceOf(ImageOf(*_user), Kept()), "") << "after action " << count;
  }
  EXPECT_GT(restarts, 10);
  const std::string kinds = fmt::format("{}", fmt::join(made, " "));
  for (const char* kind :
       {"dice_roll", "make_step", "set_rate", "chance_card", "boss", "start_stage_2", "path_decision"}) {
    EXPECT_THAT(kinds, testing::HasSubstr(kind));
  }
}

// In the batch, 0 is run and then known; 2 comes before its turn; 1 is a second roll before the
// step and breaks a rule, yet its number is used up. So 2 is awaited next, and greeting twice
// doesn't change that.
TEST_F(Players, EachNumberIsRunOnceAndInItsTurn) {
  SendMessagesRequest early;
  AddTo(early, 0, Action("dice_roll"));
  AddTo(early, 0, Action("dice_roll"));
  AddTo(early, 2, Action("make_step"));
  AddTo(early, 1, Action("dice_roll"));
  early.Messages.Add().SetValue(Bytes{1, 2, 3});
  EXPECT_EQ(Send(early),
            R"([[True,"ok"],[False,"duplicate"],[False,"out_of_sync"],[False,"error"],[False,"out_of_sync"]])");
  EXPECT_EQ(Greet(), "[2,False]");
  EXPECT_EQ(Greet(), "[2,False]");
  EXPECT_EQ(Send(ConnectionInitRequest(IUser::DataVersion, _metadata->Version + 1)), "refused: other_configuration");
  EXPECT_EQ(Send(ConnectionInitRequest(IUser::DataVersion - 1, _metadata->Version)), "refused: error");

  // A duplicate or a number out of turn uses up nothing, while a message with the awaited number
  // does, even if it is refused. So the errors go from 2 to 5, the state stays as it was, and 6 is
  // accepted.
  const Bytes before = ImageOf(Kept());
  EXPECT_EQ(Send(0, Action("make_step")), "refused: duplicate");
  EXPECT_EQ(Send(3, Action("make_step")), "refused: out_of_sync");
  EXPECT_EQ(Send(2, ActionMakeRequest(_metadata->Actions.Enum())), "refused: error");
  EXPECT_EQ(Send(3, Action("dice_roll")), "refused: error");
  EXPECT_EQ(Send(4, Action("dice_roll", StartTime + 1000)), "refused: error");
  EXPECT_EQ(Send(5, UnknownRequest()), "refused: error");
  EXPECT_EQ(DifferenceOf(before, Kept()), "");
  EXPECT_EQ(Send(6, Action("make_step", StartTime + UserRoom::MaxTimeAhead)), Ok);

  // Who has not heard that a message was refused hears it now.
  StartServer();
  EXPECT_EQ(Send(1, Action("dice_roll")), "refused: error");
  EXPECT_EQ(Send(5, UnknownRequest()), "refused: error");
  EXPECT_EQ(Send(6, Action("make_step")), "refused: duplicate");

  _now.Set(StartTime + UserRoom::MaxTimeAhead + 5000);
  _index = 7;
  Load();
  EXPECT_EQ(_user->Time().Now(), StartTime + UserRoom::MaxTimeAhead + 5000);
  EXPECT_EQ(DifferenceOf(ImageOf(*_user), Kept()), "");
}

// Two hours back and two hours ahead, while the server's clock stands still. Both actions count,
// but the player's time ends up no further than MaxTimeAhead, and the one energy that the roll
// cost hasn't come back.
TEST_F(Players, AWrongClockLosesNoActionAndEarnsNoEnergy) {
  Load();
  const std::int64_t energy = Kept().GetCounter("energy").Amount();
  EXPECT_EQ(SendNext(Action("dice_roll", StartTime - 7'200'000)), Ok);
  EXPECT_EQ(SendNext(Action("make_step", StartTime + 7'200'000)), Ok);
  EXPECT_EQ(Kept().GetCounter("energy").Amount(), energy - 1);
  EXPECT_EQ(Kept().Time().Now(), StartTime + UserRoom::MaxTimeAhead);
}

// The server has been 400 days ahead when the date goes back. Time then holds at the last that the
// player had and goes on from there: an hour on the clock is an hour in the game.
TEST_F(Players, TimeGoesOnThoughTheMachinesDateIsSetBackBetweenTwoRuns) {
  constexpr std::int64_t hour = 3'600'000;
  for (const bool hasNotes : {true, false}) {
    _now.Set(StartTime + 400 * DayMs);
    Load();
    const std::int64_t last = _user->Time().Now();
    _client.reset();
    _services.reset();
    for (const char* notes : {"World.json", "World.json.copy"}) {
      // Removing must succeed, so this also shows that both files were there. Without them the
      // time has to come from what else is stored.
      if (!hasNotes) ASSERT_TRUE(std::filesystem::remove(_files.Path(notes)));
    }
    _now.Set(StartTime);
    StartServer();
    Load();
    EXPECT_EQ(_user->Time().Now(), last);
    _now.Set(StartTime + hour);
    Load();
    EXPECT_EQ(_user->Time().Now(), last + hour);
  }
  // Or each mistake that is put right would be added to the ones before.
  const std::int64_t next = _user->Time().Now() + DayMs;
  _now.Set(next);
  StartServer();
  Load();
  // The clock has now caught up with the game and passed it, so the correction must be gone and
  // not be added to the new date.
  EXPECT_EQ(_user->Time().Now(), next);
}

// Or what the day has brought could be had again, and what was done in it would be lost.
TEST_F(Players, ADayThatHasBegunBeginsOnlyOnceThoughClocksDiffer) {
  // The first midnight after StartTime: the division drops the part of the day that has passed,
  // and 1,700,000,000,000 becomes 1,700,006,400,000.
  constexpr std::int64_t Midnight = (StartTime / DayMs + 1) * DayMs;
  _now.Set(Midnight - 30'000);
  Load();
  // Asked anew each time, because a refusal makes the server go back to a stored state.
  const auto chain = [this]() -> IntData& { return Kept().GetOfferCollection("treasure_trail").CurrentIndex; };
  chain().SetValue(2);
  // The server is 30 seconds before midnight and the client 10 after it. The client's time begins
  // the day, which puts the chain back to 0. Neither a new sign-in nor actions from before
  // midnight may do so a second time.
  EXPECT_EQ(SendNext(Action("empty", Midnight + 10'000)), Ok);
  ASSERT_EQ(chain().Value(), 0) << "before the day has begun";

  chain().SetValue(3);
  Load();
  EXPECT_EQ(chain().Value(), 3) << "after a new sign-in";
  // A refusal makes the server take back the state that it has stored last.
  EXPECT_EQ(SendNext(Action("empty", Midnight - 10'000)), Ok);
  EXPECT_EQ(SendNext(Action("make_step", Midnight - 9'000)), "refused: error");
  EXPECT_EQ(chain().Value(), 3) << "after a refusal";
}

// The checks of what is owned follow the reply at once, with no further frames, so they hold only
// if the push came first.
TEST_F(Players, WhatTheServerOwnsReachesTheClientBeforeTheReply) {
  Load();
  const ReadOnlyData& owned = _user->ReadOnly();
  EXPECT_EQ(SendNext(SetLanguageRequest("de")), Ok);
  EXPECT_EQ(owned.Language.Value(), "de");
  for (const char* version : {"1.0", "2.0"}) {
    EXPECT_EQ(SendNext(SetFirstVersionRequest(version)), Ok);
    EXPECT_EQ(SendNext(RegisterFCMTokenRequest("token")), Ok);
    EXPECT_EQ(SendNext(AddVisitedBiomeRequest("desert")), Ok);
  }
  EXPECT_EQ(owned.FirstVersion.Value(), "1.0");
  EXPECT_EQ(owned.FCMTokens.Count(), 1);
  // With the first token that makes four, and three are kept: the oldest gives way.
  for (const char* token : {"second", "third", "fourth"}) EXPECT_EQ(SendNext(RegisterFCMTokenRequest(token)), Ok);
  ASSERT_EQ(owned.FCMTokens.Count(), 3);
  EXPECT_EQ(owned.FCMTokens[0].Value(), "second");

  // As if the line had taken the push with it.
  EXPECT_EQ(SendNext(SetPlatformRequest("google")), Ok);
  owned.Platform.SetValue("stale");
  EXPECT_EQ(SendNext(SoftReconnectedRequest()), Ok);
  EXPECT_EQ(owned.Platform.Value(), "google");

  std::int64_t restart = -1;
  const Listener listener(_events.RestartTsChanged.Handler, [&](std::int64_t time) { restart = time; });
  // A window of 5 from StartTime + 1, so it is over at StartTime + 6, and the client is then told
  // 0. Setting restart to -1 in between shows that a client that reconnects is told again.
  _services->AnnounceMaintenance(WebService::Window{StartTime + 1, 5});
  RunUntil([&] { return restart == StartTime + 1; });
  restart = -1;
  EXPECT_EQ(SendNext(SoftReconnectedRequest()), Ok);
  RunUntil([&] { return restart == StartTime + 1; });
  _now.Set(StartTime + 6);
  RunUntil([&] { return restart == 0; });
  EXPECT_FALSE(_services->Web.Maintenance);

  EXPECT_EQ(SendNext(SetUserNameRequest("Ann")), Ok);
  EXPECT_EQ(SendNext(SetUserNameRequest("")), "refused: error");
  EXPECT_EQ(SendNext(SetUserAvatarRequest("avatar_3")), Ok);
  StartServer();
  Load();
  EXPECT_EQ(_user->Name().Value(), "Ann");
  EXPECT_EQ(_user->Avatar().Value(), "avatar_3");
  EXPECT_EQ(_user->BiomesVisited().Count(), 2);
}

TEST_F(Players, DevelopersMessagesAreRefusedUnlessSwitchedOn) {
  for (const bool isOn : {false, true}) {
    StartServer(isOn);
    EXPECT_EQ(Greet(), fmt::format("[{},{}]", _index, isOn ? "True" : "False"));
    CheatsSetCounterRequest cheat(*_metadata);
    cheat.Counter.SetValue(&_metadata->Counters.Get("supply"));
    cheat.Amount.SetValue(4711);
    cheat.Time.SetValue(StartTime);
    EXPECT_EQ(SendNext(std::move(cheat)) == Ok, isOn);
    EXPECT_EQ(Kept().GetCounter("supply").Amount() == 4711, isOn);
    EXPECT_EQ(SendNext(CheatsClearDataRequest()) == Ok, isOn);
    // Holds either way: the cheat was refused, or its amount has been cleared.
    EXPECT_NE(Kept().GetCounter("supply").Amount(), 4711);
  }
}

TEST(MessageRules, MarkWhatWasSeenAndExchangeSpareCards) {
  TestPlayer player(R"({
    "counters": {"supply": "default", "timer": "default"},
    "schedules": {"never": [1000, false, []]},
    "events": {"rush": {"mini_event": {"requirement": "false", "timer": "timer", "schedule": "never", "duration": 1}}},
    "collection_items": {"tent": {"exchange_points": 5}},
    "collections": {"camp": {"items": ["tent"]}},
    "collections_exchangers": {"trader": [["camp"], [[10, {"counter": ["supply", 7]}]]]}})");
  const Metadata& metadata = player.Configuration;
  const auto views = [&](const std::vector<std::string>& cards) {
    return RunMessage(player.User, MarkCollectionItemsAsViewedRequest(cards));
  };
  const CollectionItemData& tent = player.User.GetCollectionItem("tent");
  // One unknown card refuses the whole message, and tent stays new, so nothing is marked by
  // halves.
  EXPECT_FALSE(views({"tent", "unknown"}));
  EXPECT_TRUE(tent.IsNew.Value());
  EXPECT_TRUE(views({"tent"}));
  EXPECT_FALSE(tent.IsNew.Value());

  EXPECT_FALSE(RunMessage(player.User, MarkSeenEventRequest(metadata)));
  EXPECT_TRUE(RunMessage(player.User, MarkSeenEventRequest(metadata, metadata.Events.Get("rush"))));
  EXPECT_TRUE(player.User.GetEvent("rush").Seen.Value());

  player.Award(R"({"collection_item": ["tent", 4]})");
  const std::string given[] = {"tent", "tent"};
  const CollectionExchangeRequest exchange(metadata, metadata.CollectionsExchangers.Get("trader"), 0, given);
  // Two tents at 5 points each make the 10 that the prize costs. Of the two left one has to be
  // kept, and a single spare is worth 5, so the same exchange is refused the second time and
  // supply stays at 7.
  EXPECT_TRUE(RunMessage(player.User, exchange));
  EXPECT_FALSE(RunMessage(player.User, exchange));
  EXPECT_EQ(tent.Collected.Value(), 2);
  EXPECT_EQ(player.Counter("supply"), 7);
}

TEST_F(Players, AnActionThatThrowsHalfwayLeavesNoTrace) {
  Load();
  int throws = 0;
  // Hung on the server's metadata and not on the test's own copy, so the client's actions don't
  // throw.
  const Listener breaks(Kept().Metadata().Actions.Get("dice_roll").OnMade, [&](auto&&...) {
    ++throws;
    throw Error("broken");
  });
  SendMessagesRequest batch;
  AddTo(batch, 1, Action("set_rate_2"));
  AddTo(batch, 2, Action("dice_roll"));
  AddTo(batch, 3, Action("set_rate_3"));
  std::string stack;
  const Listener log(Engine::Log::Written(), [&](const Engine::LogEntry& entry) { stack += entry.Stack; });
  EXPECT_EQ(Send(batch), R"([[True,"ok"],[False,"error"],[True,"ok"]])");
  EXPECT_EQ(throws, 1);
  EXPECT_THAT(stack, testing::HasSubstr("(Orvane.Local.Shared/Actions/ActionDescription.cpp:"));
  // The client makes the two actions that were accepted. Equal images then mean that the roll left
  // nothing behind, while the action before it was kept.
  for (const char* id : {"set_rate_2", "set_rate_3"}) ASSERT_TRUE(_metadata->Actions.Get(id).Make(*_user).IsRight());
  EXPECT_EQ(DifferenceOf(ImageOf(*_user), Kept()), "");
}

TEST_F(Players, WhatCannotBeStoredHasNotHappened) {
  Load();
  // A directory with the name of the temporary file, so the player's file can't be written.
  const std::filesystem::path obstacle = _files.Folder() / ".player1.player.new";
  std::filesystem::create_directory(obstacle);
  // Nothing is stored, so the number stays free, and the same message is accepted at the end, once
  // the directory is gone.
  EXPECT_EQ(Send(1, Action("dice_roll")), "refused: not_stored");
  EXPECT_EQ(Send(1, SoftReconnectedRequest()), "refused: not_stored");
  int errors = 0;
  const Listener log(Engine::Log::Written(), [&](const Engine::LogEntry&) { ++errors; });
  for (int i = 0; i < 10; ++i) _services->Serve();
  EXPECT_EQ(errors, 0) << "it tries again though nothing has changed";
  std::filesystem::remove(obstacle);
  EXPECT_EQ(DifferenceOf(ImageOf(*_user), Kept()), "");
  EXPECT_EQ(Send(1, Action("dice_roll")), Ok);
}

TEST_F(Players, AreToldOnceTheirFolderHasGone) {
  Load();
  // A server that made the folder anew would find no players in it. It has to refuse until the
  // folder is back, and then take number 1 as if it hadn't been sent before.
  std::filesystem::rename(_files.Folder(), _folder / "elsewhere");
  EXPECT_EQ(Send(1, Action("dice_roll")), "refused: not_stored");
  EXPECT_EQ(_services->Web.Handle({"POST", "/analytics", {}, "roll"})->Status, 500);
  EXPECT_FALSE(std::filesystem::exists(_files.Folder())) << "the next start would begin a new game there";
  std::filesystem::rename(_folder / "elsewhere", _files.Folder());
  EXPECT_EQ(Send(1, Action("dice_roll")), Ok);
}

TEST_F(Players, CanConnectWhileTheDiskIsBusy) {
  Load();
  const RealNow now;
  EnetHost host({}, now);
  ITransportPeer& peer = host.Create();
  host.Start(AddressFamily::IPv4);
  peer.Connect(IpAddress::Loopback(AddressFamily::IPv4), _services->Game.Port(), 0);

  // Whoever opens a pipe waits until somebody opens its other end.
  const std::filesystem::path pipe = _files.Folder() / ".player1.player.new";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  bool isConnected = false;
  int otherEnd = -1, turns = 0;
  // Called while a file operation waits. Opening the reading end lets the write go on. That
  // happens once the peer has connected, or at the hundredth turn, so that a peer that can't
  // connect fails the test and doesn't hang it.
  Engine::WhileFilesWait = [&] {
    _services->Game.KeepAlive();
    isConnected |= peer.TryGetPacket().has_value();
    if (otherEnd < 0 && (isConnected || ++turns == 100)) otherEnd = open(pipe.c_str(), O_RDONLY | O_NONBLOCK);
  };
  EXPECT_EQ(Send(1, Action("dice_roll")), "refused: not_stored") << "a pipe can't be flushed";
  // The callback refers to locals of this test and must not outlive them.
  Engine::WhileFilesWait = nullptr;
  EXPECT_TRUE(isConnected);
  close(otherEnd);
}

TEST_F(Players, KeepTheirGameWhenTheConfigurationAllowsLessThanBefore) {
  Load();
  EXPECT_EQ(SendNext(Action("dice_roll")), Ok);
  const std::int64_t energy = Kept().GetCounter("energy").Amount();
  // More than the configuration has, as if a former one had allowed it. The file is written by
  // hand once client and services are gone, and it names no version of the configuration, which
  // the end of the test relies on.
  Kept().GetBuilding("base_1_1_0").GradeIndex.SetValue(1000);
  const Bytes file = WriteMessagePack(DictionaryValue(
      {{"next_index", LongValue(_index)}, {"state", Kept().WriteValue()}, {"records", DictionaryValue({})}}));
  _client.reset();
  _services.reset();
  Vault(_files).Write({{"player1.player", {file.begin(), file.end()}}});
  StartServer();
  EXPECT_EQ(Kept().GetCounter("energy").Amount(), energy);
  const BuildingData& building = Kept().GetBuilding("base_1_1_0");
  // Cut down to the highest grade there is, instead of losing the game over it.
  EXPECT_EQ(building.GradeIndex.Value(), building.Description.MaxGradeIndex());
  // What an older file doesn't tell, the client does.
  EXPECT_EQ(Send(_index, Action("make_step")), "refused: other_configuration");
  Greet();
  EXPECT_EQ(SendNext(Action("make_step")), Ok);
}

TEST_F(Players, BeginAnewIfTheirBaseIsNoMoreAndTheLogNamesThePart) {
  const IValue state = DictionaryValue({{"current_builder", StringValue("demolished")}});
  const Bytes file = WriteMessagePack(DictionaryValue({{"state", state}, {"records", DictionaryValue({})}}));
  Vault(_files).Write({{"player1.player", {file.begin(), file.end()}}});
  std::string log;
  const Listener written(Engine::Log::Written(), [&](const Engine::LogEntry& entry) { log += entry.Text; });
  StartServer();
  EXPECT_EQ(Greet(), "[0,False]");
  EXPECT_THAT(log, testing::HasSubstr("\"current_builder\""));
}

TEST_F(Players, ADamagedFileIsPutAsideAndItsCopyCarriesOn) {
  Load();
  EXPECT_EQ(Send(1, Action("dice_roll")), Ok);
  const Bytes before = ImageOf(Kept());
  // Flips one bit in the middle. A cut to a third then takes that place away too, so it is a case
  // of its own. The result is returned to be compared with the file that the server puts aside.
  const auto damage = [&](const std::string& name, bool isCut) {
    std::string content = *_files.Read(name);
    content[content.size() / 2] ^= 4;
    if (isCut) content.resize(content.size() / 3);
    _files.Write(name, content);
    return content;
  };
  for (const std::string name : {"player1.player", "player1.account"}) {
    for (const bool isCut : {false, true}) {
      const auto whole = Vault::Peek(_files, name);
      const std::string damaged = damage(name, isCut);
      EXPECT_EQ(Vault::Peek(_files, name), whole);
      StartServer();
      EXPECT_EQ(Greet(), "[2,False]");
      EXPECT_EQ(DifferenceOf(before, Kept()), "");
      EXPECT_EQ(_files.Read(name + ".damaged"), damaged);
    }
  }

  damage("player1.player", false);
  damage("player1.player.copy", false);
  // With both damaged there is nothing to carry on from, and a new game begins.
  StartServer();
  EXPECT_EQ(Greet(), "[0,False]");

  // Whole, but of another game.
  Vault(_files).Write({{"player1.player", "somebody's"}});
  StartServer();
  EXPECT_EQ(Greet(), "[0,False]");
  EXPECT_THAT(*_files.Read("player1.player.damaged"), testing::StartsWith("somebody's"));
}

TEST_F(Players, AFileThatCannotBeReadIsReplacedByItsCopyOrLeftAlone) {
  Load();
  EXPECT_EQ(Send(1, Action("dice_roll")), Ok);
  const Bytes before = ImageOf(Kept());
  const std::filesystem::path file = _files.Path("player1.player");
  const std::filesystem::path unreadable = "/sys/kernel/uevent_seqnum";  // shorter than the system says
  for (const bool hasCopy : {true, false}) {
    std::filesystem::remove(file);
    std::filesystem::create_symlink(unreadable, file);
    if (!hasCopy) _files.Remove("player1.player.copy");
    StartServer();
    // The copy is enough to go on. Without it the server refuses instead of beginning anew, and
    // leaves the link in place, as the last check shows.
    EXPECT_EQ(Greet(), hasCopy ? "[2,False]" : "refused: not_stored");
    if (hasCopy) EXPECT_EQ(DifferenceOf(before, Kept()), "");
  }
  EXPECT_EQ(std::filesystem::read_symlink(file), unreadable);
}

TEST(Vault, AJournalThatTheDiskHasTakenInSpiteOfAnErrorIsNotWrittenOverNewerFiles) {
  const Engine::TemporaryFolder folder;
  const Engine::Files files(folder);
  std::filesystem::create_directory(folder / ".ann.new");  // keeps "ann" from being written, so the journal stays
  Vault(files).Write({{"ann", "1"}, {"bob", "1"}});
  const std::string journal = files.Read("Journal").value();
  std::filesystem::remove(folder / ".ann.new");

  Vault vault(files);
  std::filesystem::create_directory(folder / ".Journal.new");
  EXPECT_THROW(vault.Write({{"ann", "1"}, {"bob", "1"}}), std::system_error);
  std::filesystem::remove(folder / ".Journal.new");
  // The journal put back is older than the write that follows. If it were still there afterwards,
  // the next Vault would carry it out and ann would be 1 again.
  files.Write("Journal", journal);  // as if only the error had been wrong
  vault.Write({{"ann", "2"}});
  EXPECT_EQ(Vault(files).Read("ann"), "2");
}

TEST(Vault, ABackupThatKeepsRemovedFilesBringsBackNothingOld) {
  const Engine::TemporaryFolder folder, backup;
  const Engine::Files files(folder), restored(backup);
  const auto backUp = [&] {
    using enum std::filesystem::copy_options;
    // Overwrites but doesn't remove, so a journal that is gone from the folder stays in the
    // backup, where it mustn't undo the newer ann.
    std::filesystem::copy(files.Folder(), restored.Folder(), recursive | overwrite_existing);
  };
  std::filesystem::create_directory(folder / ".ann.new");  // keeps "ann" from being written, so the journal stays
  Vault(files).Write({{"ann", "1"}, {"bob", "1"}});
  std::filesystem::remove(folder / ".ann.new");
  backUp();
  // The file of ann could not be written, so this 1 comes from the journal.
  ASSERT_EQ(Vault::Peek(restored, "ann"), "1");
  Vault(files).Write({{"ann", "2"}});
  backUp();
  EXPECT_EQ(Vault(restored).Read("ann"), "2");
}

TEST_F(Players, GoOnBesideWhatOtherSystemsPutThere) {
  Load();
  // Ends in .account like a real one, but must not be taken for a player's.
  std::ofstream(_files.Folder() / "._player1.account") << "a Mac's";
  StartServer();
  EXPECT_EQ(Greet(), "[1,False]");
}

TEST_F(Players, AFolderThatCannotBeListedIsNotEmpty) {
  const Vault vault(_files);
  // Made after the vault, so that the listing is what runs out of files. An empty list would look
  // like a server without players.
  const Framework::NoFreeFiles noFreeFiles;
  EXPECT_THROW(vault.Names(".account"), std::system_error);
}

TEST_F(Players, ACopyThatIsLeftAloneIsKeptThoughItIsOfAnotherGame) {
  Vault(_files).Write({{"player1.player", "somebody's"}});
  std::filesystem::remove(_files.Path("player1.player"));
  // The copy alone is left, and nothing can be written under the player's name. The server must
  // refuse and still keep that content, under the name for damaged files.
  std::filesystem::create_directory(_files.Folder() / ".player1.player.new");
  StartServer();
  EXPECT_EQ(Greet(), "refused: not_stored");
  EXPECT_THAT(_files.Read("player1.player.damaged").value_or("lost"), testing::StartsWith("somebody's"));
}

}  // namespace
}  // namespace LocalServer
