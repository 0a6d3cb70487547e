/*
 * Drives the queue of commands frame by frame against a fake server, and checks what becomes of
 * the commands through timeouts, refusals, restarts and kills. A test opens a lobby by Start or
 * Begin, puts commands in the queue by Send, and then alternates between Step, which lets a frame
 * pass, and an answer on the Wire. The server, the data folder and the recorded errors belong to
 * the fixture and outlive the lobby, so a second lobby finds the file that the first has left.
 * Because a request stays open until it is answered, a test can stop at any point between sending
 * and reply.
 */
#include <gmock/gmock.h>

#include <random>
#include <set>
#include <thread>

#include "Engine/Application/Application.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Orvane.Local.Network/Options/NetworkOptions.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/ConnectionInit.h"
#include "Zendrik.Scripts/Session/Commands/NetworkCommandsSerializationController.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Scopes/Installer.h"
#include "Zendrik.Scripts/Session/Tests/FakeServer.h"

namespace Zendrik::Game {
namespace {

using namespace Framework;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Holds the one request under way until the test says what becomes of it.
struct Line : ICommandChannel {
  bool IsConnected() const override { return IsUp; }
  std::string Uid() const override { return Account; }
  Awaiter<Reply> Request(const Message& message, int) override {
    EXPECT_FALSE(Pending) << "two requests at once";
    // Keeps the encoded bytes and not the message, so that the server gets what would really go
    // over the line.
    Sent = MessageEncoder().Encode(message);
    return Pending.emplace().GetAwaiter();
  }
  // Empties Pending before completing it, because the queue may go on at once and make its next
  // request, which must find the place free. Throws if no request is waiting.
  void Answer(Reply reply) { std::exchange(Pending, std::nullopt).value().Complete(std::move(reply)); }

  bool IsUp = true;
  std::string Account = "ann";
  Bytes Sent;
  std::optional<Deferred<Reply>> Pending;
};

struct Commands : testing::Test, ILobbyReloadController {
  static constexpr const char* File = "Messages.bin";

  // A lobby begins, as far as the queue is concerned.
  Awaiter<bool> Begin(const Shared::Metadata& configuration) {
    // Replacing the lobby destroys the one before it first, and that one may still save its
    // commands.
    Lobby.emplace("Lobby", [&](Engine::ScopeBuilder& builder) {
      builder.AddInstance(Wire);
      builder.AddInstance(Options);
      builder.AddInstance(Bus);
      builder.AddInstance(configuration);
      builder.AddInstance<ILobbyReloadController>(*this);
      builder.Add<GamePauseStateProvider>();
      builder.Add<ScopeInitializer<LobbyInstaller>>();
      builder.Add<CommandManagerModel>();
      builder.Add<NetworkCommandsSerializationController>();
    });
    // The saved commands go first. After them, the new connection tells the number from which the
    // queue goes on counting.
    if (!co_await Lobby->Resolve<NetworkCommandsSerializationController>().SendSavedCommands()) co_return false;
    const auto init = co_await InitConnection(Queue(), configuration.Version, Bus);
    if (init) Queue().SetCommandIndex(init->CommandIndex);
    co_return init.has_value();
  }
  bool Start() { return Start(Configuration); }
  bool Start(const Shared::Metadata& configuration) {
    // Begin keeps a reference to the configuration, so this must live until the lobby has begun.
    const Awaiter<bool> begun = Begin(configuration);
    while (!begun.IsCompleted()) Serve();
    return begun.GetResult();
  }
  // The process dies: nothing more reaches the disk.
  void Kill() {
    // Disposing of the lobby saves the queue, which a dying process couldn't do. So the file is
    // read before and put back afterwards, or removed if there was none.
    const std::optional<std::string> file = Application.Data().Read(File);
    Lobby.reset();
    Wire.Pending.reset();
    file ? Application.Data().Write(File, *file) : Application.Data().Remove(File);
  }

  CommandManagerModel& Queue() { return Lobby->Resolve<CommandManagerModel>(); }
  // The mail id serves as a label: by it, the tests recognise a command in the file and on the
  // server.
  CommandModel Send(std::int64_t id) { return Queue().Send<Shared::ReadMailRequest>(id); }
  std::vector<CommandModel> SendMany(int count) {
    std::vector<CommandModel> sent;
    for (int id = 0; id < count; ++id) sent.push_back(Send(id));
    return sent;
  }
  void Step(int milliseconds = 10) { Application.Frames().Step(std::chrono::milliseconds(milliseconds)); }
  void Serve() {
    // A frame passes only if no request is waiting, so one call answers one request at most.
    if (!Wire.Pending) Step();
    if (Wire.Pending) Wire.Answer(Server.Handle(Wire.Sent));
  }
  void Drain() {
    // The limit lets a test with a stuck queue fail at its next check instead of running forever.
    for (int i = 0; i < 1000 && Queue().Count() > 0; ++i) Serve();
  }

  // The ids in the order in which the server ran them. Commands of other classes are left out.
  std::vector<std::int64_t> IdsRun() const {
    std::vector<std::int64_t> ids;
    for (const auto& message : Server.Run) {
      if (const auto* mail = dynamic_cast<Shared::ReadMailRequest*>(message.get())) ids.push_back(mail->MailId.Value());
    }
    return ids;
  }
  // Each saved id with its number.
  std::vector<std::pair<std::int64_t, std::int64_t>> Saved() {
    std::vector<std::pair<std::int64_t, std::int64_t>> saved;
    const std::optional<std::string> file = Application.Data().Read(File);
    if (!file) return saved;
    const auto messages = MessagesSerializer::Deserialize(Bytes(file->begin(), file->end()), Configuration);
    for (const auto& message : messages.value().Messages) {
      // The cast to a reference throws if the file holds a command of another class, so calling
      // this also checks that no such command was saved.
      saved.emplace_back(dynamic_cast<Shared::ReadMailRequest&>(*message).MailId.Value(), message->Index.Value());
    }
    return saved;
  }
  void OnError(const ExceptionParameters& error) { Errors.push_back(error); }
  // Only counts. A test that wants the new lobby has to begin it itself.
  void Reload() override { ++Reloads; }

  Engine::TemporaryFolder Folder;
  Engine::Application Application{{Folder, "Content"}};
  const Shared::Metadata Configuration{7}, NewerConfiguration{8};
  FakeServer Server{Configuration};
  Line Wire;
  Network::NetworkOptions Options;
  ExceptionsModel Bus;
  std::vector<ExceptionParameters> Errors;
  int Reloads = 0;
  Subscription Listening = Bus.ExceptionReceived().OnCall.Listen(On<&Commands::OnError>(this));
  // Stays the last member, so that it is destroyed first, while the Wire, the Bus and the
  // Application that it uses still exist.
  std::optional<Engine::Scope> Lobby;
};

// For example, UpTo(3) is 0, 1, 2.
std::vector<std::int64_t> UpTo(int count) {
  std::vector<std::int64_t> ids;
  for (int id = 0; id < count; ++id) ids.push_back(id);
  return ids;
}

TEST_F(Commands, GoOneByOneUntilTenAreWaiting) {
  ASSERT_TRUE(Start());
  const std::vector<CommandModel> sent = SendMany(19);
  Wire.IsUp = false;
  Step();
  EXPECT_FALSE(Wire.Pending);
  Wire.IsUp = true;

  Step();
  // The server runs the whole batch before its reply is changed, so id 2 counts as run although
  // its sender is told of an error.
  Reply reply = Server.Handle(Wire.Sent);
  std::vector<IValue> entries(reply.AsRight().AsList().begin(), reply.AsRight().AsList().end());
  entries[2] = ListValue({BoolValue(false), StringValue("error")});
  Wire.Answer(Right(ListValue(entries)));
  Drain();

  // Of the 19, the first ten go as one batch. The nine left are too few for another, and go one by
  // one.
  EXPECT_THAT(Server.Batches, ElementsAre(10));
  EXPECT_EQ(IdsRun(), UpTo(19));
  for (int i = 0; i < 19; ++i) EXPECT_EQ(sent[i].GetResult().IsLeft(), i == 2) << i;
  // An error in the entry of one command is the business of its sender, and isn't reported as a
  // fault of the connection.
  EXPECT_THAT(Errors, IsEmpty());
}

TEST_F(Commands, StayWhereNoAnswerCanBeHad) {
  const auto list = [](std::vector<IValue> items) { return Reply(Right(ListValue(std::move(items)))); };
  const IValue ok = ListValue({BoolValue(true), NullValue()});
  const struct {
    const char* Name;
    // One command travels alone, and ten travel as a batch, whose reply is a list with an entry
    // for each.
    int Waiting;
    Reply Answer;
    // How often the answer is given until the error is reported. The 9 are the first attempt and
    // eight resends, and the 8 appears in the condition.
    int Times;
    const char* Condition;
  } cases[] = {
      {"resends used up", 1, Refusal("timeout"), 9, "8, Left: \"timeout\""},
      {"those of a batch", 10, Refusal("disconnect"), 9, "8, Left: \"disconnect\""},
      {"out of sync", 1, Refusal("out_of_sync"), 1, "Left: \"out_of_sync\""},
      {"a batch out of sync", 10, Refusal("out_of_sync"), 1, "Left: \"out_of_sync\""},
      {"its entries out of sync", 10, list({10, ListValue({BoolValue(false), StringValue("out_of_sync")})}), 1, "sync"},
      {"an unreadable answer", 1, Refusal("invalid_reply"), 1, "invalid_reply"},
      {"no list", 10, Right(StringValue("ok")), 1, "invalid_reply"},
      {"too few entries", 10, list({9, ok}), 1, "invalid_reply"},
      {"entries that are no pairs", 10, list({10, StringValue("ok")}), 1, "invalid_reply"},
  };
  ASSERT_TRUE(Start());
  for (const auto& test : cases) {
    SCOPED_TRACE(test.Name);
    Server.Run.clear();
    Errors.clear();
    const std::vector<CommandModel> sent = SendMany(test.Waiting);
    for (int i = 0; i < test.Times; ++i) {
      // Checked before every answer, so that an error reported one attempt too early is noticed as
      // well.
      EXPECT_THAT(Errors, IsEmpty());
      Step();
      Wire.Answer(test.Answer);
    }
    ASSERT_EQ(Errors.size(), 1u);
    EXPECT_EQ(Errors[0].Kind, ExceptionKind::Network);
    EXPECT_THAT(Errors[0].Condition, HasSubstr(test.Condition));
    // The sender is told nothing yet, since the command is still in the queue. With the server
    // answering again, Drain gets it run.
    EXPECT_FALSE(sent[0].IsCompleted());
    Drain();
    EXPECT_EQ(IdsRun(), UpTo(test.Waiting));
  }
}

TEST_F(Commands, OneThatCannotBeEncodedHoldsUpNoOther) {
  ASSERT_TRUE(Start());
  // Send itself throws, so the command never enters the queue, and the next one doesn't wait
  // behind it.
  EXPECT_THROW(Queue().Send<Shared::SetUserNameRequest>(std::string(100, 'a')), ArgumentError);
  Send(0);
  Drain();
  EXPECT_EQ(IdsRun(), UpTo(1));
}

TEST_F(Commands, AreSavedWithTheNumbersTheyWillGetAndWithoutTokens) {
  using testing::Pair;
  ASSERT_TRUE(Start());
  Send(0);
  Step(1000);
  Queue().Send<Shared::RegisterFCMTokenRequest>("a secret");
  Send(1);
  Step(900);
  // After 1900 milliseconds nothing is on the disk yet. The last 100 bring the file.
  EXPECT_THAT(Saved(), IsEmpty());
  Step(100);
  ASSERT_TRUE(Wire.Pending);
  // The token's command takes number 42 but is left out of the file, hence the gap between 41 and
  // 43. Id 0 is still saved because its request is unanswered.
  EXPECT_THAT(Saved(), ElementsAre(Pair(0, 41), Pair(1, 43)));

  const std::function<void()> savesAtOnce[] = {[&] { Application.SetFocus(false); },
                                               [&] { Application.SetPaused(true); },
                                               [&] { Application.Quitting.Raise(); }, [&] { Lobby->Dispose(); }};
  // Each round sends one more command and expects it in the file without another frame. The
  // disposal has to come last, because the queue is gone after it. Id 2 gets number 44.
  for (std::int64_t id = 2; const auto& save : savesAtOnce) {
    Send(id);
    save();
    EXPECT_THAT(Saved().back(), Pair(id, 42 + id));
    ++id;
  }
}

TEST_F(Commands, NoThreadReplacesTheFileByAnOlderOne) {
  ASSERT_TRUE(Start());
  std::int64_t last = 0;
  std::optional<std::string> before;
  int timesAtOnce = 0;
  // In this frame, another thread has begun to write the file, or is about to.
  const Listener leaving(Application.Frames().At(Engine::FramePoint::EndOfFrame), [&] {
    // Every third id delays the second save, by 30 microseconds for id 3 and 90 for id 9, so that
    // it meets the other thread at different moments.
    if (last % 3 == 0) std::this_thread::sleep_for(std::chrono::microseconds(10 * last));
    // If the file is still as it was before this frame, the other thread hasn't replaced it yet,
    // and the save below competes with it.
    timesAtOnce += Application.Data().Read(File) == before;
    Send(++last);
    Application.SetFocus(false);
    // Gives the focus back, so that it can be lost again in the next round.
    Application.SetFocus(true);
  });
  // Runs at least 50 rounds, and up to 1000 until the two writes have met once. Without such a
  // meeting, the test would prove nothing.
  for (int i = 0; i < 50 || (timesAtOnce == 0 && i < 1000); ++i) {
    Send(++last);
    Step(2000);
    // The last id was sent at the end of the frame. If the slower thread had won, the file would
    // end with the id before it.
    ASSERT_EQ(Saved().back().first, last);
    before = Application.Data().Read(File);
  }
  EXPECT_GT(timesAtOnce, 0);
  EXPECT_THAT(Errors, IsEmpty());
}

TEST_F(Commands, TheFileOutlastsAFailedResendAndIsThenSentInBatches) {
  ASSERT_TRUE(Start());
  Queue().Send<Shared::SoftReconnectedRequest>();
  SendMany(12);
  Lobby.reset();

  const Awaiter<bool> failing = Begin(Configuration);
  // Losing the focus saves at once. In the middle of a resend, this must not replace the file by
  // one that lacks the commands still to be sent.
  Application.SetFocus(false);
  Serve();
  while (!failing.IsCompleted()) Wire.Pending ? Wire.Answer(Refusal("timeout")) : Step();
  EXPECT_FALSE(failing.GetResult());
  ASSERT_EQ(Errors.size(), 1u);
  EXPECT_EQ(Errors[0].Kind, ExceptionKind::Network);
  Lobby.reset();
  // All twelve are still there after the failure. The SoftReconnectedRequest was never saved.
  EXPECT_EQ(Saved().size(), 12u);

  ASSERT_TRUE(Start());
  EXPECT_THAT(Server.Batches, ElementsAre(10, 2));
  EXPECT_EQ(IdsRun(), UpTo(12));
  EXPECT_THAT(Saved(), IsEmpty());
}

TEST_F(Commands, AFileThatIsNotOursOrIsDamagedIsPutAside) {
  const auto change = [&](std::function<void(std::string&)> edit) {
    std::string file = Application.Data().Read(File).value();
    edit(file);
    Application.Data().Write(File, file);
  };
  const std::function<void()> mishaps[] = {
      [&] { Wire.Account = "bob"; },
      [&] { change([](std::string& file) { file.resize(file.size() / 2); }); },
      [&] { change([](std::string& file) { file[file.find("read_mail")] = 'x'; }); },
      [&] { change([](std::string& file) { file.assign(64, '\xff'); }); },
  };
  ASSERT_TRUE(Start());
  // The account stays "bob" after the first mishap, so the later files are his own and are refused
  // only for their damage.
  for (const auto& mishap : mishaps) {
    SendMany(2);
    Lobby.reset();
    mishap();
    ASSERT_TRUE(Start());
    EXPECT_THAT(IdsRun(), IsEmpty());
    // Removing succeeds only if the file was there, and clears the place for the next mishap.
    EXPECT_TRUE(std::filesystem::remove(Application.Data().Folder() / "Messages.bin.damaged"));
  }
}

TEST_F(Commands, StayAndLoadTheGameAnewWhereTheServerHasAnotherConfiguration) {
  for (const int waiting : {1, 10}) {
    Reloads = 0;
    Outdated.reset();
    Server.Run.clear();
    ASSERT_TRUE(Start());
    SendMany(waiting);
    Step();
    Wire.Answer(Refusal("other_configuration"));
    EXPECT_EQ(Reloads, 1);
    // The refused commands stay in the queue, so that the lobby saves them when it is destroyed.
    EXPECT_EQ(Queue().Count(), waiting);
    Lobby.reset();
    Wire.Pending.reset();

    // It says so once more, while what is saved is sent. As the reload has brought nothing else, the player is told.
    const Awaiter<bool> begun = Begin(Configuration);
    Serve();
    while (!Wire.Pending) Step();
    Wire.Answer(Refusal("other_configuration"));
    EXPECT_TRUE(begun.IsCompleted() && !begun.GetResult());
    EXPECT_EQ(Reloads, 1);
    // One error takes the place of a second reload. The exchange also empties the list for the
    // next round.
    EXPECT_EQ(std::exchange(Errors, {}).size(), 1u);
    Lobby.reset();
    ASSERT_TRUE(Start());
    EXPECT_EQ(IdsRun(), UpTo(waiting));
  }
}

TEST_F(Commands, OnlyARefusalMeansThatTheGameIsOutdated) {
  // The server has configuration 7 and refuses 8. The timeouts below are reported as a network
  // error instead.
  EXPECT_FALSE(Start(NewerConfiguration));
  const Awaiter<bool> unanswered = Begin(Configuration);
  while (!unanswered.IsCompleted()) Wire.Pending ? Wire.Answer(Refusal("timeout")) : Step();
  ASSERT_EQ(Errors.size(), 2u);
  EXPECT_EQ(Errors[0].Kind, ExceptionKind::VersionNotFound);
  EXPECT_EQ(Errors[1].Kind, ExceptionKind::Network);
}

TEST_F(Commands, NoneIsLostOrRunTwiceOnABadLineWithKills) {
  // The fixed seed makes the random choices the same in every run.
  std::mt19937 random(12);
  const auto oneIn = [&](unsigned n) { return random() % n == 0; };
  std::vector<CommandModel> made;
  // The ids that must have run in the end: those found in the file after a kill, and those whose
  // sender got a result. A command killed before it was saved may be lost.
  std::set<std::int64_t> owed;
  int killsUnderWay = 0, killsInResend = 0;

  for (int life = 0; life < 150; ++life) {
    const Awaiter<bool> begun = Begin(Configuration);
    // A third of the lives last three frames at most, so that some end while the saved commands
    // are still being sent.
    for (unsigned frames = oneIn(3) ? random() % 4 : random() % 40; frames > 0; --frames) {
      if (Wire.Pending && oneIn(2)) {
        // Two kinds of loss: here the request may not reach the server at all, and below the
        // server may have run it while its answer is lost. After the second, the resend must not
        // run it again.
        const Reply reply = oneIn(4) ? Refusal("disconnect") : Server.Handle(Wire.Sent);
        Wire.Answer(oneIn(4) ? Refusal("timeout") : reply);
      }
      if (begun.IsCompleted() && begun.GetResult()) {
        if (oneIn(6)) Queue().Send<Shared::SoftReconnectedRequest>();
        while (oneIn(2)) made.push_back(Send(static_cast<std::int64_t>(made.size())));
      }
      Step(300);
    }
    killsUnderWay += Wire.Pending && Queue().Count() > 0;
    killsInResend += !begun.IsCompleted() && !Saved().empty();
    // The request may still arrive although the game dies before the answer, so the next life
    // sends again what has already run.
    if (Wire.Pending && oneIn(2)) Server.Handle(Wire.Sent);
    Kill();
    for (const auto& [id, index] : Saved()) owed.insert(id);
  }
  ASSERT_TRUE(Start());

  for (std::size_t id = 0; id < made.size(); ++id) {
    if (made[id].IsCompleted()) owed.insert(static_cast<std::int64_t>(id));
  }
  const std::vector<std::int64_t> run = IdsRun();
  // Looks for a neighbour that isn't greater, such as 4, 4 or 5, 4. Finding none means that the
  // ids strictly ascend, which the search below also needs.
  EXPECT_EQ(std::ranges::adjacent_find(run, std::greater_equal()), run.end()) << "run twice, or out of order";
  EXPECT_TRUE(std::ranges::includes(run, owed)) << "lost";
  // These minimums make sure that the random lives really reached the hard cases.
  EXPECT_GT(owed.size(), 500u);
  EXPECT_GT(killsUnderWay, 30);
  EXPECT_GT(killsInResend, 10);
  EXPECT_GT(Server.Duplicates, 30);
}

}  // namespace
}  // namespace Zendrik::Game
