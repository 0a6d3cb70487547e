/*
 * Plays the friends features in a complete client against a local server in the same process,
 * except for the first test, which runs two clients as processes of their own. The client's state
 * is `User()`, and the server's is `ServerUser()` or `Me()`. A change made directly on one side
 * shows how the other catches up, or what happens while they differ. Scripts of taps drive the
 * client, and a `Companion` sends the requests of another player. A claim shows on the client
 * before the server has run it, so tests call `WaitForServer` before they rely on the server's
 * side.
 */
#include <fmt/format.h>

#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Text.h"
#include "LocalServer/Attacks/Attacks.h"
#include "LocalServer/Companion.h"
#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/Friends/Gifts.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/Mail.h"
#include "Orvane.Local.Network/Options/NetworkOptions.h"
#include "Orvane.Local.Network/Session/NetworkModel.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Friends/Invitations/FriendLink.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineMails.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Play/Tests/SharedServer.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionsModel.h"
#include "Zendrik.Scripts/Session/Links/DeepLinks.h"
#include "Zendrik.Scripts/Session/Links/Invitations.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

namespace Zendrik::Game {
namespace {

using LocalServer::Companion;

// The link is a static option and would outlive the test, so the destructor clears it. Otherwise
// the next game started in this process would follow it, too.
struct FriendsTest : GameTest {
  FriendsTest() { StartAt = "board+menu+friends"; }
  ~FriendsTest() override { StaticOptions::DeepLink.clear(); }

  LocalServer::UserRoom& Room() { return Play.Services.Room; }
  LocalServer::Player& Me() { return Room().PlayerOf("player1"); }
  std::int64_t Amount(std::string_view counter) { return User().GetCounter(counter).Amount(); }
  // Expects a game that is on the board with no window open. `tab` is the name of a button in the
  // friends screen, and the script ends with the click on it, so callers wait for the content
  // themselves.
  void OpenFriends(const std::string& tab) {
    Player.Run("frames 15\nclick OpenMenuButton\nframes 10\nclick FriendsButton\nclick " + tab);
  }

  // From the made-up player of that number; a gift holds what the daily one does.
  void Mail(const Shared::MailBuilder& kind, std::size_t person, std::int64_t age = 0) {
    // `age` is in milliseconds and is taken off the server's clock: 60'000 is later shown as "1m
    // ago". `Kinds` refers to the same enumeration that callers pick from, so comparing addresses
    // is enough to tell a gift from other mail. A gift needs a reward, which is why it takes
    // another path than mail that only tells about a person.
    Shared::UserInfoData card;
    LocalServer::MadeUpPlayers()[person].WriteUserInfo(card);
    if (&kind != &Kinds.Reward) return void(LocalServer::AddMailAbout(Me(), kind, Room().Now() - age, card));
    LocalServer::SendGift(Me(), card, Room().Metadata().Actions.Get("friend_gift").Reward, Room().Now() - age);
  }

  const Shared::MailBuilders& Kinds = Shared::MailBuilder::Enum();
};

// The link has to pass from one process to the other, so it goes through a file in the server's
// folder. Four runs follow: one player shares, the other follows the link, and then both play at
// the same time.
TEST(FriendsProcesses, TwoClientsMeetByALinkChatRenameAndPart) {
  SharedServer server("board+menu+chat+friends");
  const Engine::Files notes(server.Folder);
  const auto play = [&](const char* name, std::string link, const std::string& script) {
    StaticOptions::DeepLink = std::move(link);
    server.PlayAs(name, [&](Engine::Player& player) {
      // Invite copies the link to the clipboard, and this listener writes it down. A run that
      // copies nothing leaves the note as it was, so the third run can still read the link of the
      // first.
      const auto keep = [&](const std::string& text) { notes.Write("link", text); };
      const Framework::Subscription copies = Engine::Application::Current().TextCopied.Listen(Framework::On(keep));
      player.Run("frames 10\n" + script);
    });
  };
  // The new name is "Rookie 1Ann" because the name field already holds "Rookie 1" when "Ann" is
  // typed.
  const std::string menu = "click OpenMenuButton\nframes 10\nclick MenuPanel/",
                    chat = "click OpenChatButton\nframes 10\n", renamed = "Nickname=Rookie 1Ann\n";

  // This run has to end before the next one starts, since the next one reads the note with
  // `value()`, which throws if no link has been written.
  LocalServer::Process shares(server.Folder / "1.log", [&] {
    play("ann", "",
         menu + "FriendsButton\nframes 10\nclick InviteByDeepLink\nframes 10\nclick InviteButton\nwait SdkScreen");
  });
  server.ServeToTheEnd(shares);
  LocalServer::Process follows(server.Folder / "2.log", [&] { play("bob", notes.Read("link").value(), ""); });
  server.ServeToTheEnd(follows);
  // The same link is opened a second time here. The two scripts also wait for each other: this one
  // says hello and waits for the welcome, then for the new name, which the other player sets only
  // after the chat. Removing the friend comes last, as it ends what the other script depends on.
  LocalServer::Process bob(server.Folder / "3.log", [&] {
    play("bob", notes.Read("link").value(),
         chat + "click InputField\ntype hello\nenter\nwait Body=welcome\nwait ChatWindow/" + renamed + "back\nback\n" +
             menu + "FriendsButton\nframes 10\nclick OpenRatingsTab\nclick " + renamed + "click RemoveFriend");
  });
  LocalServer::Process ann(server.Folder / "4.log", [&] {
    play("ann", "",
         "click RewardScreen/Collect\nwait NewFriendPopup/Nickname=Rookie 2\nclick NewFriendPopup/Ok\n" + chat +
             "wait ChatWindow/Body=hello\nclick InputField\ntype welcome\nenter\nback\nback\n" + menu +
             "ProfileButton\nframes 10\nclick InputField\ntype Ann\nclick AcceptButton");
  });
  // Both processes are already running at this point. Neither could finish alone, so they must not
  // be started one after the other.
  for (LocalServer::Process* client : {&ann, &bob}) server.ServeToTheEnd(*client);
  // Two runs have opened the link, but the friend counts once.
  EXPECT_EQ(
      server.Services->Room.PlayerOf("player1").State().GetCounter("current_invitation_reward_deep_link").Amount(), 1);
  // One side has removed the other, and the friendship must be gone from both lists.
  for (const char* uid : {"player1", "player2"}) {
    EXPECT_EQ(LocalServer::FriendsOf(server.Services->Room.PlayerOf(uid)).Friends.Count(), 0);
  }
}

// Phones cut the lines of games in the background.
TEST_F(FriendsTest, AnInvitationOutlastsTheReloadOfAGameThatWasAway) {
  // The link arrives while the game is still in the background with its connection cut. The return
  // of the focus then reloads the game, so the invitation has to pass from the old session to the
  // new one. If it were handled by the old session alone, it would be lost with it.
  Start();
  Companion ann(Play.Services, "ann");
  // The server answers with a number, which becomes the `ts` of the link. Together with the public
  // id it identifies the invitation.
  const std::int64_t stamp = ann.Send(Shared::CreateInvitationRequest()).AsRight().AsLong();
  Application->SetFocus(false);
  Play.Services.Game.Cut();
  Play.Pass(std::chrono::seconds(90));
  Get<ISystemLinks>().LinkActivated.Raise(fmt::format("zendrik://friend-link?pubid={}&ts={}", ann.Id, stamp));
  Application->SetFocus(true);
  Player.Run("wait LoadingScreen\nwait DiceButton");
  WaitForServer();
  EXPECT_TRUE(LocalServer::FriendsOf(Me()).Friends.ContainsKey(ann.Id));
}

// The player is away while the invitees arrive, so rewards and announcements pile up until the
// next start. The last device repeats the first, which must neither pay nor announce anything
// again.
TEST_F(FriendsTest, EachInviteeIsPaidAndAnnouncedOnce) {
  Start();
  const CommandModel invitation = Get<CommandManagerModel>().Send<Shared::CreateInvitationRequest>();
  WaitForServer();
  const std::int64_t stamp = invitation.GetResult().AsRight().AsLong(), energy = Amount("energy");
  Quit();
  for (const char* device : {"ann", "bob", "ann"}) {
    Companion(Play.Services, device).Send(Shared::InvitedRequest(Me().PublicId(), stamp));
  }

  Start();
  // The number of reward screens before a popup isn't fixed in the script: it presses Collect
  // until the popup is there. The dice stay locked while the friend is being announced, and the
  // check further down makes sure that the lock is released after the last popup.
  Player.Run("pressing Collect\nuntil NewFriendPopup/Nickname=Rookie 2");
  EXPECT_FALSE(Get<IDiceRollProvider>().CanExecute);
  Player.Run(
      "click NewFriendPopup/Ok\npressing Collect\nuntil NewFriendPopup/Nickname=Rookie 3\nclick "
      "NewFriendPopup/Ok\nframes 60");
  EXPECT_TRUE(Get<IDiceRollProvider>().CanExecute);
  EXPECT_FALSE(Get<PopupManager>().HasAwaitingPopups());
  WaitForServer();
  // Starting anew shows whether the server has heard that both friends were announced. If it
  // hadn't, the popups would come back.
  Restart();
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("NewFriendPopup") || Player.Shown("RewardScreen"));
  // A single invitee also brings 30 energy in AnInvitationPaysOnceHoweverEarlyItComes, so this sum
  // can't tell one invitee from two. The counter of 2 and the two award marks do that.
  EXPECT_EQ(Amount("energy"), energy + 30);
  EXPECT_EQ(Amount("current_invitation_reward_deep_link"), 2);
  OpenFriends("InviteByDeepLink");
  Player.Wait("ReferralPopup/IsAwarded");
  EXPECT_EQ(BotSight().FindAll("IsAwarded").size(), 2u);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  // The amount is text that depends on the language, so the popup that is already open has to
  // write it again when the language changes.
  Player.Wait("ReferralPopup/Amount=1,000");
  ChooseLanguage("de");
  Player.Wait("ReferralPopup/Amount=1.000");
}

// Changes only the client's state, so the server plays no part in the order. The property holds a
// single id, and three values are set before a frame has passed. Each change therefore has to be
// noted as it happens: reading the property later would find just 7.
TEST_F(FriendsTest, NewFriendsWhoComeAtOnceAreAnnouncedOneAfterTheOther) {
  Start();
  Shared::UserFriendsSharedData& friends = User().ReadOnly().UserFriends;
  for (const auto& [id, name] : {std::pair(5, "Ann"), {6, "Bob"}, {7, "Cid"}}) {
    friends.Friends.Add(id).User.Name.SetValue(name);
    friends.NewInvitedFriend.SetValue(id);
  }
  // Bob stops being a friend before his popup could appear. It has to be dropped from the queue
  // without blocking the one behind it, so Cid is followed by Ann.
  friends.Friends.Remove(6);
  for (const char* name : {"Cid", "Ann"}) {  // of equal popups, the last one that was added comes first
    Player.Wait(std::string("NewFriendPopup/Nickname=") + name);
    Player.Click("NewFriendPopup/Ok");
  }
  Player.WaitUntilGone("NewFriendPopup");
  EXPECT_FALSE(Get<PopupManager>().HasAwaitingPopups());
}

// The popup is deliberately left unanswered while the board is replaced by another one. Whatever
// it has reserved must be given back by its removal, since nobody will press its button anymore.
TEST_F(FriendsTest, ANewFriendHoldsNothingOnceTheBoardHasGone) {
  Start();
  // Set on both sides, because a difference between client and server would be an error of its
  // own.
  ChangeClientAndServer([](Shared::IUser& user) { user.GetCounter("last_open_path").SetAmount(1); });
  Shared::UserFriendsSharedData& friends = User().ReadOnly().UserFriends;
  friends.Friends.Add(5);
  friends.NewInvitedFriend.SetValue(5);
  Player.Wait("NewFriendPopup");
  friends.NewInvitedFriend.SetValue(0);  // as soon as the server hears of it
  // If the action were refused, no new path would load, and the flag at the end would say nothing
  // about a board that has gone.
  ASSERT_TRUE(User().Metadata().Actions.Get("start_stage_2").Make(User()).IsRight());
  Player.Run("wait PathLoadingScreen\ngone PathLoadingScreen\nframes 10");
  EXPECT_FALSE(Get<IUIFeedbackContext>().GlobalWidgetsFlag.Value());
}

// The game starts with the board alone, so the invitee arrives before the friends feature is open.
// The reward is paid at once. Opening the feature later by its counter must not pay it a second
// time.
TEST_F(FriendsTest, AnInvitationPaysOnceHoweverEarlyItComes) {
  StartAt = "board";
  Start();
  const std::int64_t energy = Amount("energy");
  const CommandModel invitation = Get<CommandManagerModel>().Send<Shared::CreateInvitationRequest>();
  WaitForServer();
  Companion(Play.Services, "ann")
      .Send(Shared::InvitedRequest(Me().PublicId(), invitation.GetResult().AsRight().AsLong()));
  Player.Run("pressing Collect\nuntil NewFriendPopup\nclick NewFriendPopup/Ok");
  WaitForServer();
  // Both sides get the same value, so the comparison at the end finds only differences that come
  // from the reward.
  for (Shared::IUser* side : {&User(), &ServerUser()}) side->GetCounter("friends_open").SetAmount(1);
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("RewardScreen"));
  EXPECT_EQ(Amount("energy"), energy + 30);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(FriendsTest, TheTipOfAConnectionStandsAtItsButton) {
  Start();
  Player.Run("frames 15\nclick OpenMenuButton\nframes 10\nclick FriendsButton\nwait AddFriendsPanel/Tooltip");
  EXPECT_EQ(Player.TextOf("FacebookTooltip"), "You get 25");
  EXPECT_EQ(Player.TextOf("ShareTooltip"), "");
  // What lies under a tip takes the taps on it.
  Player.Run("wait FriendRequest\nframes 15\npoint FacebookTooltip/Amount\nframes 15");
  // The one request that a new game has is still there, so pointing at the tip has neither
  // accepted nor declined it.
  EXPECT_EQ(User().ReadOnly().UserFriends.ReceivedInvites.Count(), 1);
}

// The first link is well formed, but the server knows no such invitation, which leads to the
// question about a link of one's own. The links after it can't be read as an invitation and must
// not even reach the server.
TEST_F(FriendsTest, AnOutdatedLinkOffersOnesOwnAndABrokenOneNothing) {
  StaticOptions::DeepLink = "zendrik://friend-link/?pubid=77&ts=5";
  Start();
  Player.Run("click UniversalConfirmPopup/OkButton\nclick SdkScreen/Ok");
  WaitForServer();
  // `WaitForServer` comes first, so that no earlier command can raise the index during the loop.
  // An unchanged index then means that nothing was sent.
  const std::int64_t sent = Me().NextIndex();
  // In turn: a negative id, no `ts`, a number with a letter behind it, an id beyond 64 bits (the
  // largest is about 9.2 * 10^18), and a host in the wrong case. A parser that stopped at the
  // first character it can't read would take "5x" for 5.
  for (const char* link : {"friend-link?pubid=-3&ts=5", "friend-link?pubid=7", "friend-link?pubid=7&ts=5x",
                           "friend-link?pubid=99999999999999999999&ts=5", "Friend-Link?pubid=7&ts=5"}) {
    Get<ISystemLinks>().LinkActivated.Raise(std::string("zendrik://") + link);
    Player.Frames(3);
    WaitForServer();
    EXPECT_EQ(Me().NextIndex(), sent) << link;
  }
}

TEST_F(FriendsTest, TheNetworksOtherDialogSharesWhereItsOwnFails) {
  Start();
  Get<LocalSocialLoginSdk>().HasNativeShareDialog = false;
  OpenFriends("InviteByDeepLink");
  Player.Run("frames 10\nclick ConnectButton\nclick RewardScreen/Collect\nclick InviteFBButton\nwait SdkScreen");
  // The matcher accepts other calls between these two and doesn't check their order.
  EXPECT_THAT(Get<SdkJournal>().Calls, testing::IsSupersetOf({"social: share native", "social: share automatic"}));
}

// The invite button is disabled while a link is being made. Each failed try has to enable it
// again, or the next click would find no button to press. Several failures in a row show that one
// doesn't spoil the next.
TEST_F(FriendsTest, AnInvitationCanBeTriedAgainWhereItCouldNotBeMade) {
  Start();
  OpenFriends("InviteByDeepLink");
  bool& isUnreachable = Get<LocalAttributionSdk>().IsUnreachable;
  isUnreachable = true;
  for (int time = 0; time < 3; ++time) Player.Run("click InviteButton\nframes 10");
  EXPECT_FALSE(Player.Shown("SdkScreen"));
  isUnreachable = false;
  Player.Run("click InviteButton\nwait SdkScreen");
}

// The controller and its command manager are built anew on a channel whose answers the test writes
// itself. The other services come from the running game.
TEST_F(FriendsTest, AnInvitationGivesALinkOnceTheServerAnswersByANumber) {
  Start();
  struct : ICommandChannel {
    bool IsConnected() const override { return true; }
    std::string Uid() const override { return "player1"; }
    // Each request takes the next answer from the queue. A case must therefore list exactly as
    // many answers as it expects requests.
    Awaiter<Framework::Reply> Request(const Framework::Message&, int) override {
      Framework::Reply answer = std::move(Answers.front());
      Answers.pop_front();
      return Framework::ToAsync(std::move(answer));
    }
    std::deque<Framework::Reply> Answers;
  } channel;
  CommandManagerModel commands(channel, Get<Network::NetworkOptions>(), User().Metadata(), Get<ExceptionsModel>(),
                               Get<ILobbyReloadController>());
  FriendDeepLinkController links(commands, Get<Network::NetworkModel>(), Get<DeepLinkManager>(),
                                 Get<InvitationLinkGenerator>(), Get<DeeplinkImageUrlService>(), User(),
                                 Get<ISocialLoginSdk>());
  // This manager is not the game's own, so the test has to set its index here and call its
  // `ScopeTick` below.
  commands.SetCommandIndex(1);
  const auto hasLinkAfter = [&](std::deque<Framework::Reply> answers) {
    channel.Answers = std::move(answers);
    const auto link = links.CreateLink();
    Player.WaitUntil(
        [&] {
          commands.ScopeTick();
          return link.IsCompleted();
        },
        "the link");
    return link.GetResult().IsRight();
  };
  // The answer is a success but carries text where the stamp belongs, so no link can be made from
  // it.
  EXPECT_FALSE(hasLinkAfter({Framework::Right(Framework::StringValue("soon"))}));
  // An answer of "duplicate" means that the server has already run the command and its first
  // answer was lost. It holds no stamp, so a second request has to fetch one: the first answer is
  // used up by the failed try, and the link is made from the 5.
  const Framework::Reply firstWasLost = Framework::Left(Framework::StringValue("duplicate"));
  EXPECT_TRUE(hasLinkAfter({firstWasLost, Framework::Right(Framework::LongValue(5))}));
}

// Rows that closed the gap at once could put another person under a finger that is about to tap.
// The places therefore stay empty until the tab is opened again.
TEST_F(FriendsTest, WhoeverIsAnsweredLeavesAnEmptyPlaceUntilTheListIsOpenedAnew) {
  Start();
  OpenFriends("OpenAddFriendsTab");
  // Notes where the rows stand on the screen, in the order in which the search finds them.
  // Comparing heights shows both how many rows are left and whether they have moved.
  const auto places = [&] {
    std::vector<float> heights;
    for (const Engine::Object* row : BotSight().FindAll("FriendRequest"))
      heights.push_back(row->Rectangle()->ScreenArea().Center().Y);
    return heights;
  };
  Player.Run("wait FriendRequest\nframes 150");
  const std::vector<float> before = places();
  ASSERT_EQ(before.size(), 4u) << "one request, three suggestions";
  // Answers the rows at `before[0]` and `before[1]`. The two others must keep their heights,
  // although nothing stands above them now.
  Player.Run("click FriendRequest/Decline\nclick Label=Invite\nframes 60");
  EXPECT_THAT(places(), testing::ElementsAre(before[2], before[3])) << "the next row has moved under the finger";
  const Shared::UserFriendsSharedData& friends = User().ReadOnly().UserFriends;
  // The declined request is gone, and the invited suggestion has turned into a friend at once: 3
  // suggestions become 2, and 0 friends become 1.
  EXPECT_EQ(friends.ReceivedInvites.Count(), 0);
  EXPECT_EQ(friends.Suggestions.Count(), 2);
  EXPECT_EQ(friends.Friends.Count(), 1);
  // Leaving the tab and coming back lays the list out anew, so the two remaining rows move up to
  // the first two places.
  Player.Run("click OpenTimelineTab\nclick OpenAddFriendsTab\nwait FriendRequest\nframes 150");
  EXPECT_THAT(places(), testing::ElementsAre(before[0], before[1]));
  Player.Run("click FriendRequest/Decline\nframes 60\nclick FriendRequest/Decline\nwait Requests/IsEmpty");
}

TEST_F(FriendsTest, RowsThatAreStillComingGoWithTheirSession) {
  Start();
  OpenFriends("OpenAddFriendsTab");
  Player.Wait("FriendRequest");
  // The rows come in one by one, and the reload has to hit while some are missing. With all four
  // there, the test would prove nothing.
  EXPECT_LT(BotSight().FindAll("FriendRequest").size(), 4u);
  Get<ILobbyReloadController>().Reload();
  Player.Run("wait LoadingScreen\nwait DiceButton");
}

TEST_F(FriendsTest, ATabCallsToANewFriend) {
  Start();
  OpenFriends("OpenAddFriendsTab");
  Companion ann(Play.Services, "ann");
  // Adds the friend on the server and only to this player's list. The card is filled as well,
  // because an entry without a public id counts as empty and gets no row in the ratings.
  Room().ChangeAndStore(
      [&] { Room().TryWriteUserInfo(ann.Id, LocalServer::FriendsOf(Me()).Friends.Add(ann.Id).User); });
  Player.WaitUntil([&] { return User().ReadOnly().UserFriends.Friends.Count() == 1; }, "the friend");
  // The new friend is marked as not viewed until the ratings tab has been opened, which is what
  // the notifier follows.
  Player.Run("click OpenTimelineTab\nwait HasRatingNotifier\nclick OpenRatingsTab\ngone HasRatingNotifier");
}

// With 999 friends the list is full, and the server refuses another one. The suggestion must
// survive that, and the button must work again afterwards.
TEST_F(FriendsTest, WhoCannotBeAddedStaysOnTheListAndCanBeAskedAgain) {
  Start();
  const auto friends = [this]() -> auto& { return ServerUser().ReadOnly().UserFriends.Friends; };
  const std::int64_t stranger = 1'000'000;
  // The friends are added on the server alone. The client doesn't know that the list is full, so
  // it does send the request.
  for (std::int64_t i = 0; i < 999; ++i) friends().Add(stranger + i);
  OpenFriends("OpenAddFriendsTab");
  const int suggested = User().ReadOnly().UserFriends.Suggestions.Count();
  for (int time = 0; time < 3; ++time) {
    const std::int64_t asked = Me().NextIndex();
    Player.Run("click Label=Invite");
    WaitForServer();
    Player.Frames(3);
    // One click sends one command, also after earlier refusals. A button that stayed locked would
    // leave the index at `asked`.
    EXPECT_EQ(Me().NextIndex(), asked + 1);
    EXPECT_EQ(User().ReadOnly().UserFriends.Suggestions.Count(), suggested);
  }
  // 998 friends leave room for one more, so the same suggestion can now be accepted.
  friends().Remove(stranger);
  Player.Run("click Label=Invite");
  WaitForServer();
  Player.Frames(3);
  EXPECT_EQ(User().ReadOnly().UserFriends.Suggestions.Count(), suggested - 1);
}

// The client adds a gift to its amount at once and lets the server catch up. The test cuts into
// that gap twice, with an older state from the server and with the end of the process, and no gift
// may be paid twice or get lost.
TEST_F(FriendsTest, ClaimAllPaysEachGiftOnceThroughAPushAndAKill) {
  Start();
  for (std::size_t person = 0; person < 3; ++person) Mail(Kinds.Reward, person);
  // The button counts 3 rather than 4, because this mail has no reward to claim.
  LocalServer::AddMail(Me(), Kinds.Reward, Room().Now());  // holds nothing
  OpenFriends("OpenTimelineTab");
  Player.Run("wait CollectAllText=Claim All (3)\nframes 10");
  WaitForServer();
  // Each of the three gifts holds 150, so the final amount is 450 above the present one.
  const std::int64_t paid = Amount("supply") + 3 * 150;

  // Two claims wait behind the slow answer to the first, while its image shows them uncollected again.
  Play.Services.Game.AnswerAfter = std::chrono::hours(1);
  // The single claim goes out and its answer is held back for an hour. The two claims from the
  // button wait behind it, yet the client already shows the full amount.
  Player.Run("click TimelineGift/Claim\nframes 5\nclick ClaimAll");
  ASSERT_EQ(Amount("supply"), paid);
  // Writes the server's state and reads it into the client, as a push would do. The server has run
  // one claim of three, so two gifts look uncollected again on the client.
  Framework::BinaryWriteStream written;
  ServerUser().ReadOnly().WriteBinary(written);
  const Framework::Bytes bytes = written.ToArray();
  Framework::BinaryReadStream image(bytes);
  ASSERT_TRUE(User().ReadOnly().ReadImage(image));
  ASSERT_FALSE(
      static_cast<Shared::RewardMailData&>(User().ReadOnly().Mailbox.Mails[Kinds.Reward][0]).IsCollected.Value());
  // Pressing the button again and reopening the tab must not offer the two waiting gifts once
  // more. The server is still at `paid` minus 300, since it has seen neither of them.
  Player.Run("click ClaimAll\nclick OpenRatingsTab\nclick OpenTimelineTab\nwait TimelinePanel/Empty");
  EXPECT_EQ(Amount("supply"), paid);
  ASSERT_EQ(ServerUser().GetCounter("supply").Amount(), paid - 2 * 150);

  // A kill leaves the files as they are now.
  const std::filesystem::path files = Application->Data().Folder();
  // The copy is taken before `Quit`, because an orderly end may still write to the files. Putting
  // it back afterwards gives the next start what a killed process would have left.
  std::filesystem::copy(files, DataFolder / "killed", std::filesystem::copy_options::recursive);
  Quit();
  std::filesystem::remove_all(files);
  std::filesystem::rename(DataFolder / "killed", files);
  Play.Services.Game.AnswerAfter = {};
  Play.Services.Game.Restart();
  Start();
  OpenFriends("OpenTimelineTab");
  // The two claims that never reached the server are offered again. Claiming them takes the server
  // from `paid` minus 300 to `paid`, and both sides agree.
  Player.Run("click CollectAllText=Claim All (2)\ngone ClaimAll");
  EXPECT_EQ(Amount("supply"), paid);
  EXPECT_EQ(ServerUser().GetCounter("supply").Amount(), paid);
}

TEST_F(FriendsTest, AGiftCallsToTheTimelineAndIsSeenToOpen) {
  Start();
  Mail(Kinds.Reward, 0);
  Player.WaitUntil([&] { return Get<TimelinePanelMails>().HasUnreadMails(); }, "the gift");
  OpenFriends("OpenAddFriendsTab");
  Player.Run("wait HasTimelineNotifier\nclick OpenTimelineTab\nclick TimelineGift/Claim\nframes 3");
  WaitForServer();
  Player.Frames(5);
  // The gift is already collected on both sides here, but its row has to stay until the opening
  // has been seen. Only then do the button and the notifier go.
  EXPECT_TRUE(Player.Shown("TimelineGift/AwardContent")) << "even the last one";
  Player.Run("gone ClaimAll\nclick OpenAddFriendsTab\ngone HasTimelineNotifier");
}

// Marks the gift as collected on the server alone, so the client still believes that it can be
// claimed. The client adds 150 at once, the server refuses, and the reload brings back the amount
// from before.
TEST_F(FriendsTest, AGiftThatTheServerRefusesIsTakenBackByAReload) {
  Start();
  Mail(Kinds.Reward, 0);
  Player.WaitUntil([&] { return Get<TimelinePanelMails>().HasUnreadMails(); }, "the gift");
  // The server's mail is changed directly below, so no command may still be on its way.
  WaitForServer();
  const std::int64_t before = Amount("supply");
  auto& gift = static_cast<Shared::RewardMailData&>(ServerUser().ReadOnly().Mailbox.Mails[Kinds.Reward][0]);
  gift.IsCollected.SetValue(true);
  Player.ExpectsErrors = true;
  // `value()` throws if the client itself turns the claim down. The result isn't awaited, because
  // the session that would deliver it ends with the reload.
  Forget(Get<TimelinePanelMails>().TryClaim(gift.ID.Value()).value());
  ASSERT_EQ(Amount("supply"), before + 150);
  Player.Wait("LoadingScreen");
  WaitUntilPlaying();
  EXPECT_EQ(Amount("supply"), before);
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(FriendsTest, OnlyMailThatCameWhileAwayOpensTheTimeline) {
  Start();
  // 7'300'000 ms are a little over two hours, shown as "2h ago" below. This mail arrives while the
  // game runs, so it is no news at the next start.
  Mail(Kinds.PvpWin, 0, 7'300'000);
  Player.WaitUntil([&] { return Get<TimelinePanelMails>().HasUnreadMails(); }, "the mail");
  Quit();
  // Mail about a new friend doesn't open the screen, even though it came while the player was
  // away. The raid further down does.
  Mail(Kinds.FriendNew, 1, 60'000);
  Start();
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("FriendsScreen"));

  Quit();
  Mail(Kinds.SuccessRaid, 2, 600'000);
  Start();
  Player.Run("wait TimelineAction\nframes 10");
  const auto people = LocalServer::MadeUpPlayers();
  // The list is sorted by age and not by arrival: the mails came as 0, 1, 2 but are shown as 1, 2,
  // 0, the newest first.
  EXPECT_EQ(Player.TextOf("TimlineContent"),
            fmt::format("{} 1m ago made friends with you {} 10m ago raided your base {} 2h ago lost an airdrop to you",
                        people[1].Name, people[2].Name, people[0].Name));
  EXPECT_FALSE(Player.Shown("DiceButton"));
  Player.Run("back\nwait DiceButton");
  WaitForServer();
  // Seeing the timeline marks all mail as read on the server, including the two that didn't open
  // it.
  for (const Shared::MailData* mail : ServerUser().ReadOnly().Mailbox.GetMails()) EXPECT_TRUE(mail->IsRead.Value());
}

// The process may end during a pause without any further notice. What the player has already
// received must therefore be noted when the pause begins, or this mail would open the timeline at
// the next start.
TEST_F(FriendsTest, MailFromBeforeAPauseIsNoNewsWhereThePauseEndsInAKill) {
  Start();
  Mail(Kinds.FailedRaid, 0);
  Player.WaitUntil([&] { return Get<TimelinePanelMails>().HasUnreadMails(); }, "the news");
  Application->SetPaused(true);
  Kill();
  Start();
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("FriendsScreen"));
}

// Goes through the four combinations of when the mail comes and whether the session is reloaded
// before the end. Only the first of the two may decide, so a reload must neither turn old mail
// into news nor make real news old.
TEST_F(FriendsTest, OnlyMailThatComesDuringAPauseIsNewsWhereTheGameIsClosedFromThere) {
  for (const auto& [comesInPause, isReloaded] : {std::pair(false, false), {true, false}, {false, true}, {true, true}}) {
    SCOPED_TRACE(testing::Message() << comesInPause << isReloaded);
    Start();
    // Puts the game into the pause before the mail arrives, or leaves it running. The second call
    // starts the pause in the latter case and repeats it in the former, so every round is closed
    // from a pause.
    Application->SetPaused(comesInPause);
    Mail(Kinds.FailedRaid, 0);
    Player.WaitUntil([&] { return Get<TimelinePanelMails>().HasUnreadMails(); }, "the news");
    Application->SetPaused(true);
    if (isReloaded) {
      Get<ILobbyReloadController>().Reload();
      Player.Run("wait LoadingScreen\nwait DiceButton\nframes 30");
    }
    Quit();
    Start();
    Player.Frames(30);
    EXPECT_EQ(Player.Shown("FriendsScreen") != nullptr, comesInPause);
    Quit();
  }
}

TEST_F(FriendsTest, RowsOfALongTimelineAreMadeAsTheyAreScrolledTo) {
  Start();
  constexpr int mails = Shared::MailboxSharedData::MaxMailsOfKind;
  // Each mail is a minute older than the one before, so the last one made is the oldest and
  // belongs at the bottom.
  for (int i = 0; i < mails; ++i) Mail(Kinds.PvpWin, static_cast<std::size_t>(i % 5), i * 60'000);
  OpenFriends("OpenTimelineTab");
  Player.Run("wait TimelineAction\nframes 20");
  Engine::Object& rows = Player.Wait("TimlineContent");
  EXPECT_LT(rows.Children().size(), 31u);
  auto* const list = rows.FindInParents<Engine::ScrollView>();
  // One jump to the bottom isn't enough: new rows make the content longer, and the bottom moves
  // away. Here rows that were made are kept, so in the end there is one for each mail.
  Player.WaitUntil(
      [&] {
        list->SetNormalizedPosition({0, 0});
        return rows.Children().size() == mails;
      },
      "the oldest mail");
  EXPECT_THAT(Player.TextOf("TimlineContent"), testing::EndsWith(" 49m ago lost an airdrop to you"));
}

TEST_F(FriendsTest, TheRatingsOf999FriendsHaveOnlyTheRowsInSight) {
  Start();
  Companion ann(Play.Services, "ann");
  auto& friends = LocalServer::FriendsOf(Me()).Friends;
  // Adds 998 friends with ids and powers of their own. The link then brings the 999th, the last
  // one that fits.
  for (std::int64_t i = 1; i < 999; ++i) {
    Shared::UserInfoData& card = friends.Add(5'000'000'000 + i).User;
    card.PublicId.SetValue(5'000'000'000 + i);
    card.Set(fmt::format("Friend {}", i), "avatar_3", i * 10'000'000);
  }
  const auto stamp = ann.Send(Shared::CreateInvitationRequest()).AsRight().AsLong();
  Get<ISystemLinks>().LinkActivated.Raise(fmt::format("zendrik://friend-link?pubid={}&ts={}", ann.Id, stamp));
  const auto& badge = Get<MoreNotifyAggregator>().NotifyCounter();
  Player.WaitUntil([&] { return badge.Value() == 1000; }, "999 friends and a rival's request on the badge");

  OpenFriends("OpenRatingsTab");
  Player.Run("wait RatingListItem\nframes 3");
  // The strongest is number 998 with 998 * 10'000'000 = 9'980'000'000, which is shortened to
  // 9.98B.
  EXPECT_EQ(Player.TextOf("RatingListItem"), "1 Friend 998 9.98B");
  Engine::Object& list = Player.Wait("RatingsPanel/Ratings");
  list.Find<Engine::ScrollView>()->SetNormalizedPosition({0, 0});
  // The player is listed along with the 999 friends, so the last rank is 1000. The few rows that
  // exist have been reused for the lower end of the list.
  Player.Run("wait RankOrder=1000");
  EXPECT_LT(list.FindChild("Content")->Children().size(), 16u);

  const std::string name = *ann.User().Name().Value();
  // Rank 998 can be in sight only near the bottom, so finding it after the removal shows that the
  // list has kept its position.
  Player.Run(fmt::format("click Nickname={0}\nclick RemoveFriend\ngone Nickname={0}\nwait RankOrder=998", name));
  EXPECT_EQ(ann.User().ReadOnly().UserFriends.Friends.Count(), 0);
  // Opening the ratings has marked the friends as seen, which leaves the rival's request.
  EXPECT_EQ(badge.Value(), 1);
}

// All three have the same power, so the ids decide: 5 comes first, then the player, then the
// companion with the larger id. A rule such as "the player goes first among equals" would give
// each of two players a different order.
TEST_F(FriendsTest, BothOfTwoEqualsSeeTheSameOneAhead) {
  Start();
  Companion ann(Play.Services, "ann");
  auto& friends = LocalServer::FriendsOf(Me()).Friends;
  for (const std::int64_t id : {std::int64_t{5}, ann.Id}) {
    Shared::UserInfoData& card = friends.Add(id).User;
    card.PublicId.SetValue(id);
    card.Set(fmt::format("Friend {}", id % 100), "avatar_3", User().GetStat("power").GetAmount());
  }
  Player.WaitUntil([&] { return User().ReadOnly().UserFriends.Friends.Count() == 2; }, "the friends");
  const auto ranking = [] {
    std::vector<std::string> names;
    for (const Engine::Object* name : BotSight().FindAll("RatingListItem/Nickname")) {
      names.push_back(name->Find<Engine::Text>()->Value());
    }
    return names;
  };
  OpenFriends("OpenRatingsTab");
  Player.Run("wait RatingListItem\nframes 3");
  EXPECT_THAT(ranking(), testing::ElementsAre("Friend 5", "Rookie 1", fmt::format("Friend {}", ann.Id % 100)));
}

// The client holds a friend of whom the server knows nothing, so each removal is refused. As long
// as the record exists, `RemoveFriend` leaves the row alone. It also clears the selection first,
// so the next tap on the name offers the removal again instead of hiding it.
TEST_F(FriendsTest, WhoTheServerDoesNotRemoveStaysInTheRankingWhileTheyAreAFriend) {
  Start();
  Shared::UserInfoData& unknown = User().ReadOnly().UserFriends.Friends.Add(5).User;
  unknown.PublicId.SetValue(5);
  unknown.Set("Friend 5", "avatar_3", 10);
  OpenFriends("OpenRatingsTab");
  for (int time = 0; time < 3; ++time) {
    Player.Run("click Nickname=Friend 5\nclick RemoveFriend");
    WaitForServer();
    Player.Frames(3);
    EXPECT_TRUE(Player.Shown("Nickname=Friend 5"));
  }
  // The server refuses this time as well, but now the friendship is gone from the client's state,
  // so the row has to leave.
  User().ReadOnly().UserFriends.Friends.Remove(5);
  Player.Run("click Nickname=Friend 5\nclick RemoveFriend\ngone Nickname=Friend 5");
}

// Names and pictures are copied into many records when these are made. A change has to reach the
// copies while the player is online, and also those made or missed while the player is away.
TEST_F(FriendsTest, ANewNameAndPictureReachAllThatTellsOfThem) {
  Start();
  Companion ann(Play.Services, "ann");
  // Keeps the card as it was before any renaming. It is used again later to store a report that is
  // already out of date.
  Shared::UserInfoData old;
  Room().TryWriteUserInfo(ann.Id, old);
  Room().ChangeAndStore([&] {
    Shared::ReadOnlyData& state = Me().State().ReadOnly();
    state.HeistUser.UserInfoData.Set(old);
    LocalServer::AddRevenge(Me(), old, Room().Now(), Room().Now());
    LocalServer::AddMailAbout(Me(), Kinds.SuccessRaid, Room().Now(), old);
    LocalServer::SendGift(Me(), old, Room().Metadata().Actions.Get("friend_gift").Reward, Room().Now());
  });
  // Collects name and picture from four records into a set. Equal texts fall together, so a single
  // element means that all four agree.
  const auto known = [this] {
    const Shared::ReadOnlyData& state = User().ReadOnly();
    const auto& news = static_cast<const Shared::MailWithUserData&>(state.Mailbox.Mails[Kinds.SuccessRaid][0]);
    const auto& gift = static_cast<const Shared::RewardMailData&>(state.Mailbox.Mails[Kinds.Reward][0]);
    const Shared::UserInfoData &target = state.HeistUser.UserInfoData, &attacker = state.RevengePlayers[0].UserInfo;
    std::set<std::string> all;
    for (const auto& [name, avatar] : {std::pair(&target.Name, &target.Avatar),
                                       {&attacker.Name, &attacker.Avatar},
                                       {&news.Name, &news.Avatar},
                                       {&gift.FriendName, &gift.FriendAvatar}}) {
      all.insert(name->Value().value_or("") + " " + avatar->Value().value_or(""));
    }
    return all;
  };
  const auto change = [&](const std::string& name, const std::string& avatar) {
    EXPECT_TRUE(ann.Send(Shared::SetUserNameRequest(name)).IsRight());
    EXPECT_TRUE(ann.Send(Shared::SetUserAvatarRequest(avatar)).IsRight());
  };
  Player.WaitUntil([&] { return User().ReadOnly().RevengePlayers.Count() == 1; }, "all that tells of her");
  change("Annie", "avatar_7");
  Player.WaitUntil([&] { return known() == std::set<std::string>{"Annie avatar_7"}; }, "her name and picture");
  Quit();
  // The raid is stored with the old card while the player is away. The news made from it at the
  // next start must still carry the name of that time, "Anna".
  Room().ChangeAndStore([&] {
    Shared::RaidedEventData& raid = LocalServer::AddReport(Me().State().ReadOnly().RaidedEvents);
    raid.Chest.SetValue(&Shared::RaidChestDescription::Enum().First);
    raid.Attacker.Set(old);
  });
  change("Anna", "avatar_8");
  Start();
  EXPECT_THAT(known(), testing::ElementsAre("Anna avatar_8"));
  const auto& stopped = User().ReadOnly().Mailbox.Mails[Kinds.FailedRaid];
  Player.WaitUntil([&] { return stopped.Count() > 0; }, "the news of the raid");
  EXPECT_EQ(static_cast<const Shared::MailWithUserData&>(stopped[0]).Name.Value(), "Anna");
}

// The script never opens the friends screen: the gift can be claimed only because the timeline
// opens by itself after the reload. The second round shows that the first hasn't used up this
// behaviour.
TEST_F(FriendsTest, MailThatComesBehindAnotherWindowIsNewsAfterTheReload) {
  Start();
  for (int time = 0; time < 2; ++time) {
    Application->SetFocus(false);
    Play.Pass(std::chrono::minutes(2));
    Mail(Kinds.Reward, 0);
    Player.WaitUntil([&] { return Get<TimelinePanelMails>().HasUnreadMails(); }, "the gift");
    Application->SetFocus(true);
    Player.Run("wait LoadingScreen\nclick TimelineGift/Claim\ngone TimelineGift\nback\nwait DiceButton");
  }
}

TEST_F(FriendsTest, TheBotMakesFriendsAndChats) {
  StartAt = "board+menu+chat+friends";
  // The fixed seed makes the bot's choices repeatable, while the uneven frames vary the timing
  // between them.
  Bot bot(*this, {.Seed = 1, .HasUnevenFrames = true});
  bot.PlayUntil([&] {
    // Rolling is always possible for the bot, so it serves as the limit. After more than 100 rolls
    // the test fails and lists what has happened so far, instead of playing on forever.
    if (bot.EventCounts()["Roll"] > 100) throw Framework::Error(bot.EventCounts().ToString());
    return std::ranges::all_of(std::array{"FriendGiftClaimed", "NewFriendGreeted", "Chatted", "Renamed"},
                               [&](const char* what) { return bot.EventCounts()[what] > 0; });
  });
}

}  // namespace
}  // namespace Zendrik::Game
