/*
 * Plays the chat through the game's interface against a local server, often with a second player,
 * "ann", who writes from outside. The tests compare what the screen shows, what ann hears and what
 * the channel keeps. Play.Pass moves the time, and the frames after it let the game react before
 * anything is checked.
 */
#include <fmt/ranges.h>

#include "Engine/Interface/InputField.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "LocalServer/Companion.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Chat/ChatPreview.h"
#include "Zendrik.Scripts/Features/Chat/ChatsData.h"
#include "Zendrik.Scripts/Play/Bot/BotSight.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct ChatTest : GameTest {
  ChatTest() { StartAt = "board+menu+chat"; }

  // Reads the channel and not the screen, so it also works while the chat is closed.
  std::vector<std::string> Notices() {
    std::vector<std::string> notices;
    for (const ChatMessage& message : Get<ChatsData>().General.GetHistory()) {
      if (message.IsSystem()) notices.push_back(message.Body);
    }
    return notices;
  }
};

TEST_F(ChatTest, TwoPlayersTalkAndWhatOneWritesIsOnlyTextToTheOther) {
  Start();
  LocalServer::Companion ann(Play.Services, "ann");
  // Two tags and 80 wide letters. The preview drops the tags, then cuts the letters to its width
  // and adds "...".
  const std::string marks = "<size=900><sprite name=\"coin\">" + std::string(80, 'W');
  ann.Send(Shared::SendChatMessageRequest(marks));
  // This text of 1,048,576 letters must be refused. If it got through, the preview would begin
  // with "a".
  EXPECT_TRUE(ann.Send(Shared::SendChatMessageRequest(std::string(1 << 20, 'a'))).IsLeft());
  Player.WaitUntil([&] { return Player.TextOf("ChatPreview/Body").starts_with("WWW"); }, "her line");
  EXPECT_TRUE(Player.TextOf("ChatPreview/Body").ends_with("W..."));
  Player.Frames(2);
  Engine::Text& preview = *Player.Wait("ChatPreview/Body").Find<Engine::Text>();
  // Neither a tag nor the cutting may change the size of the letters.
  EXPECT_EQ(preview.ShownSize(), preview.Size());

  std::vector<std::string> heard;
  Framework::Listener lines(ann.Events.NewChatMessageNotification.Handler,
                            [&](const Shared::ChatMessageData& line) { heard.push_back(*line.Body.Value()); });
  Player.Run("click OpenChatButton\nwait ChatWindow/Title=Chat: channel 1\nframes 10");
  // The first line tests three things: the spaces around it are trimmed, those inside it arrive as
  // one, and Validate turns a character that the font lacks into '*'.
  for (const char* line : {"  hi   there 漢 ", "👩‍💻 ❤️", "bye"}) {
    Player.Click("ChatWindow/InputField");
    Player.Type(line);
    // Uses both ways to send, the button and Enter.
    line == std::string("👩‍💻 ❤️") ? Player.Click("SendButton") : Player.Enter();
  }
  // The field is empty by now, so this click must add no fourth line to `heard`.
  Player.Run("click SendButton\nwait OwnChatMessage/Body=👩‍💻 ❤️");
  EXPECT_THAT(heard, ElementsAre("hi there *", "👩‍💻 ❤️", "bye"));
  // Unlike the preview, the window shows the tags as they were typed. The limit on the height
  // would be broken if "<size=900>" had an effect.
  Engine::Text& body = *Player.Wait("ChatMessage/Body=" + marks).Find<Engine::Text>();
  EXPECT_LT(body.PreferredHeight(), 400);
  EXPECT_EQ(body.ShownSize(), body.Size());

  ann.Send(Shared::SetUserNameRequest("Annie"));
  // The new name must also reach messages that are already shown.
  Player.Wait("ChatMessage/Nickname=Annie");
  // The channel keeps 50 messages, so "5" to "54" remain and the player's own lines are pushed
  // out.
  for (int line = 0; line < 55; ++line) {
    Play.Pass(std::chrono::seconds(2));
    ann.Send(Shared::SendChatMessageRequest(std::to_string(line)));
    Player.Frames(1);
  }
  EXPECT_TRUE(Player.PlaceOf(Player.Wait("ChatMessage/Body=54"))) << "the chat follows";
  EXPECT_EQ(BotSight().FindAll("ChatMessage").size(), 50u);
  EXPECT_FALSE(Player.Shown("OwnChatMessage"));

  Player.Wait("ChatWindow").FindInChildren<Engine::ScrollView>()->SetNormalizedPosition({0, 0.5f});
  const auto placeOfLine = [&] { return Player.PlaceOf(Player.Wait("ChatMessage/Body=30")); };
  const auto before = placeOfLine();
  // The channel drops "5" for this line. On the screen, "30" must still keep its place.
  ann.Send(Shared::SendChatMessageRequest("55"));
  Player.Wait("ChatMessage/Body=55");
  EXPECT_EQ(placeOfLine(), before) << "nothing moves under somebody who reads older lines";
}

TEST_F(ChatTest, AFourthLineInARowWaitsInItsFieldAndTheServerTakesAllThatIsSent) {
  Start();
  LocalServer::Companion ann(Play.Services, "ann");
  std::vector<std::string> heard;
  Framework::Listener lines(ann.Events.NewChatMessageNotification.Handler,
                            [&](const Shared::ChatMessageData& line) { heard.push_back(*line.Body.Value()); });
  Player.Run("click OpenChatButton\nframes 10");
  const auto& field = *Player.Wait("ChatWindow/InputField").Find<Engine::InputField>();
  const auto type = [&](const std::string& line) {
    Player.Click("ChatWindow/InputField");
    Player.Type(line);
    Player.Click("SendButton");
  };
  for (int row = 0; row < 4; ++row) {
    for (const std::string line : {"1", "2", "3"}) type(line);
    // U+202E changes the direction of the text after it. Validate drops it, which leaves "Hi", and
    // the spam check keeps "Hi" in the field because it is the fourth line in a row.
    type("Hi\u202E");
    EXPECT_EQ(field.Value(), "Hi");
    // Submit returned before CountMessage, so the refused attempt doesn't count, and the same text
    // can go out after this pause without being typed again.
    Play.Pass(std::chrono::seconds(3));
    Player.Click("SendButton");
    EXPECT_EQ(field.Value(), "");
    // Gives the spam check time to let the next three lines through at once.
    Play.Pass(std::chrono::seconds(4));
    Player.Frames(5);
  }
  // All 16 lines arrive once and in order, so the server's own limit must not be stricter than the
  // game's.
  EXPECT_THAT(heard, ElementsAre("1", "2", "3", "Hi", "1", "2", "3", "Hi", "1", "2", "3", "Hi", "1", "2", "3", "Hi"));

  // What players write to each other doesn't go to the crash reporter with the log.
  const std::string log = fmt::format("{}", fmt::join(Get<LocalCrashReporter>().Lines, "\n"));
  // The first two checks prove that the log was written at all. Without them, an empty log would
  // pass too.
  EXPECT_THAT(log, AllOf(HasSubstr("[Request] send_chat_message_request"), HasSubstr("Sending spam message"),
                         testing::Not(HasSubstr("Hi"))));
}

TEST_F(ChatTest, ThePreviewComesAfterTheTutorialAndGoesWithTheHud) {
  StartAt = "board+menu";
  Start();
  Player.Wait("ChatPreview");
  // The observer of this counter calls FollowHud, so the line must disappear at once, without a
  // restart.
  User().GetCounter("tutorial_end_ts").SetAmount(0);
  Player.Run("gone ChatPreview");
  User().GetCounter("tutorial_end_ts").SetAmount(1);
  Player.Run("wait ChatPreview\nclick OpenMenuButton\ngone ChatPreview\nclick MenuPanel/CloseButton");
  Player.Run("click OpenChatButton\nwait ChatTimePanel");
  // The game's date is the 15th in most of the world.
  EXPECT_THAT(Player.TextOf("ChatTimePanel"), testing::MatchesRegex("Jan 1[45], 2027"));
  EXPECT_THAT(Player.TextOf("ChatWindow/Feed"), testing::ContainsRegex("[0-9]:[0-9][0-9] [AP]M"));
  ChooseLanguage("de");
  // Closing the chat empties the feed, so opening it again writes the dates anew in the chosen
  // language.
  Player.Run("back\nclick OpenChatButton\nwait ChatTimePanel");
  EXPECT_THAT(Player.TextOf("ChatTimePanel"), testing::MatchesRegex("1[45]\\.01\\.2027"));
}

TEST_F(ChatTest, OffersAChoiceOfChannelsOnceThereAreClans) {
  Start();
  Player.Run("click OpenChatButton\nwait ChatWindow/Title");
  // The height without the tabs, to show below that they take their room from the feed.
  const float without = Player.Wait("ChatWindow/Feed").Rectangle()->Area().Size().Y;
  EXPECT_FALSE(Player.Shown("ClanTab") || Player.Shown("GlobalTab"));
  User().GetCounter("clans").SetAmount(1);
  // ChatGroups has an entry for Global only, so a click on a tab of another type must do no harm.
  Player.Run("click ClanTab\nclick GlobalTab");
  EXPECT_LT(Player.Wait("ChatWindow/Feed").Rectangle()->Area().Size().Y, without);
}

TEST_F(ChatTest, ThePreviewHasRoomForWhateverAMadeUpPlayerSays) {
  Start();
  Player.Wait("ChatPreview/Body");
  const auto& preview = *Player.Wait("ChatPreview/Message").Find<PreviewChatMessageUIView>();
  for (const LocalServer::MadeUpPlayer& person : LocalServer::MadeUpPlayers()) {
    for (const LocalServer::TranslatedLine& line : person.Lines) {
      for (const std::string_view text : {line.English, line.German}) {
        ChatMessage message;
        message.Body = text;
        message.User.PublicId = person.PublicId;
        message.User.Name = person.Name;
        preview.Init(message, false);
        // Equal only if nothing was cut off and no character was replaced by '*'.
        EXPECT_EQ(preview.Body->Value(), text) << person.Name;
      }
    }
  }
}

TEST_F(ChatTest, ANoticeStandsBelowTheHistoryUntilSomebodyWrites) {
  Start();
  LocalServer::Companion ann(Play.Services, "ann");
  // Makes ann's line clearly newer than the notice that came with the first history.
  Play.Pass(std::chrono::seconds(30));
  ann.Send(Shared::SendChatMessageRequest("Here I am"));
  Player.Wait("ChatPreview/Body=Here I am");
  int histories = 0;
  // Listens only from here on, so the history from the start isn't counted.
  Framework::Listener fetched(Get<ChatsData>().General.OnFetchHistory, [&] { ++histories; });
  Play.Services.Game.Cut();
  Player.WaitUntil([&] { return histories > 0; }, "the history");
  // The league is the same, so no new notice is written. The old one is put behind the history
  // again, and the preview takes the last entry of the channel although ann's line has a later
  // time.
  EXPECT_THAT(Player.TextOf("ChatPreview/Body"), testing::StartsWith("You are on channel 1."));
  ann.Send(Shared::SendChatMessageRequest("Still here"));
  Player.Wait("ChatPreview/Body=Still here");
}

TEST_F(ChatTest, AnotherLeagueIsAnotherChannelAndItsNoticeReplacesTheOlderOne) {
  Start();
  // The first notice has to exist, or there would be nothing to replace.
  Player.WaitUntil([&] { return !Notices().empty(); }, "the history");
  Shared::ChatHistoryData history;
  history.League.SetValue(Shared::ChatLeagueDescription::Enum().TryFromId("League_LAST"));
  Play.Services.Room.PlayerOf("player1").Tell(LocalServer::Events().FetchChatHistory, history);
  Player.Frames(5);
  // Exactly one notice: the one about the first channel is gone.
  EXPECT_THAT(Notices(), ElementsAre(testing::HasSubstr("channel 502.")));
  Player.Run("click OpenChatButton\nframes 10");
  EXPECT_EQ(Player.TextOf("ChatWindow/Title"), "Chat: channel 502");
  EXPECT_THAT(Player.TextOf("SystemChatMessage"), testing::HasSubstr("channel 502."));
}

TEST_F(ChatTest, ARestartIsAnnouncedUntilItIsCalledOff) {
  StartAt = "board";
  Start();
  const auto pass = [this](int minutes) {
    Play.Pass(std::chrono::minutes(minutes));
    Player.Frames(5);
  };
  LocalServer::UserRoom& room = Play.Services.Room;
  const std::int64_t restart = room.Now() + 12 * 60'000;
  room.AnnounceRestart(restart);
  pass(0);
  // The same time again must not produce a second notice.
  room.AnnounceRestart(restart);  // as after a reconnect
  pass(0);
  pass(2);
  // Zero calls the restart off, so the 4 minutes that follow bring no further notice.
  room.AnnounceRestart(0);
  pass(0);
  pass(4);
  // The two numbers differ by the 2 minutes that passed between them.
  EXPECT_THAT(Notices(), ElementsAre(HasSubstr("channel 1"), HasSubstr("in 7 min"), HasSubstr("in 5 min")));

  // This one was announced before the game started.
  Play.Services.AnnounceMaintenance({{.Start = room.Now() + 12 * 60'000, .Duration = 3'600'000}});
  Restart();
  pass(2);
  Play.Services.AnnounceMaintenance(std::nullopt);
  pass(0);
  pass(4);
  // Here the restart is known before the first history arrives, so its notice stands above the one
  // about the channel.
  EXPECT_THAT(Notices(), ElementsAre(HasSubstr("in 7 min"), HasSubstr("channel 1"), HasSubstr("in 5 min")));
}

}  // namespace
}  // namespace Zendrik::Game
