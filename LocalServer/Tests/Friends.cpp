// Friends, links, mail, names and the chat, as the server keeps them.
#include <gmock/gmock.h>

#include "Engine/Tests/TemporaryFolder.h"
#include "LocalServer/Companion.h"
#include "LocalServer/Friends/ChatRoom.h"
#include "LocalServer/Friends/Friendships.h"
#include "Orvane.Local.Shared/Chat/ChatAntiSpam.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Messages/ProgressMessages.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"

namespace LocalServer {
namespace {

using namespace Framework;
using namespace Zendrik::Shared;
using testing::ElementsAre;

// Companions play clients of a game server in the same process, and the tests compare what each of
// them sees after the others' messages. A test sends requests, lets time go by with Pass() and
// then reads either the client's copy, through Friends(), or the server's own state, through
// FriendsOf(). The clock moves only when a test moves it, so limits of minutes and days can be met
// exactly. Start() replaces the server but keeps its folder, so companions have to be made after
// it.
class Company : public testing::Test {
 protected:
  static constexpr std::int64_t Minute = 60'000, Day = 1440 * Minute;

  Company() {
    _now.Set(1'700'000'000'000);
    Start("board");
  }

  void Start(const std::string& startAt) {
    _services.emplace(_folder, ServicesOptions{.Seed = 5, .Now = &_now, .StartAt = startAt});
  }
  // However long the time, the server is served once at its end: seven days are one leap, not many
  // small steps. Pass(0) only serves.
  void Pass(std::int64_t time) {
    _now.Set(_services->Room.Now() + time);
    _services->Serve();
  }
  // Both sides of a reply become text, so a test can tell one refusal from another.
  static std::string Said(const Reply& reply) {
    return (reply.IsRight() ? reply.AsRight() : reply.AsLeft()).AsString();
  }
  static UserFriendsSharedData& Friends(Companion& player) { return player.User().ReadOnly().UserFriends; }
  static std::int64_t Invited(Companion& player) {
    return player.User().ReadOnly().Statistics[UserStatisticDescription::Enum().InvitedFriendsCount].Value();
  }
  // The reply is the link's stamp. Together with the inviter's id it makes up the whole link.
  static std::int64_t Link(Companion& player) { return player.Send(CreateInvitationRequest()).AsRight().AsLong(); }

  Engine::TemporaryFolder _folder;
  SetNow _now;
  std::optional<LocalServices> _services;
};

TEST_F(Company, ALinkBefriendsAndCountsEachInviteeOnce) {
  Companion ann(*_services, "ann"), bob(*_services, "bob"), eve(*_services, "eve");
  const std::int64_t stamp = Link(ann);
  for (int later = 0; later < 50; ++later) Link(ann);  // each invitation has a link of its own
  // Following one's own link is another error than following one that doesn't exist.
  EXPECT_EQ(Said(ann.Send(InvitedRequest(ann.Id, stamp))), "error");
  // Wrong in turn are the stamp, the time taken for a stamp, the inviter and an id that nobody
  // has. Fifty later links exist, yet the stamp next to the first mustn't belong to any of them.
  for (const auto& [id, ts] :
       {std::pair(ann.Id, stamp + 1), {ann.Id, _services->Room.Now()}, {eve.Id, stamp}, {77, stamp}}) {
    EXPECT_EQ(Said(bob.Send(InvitedRequest(id, ts))), "link_not_found");
  }

  // Ann is away while her link is used, so all of it has to wait at the server until she signs in.
  ann.Leave();
  for (Companion* invitee : {&bob, &bob, &eve}) EXPECT_EQ(Said(invitee->Send(InvitedRequest(ann.Id, stamp))), "ok");
  // Bob ends the friendship on both sides and then comes back by the same link. He is a friend
  // again but isn't counted again: with eve that makes 2.
  bob.Send(RemoveUserFromFriendsRequest(ann.Id));
  EXPECT_FALSE(FriendsOf(ann.AtServer()).Friends.ContainsKey(bob.Id));
  bob.Send(InvitedRequest(ann.Id, stamp));
  Pass(2 * Minute);
  ann.SignIn();
  EXPECT_EQ(Invited(ann), 2);
  EXPECT_EQ(Friends(ann).Friends.Count(), 2);
  EXPECT_FALSE(Friends(ann).Friends[eve.Id].Viewed.Value());
  EXPECT_TRUE(Friends(bob).Friends.ContainsKey(ann.Id));

  Companion joe(*_services, "joe");
  joe.Send(InvitedRequest(ann.Id, stamp));
  // New friends are announced one at a time, and each request moves on to the next; 0 means that
  // none is left. Bob, who went and came back, isn't among them.
  for (const std::int64_t announced : {eve.Id, joe.Id, std::int64_t{0}}) {
    EXPECT_EQ(Friends(ann).NewInvitedFriend.Value(), announced);
    ann.Send(NewInvitedFriendShowedRequest());
  }
  // A link ends after seven days, even for someone who has used it before.
  Pass(7 * Day);
  EXPECT_EQ(Said(joe.Send(InvitedRequest(ann.Id, stamp))), "link_not_found");
}

TEST_F(Company, AFriendWhoFollowsALinkIsNoNewOne) {
  Companion ann(*_services, "ann"), bob(*_services, "bob");
  bob.Send(InvitedRequest(ann.Id, Link(ann)));
  const std::int64_t stamp = Link(bob);
  for (int time = 0; time < 2; ++time) {
    EXPECT_EQ(Said(ann.Send(InvitedRequest(bob.Id, stamp))), "ok");
    EXPECT_TRUE(Friends(bob).Friends.ContainsKey(ann.Id));
    EXPECT_EQ(Friends(bob).NewInvitedFriend.Value(), 0);
    EXPECT_EQ(Invited(bob), 0);
    // In the second round ann follows the link after having removed bob herself. That makes them
    // friends again, but still doesn't count her as invited.
    ann.Send(RemoveUserFromFriendsRequest(bob.Id));
  }
}

TEST_F(Company, NamesAndPicturesAreCheckedAndReachFriendsAndTheChat) {
  Companion ann(*_services, "ann"), bob(*_services, "bob");
  bob.Send(InvitedRequest(ann.Id, Link(ann)));
  // A line in the chat carries her card, so a new name has to reach the chat as well as her
  // friends.
  ann.Send(SendChatMessageRequest("hello"));
  // Refused are a name of two letters, a line break, a space in front, two in a row, markup, an
  // emoji and a swear word.
  for (const char* name : {"Al", "a\nb c", " Ann", "A  nn", "<b>Ann", "Ann😀", "ShitHead"}) {
    EXPECT_TRUE(ann.Send(SetUserNameRequest(name)).IsLeft()) << name;
  }
  // The last two begin like the allowed address but lead elsewhere: in one the known name is only
  // a subdomain, in the other it stands before the @ and is no host at all.
  for (const char* id :
       {"", "avatar_19", "bot_avatar_1", "https://evil.example/a.png", "http://pictures.social.example/a",
        "https://pictures.social.example.evil.example/a", "https://pictures.social.example@evil.example/"}) {
    EXPECT_TRUE(ann.Send(SetUserAvatarRequest(id)).IsLeft()) << id;
  }

  std::vector<std::string> told;
  Listener updates(bob.Events.UpdateChatHistory.Handler,
                   [&](const UserInfoData& card) { told.push_back(*card.Name.Value()); });
  ann.Send(SetUserNameRequest("Änn Lee"));
  ann.Send(SetUserAvatarRequest("https://pictures.social.example/ann"));
  // The new picture brings the whole card again, so the name is told twice.
  EXPECT_THAT(told, ElementsAre("Änn Lee", "Änn Lee"));
  const UserInfoData& card = Friends(bob).Friends[ann.Id].User;
  EXPECT_EQ(card.Name.Value(), "Änn Lee");
  EXPECT_EQ(card.Avatar.Value(), "https://pictures.social.example/ann");

  const std::int64_t power = card.PowerScore.Value();
  ann.AtServer().State().GetCounter("bosses_defeated").SetAmount(3);
  // The action is an empty one, so the higher score that bob sees comes from the counter set just
  // before.
  ann.Make("empty");
  EXPECT_GT(Friends(bob).Friends[ann.Id].User.PowerScore.Value(), power);
}

TEST_F(Company, TheChatEchoesWhatIsFitAndKeepsFifty) {
  std::vector<std::string> heard;
  {
    // Ann lives in a block of her own, because she has to be gone before Start() replaces her
    // server.
    Companion ann(*_services, "ann");
    Listener lines(ann.Events.NewChatMessageNotification.Handler,
                   [&](const ChatMessageData& line) { heard.push_back(*line.Body.Value()); });
    // These are only white space, a control character, one letter too many, characters that show
    // nothing, and two marks that change the direction of the text.
    for (const std::string& text :
         {std::string(" \n"), std::string("a\x01"), std::string(ChatRoom::MaxLength + 1, 'a'),
          std::string("\u200B\u3164\u2800"), std::string("Ann: \u202Eoot em"), std::string("a\u2066b")}) {
      EXPECT_TRUE(ann.Send(SendChatMessageRequest(text)).IsLeft());
    }
    ann.Send(SendChatMessageRequest(" oh \n shit "));
    for (int i = 0; i < 20; ++i) ann.Send(SendChatMessageRequest("flood"));
    // The spaces and the line break shrink to one space and the swear word to stars. While the
    // clock stands still only six lines get through: this one and five of the twenty.
    EXPECT_THAT(heard, ElementsAre("oh ****", "flood", "flood", "flood", "flood", "flood"));
    for (int i = 0; i < 50; ++i) {
      // After a whole period the next line is never held back, so all fifty are kept.
      Pass(ChatAntiSpam::Period);
      ann.Send(SendChatMessageRequest(std::to_string(i)));
    }
  }

  // The history now has to come from the files. Of 6 + 50 lines the last fifty remain, so the
  // first is "0".
  Start("board");
  Companion bob(*_services, "bob");
  heard.clear();
  Listener history(bob.Events.FetchChatHistory.Handler, [&](const ChatHistoryData& all) {
    heard.push_back(
        fmt::format("{} from {} in {}", all.Messages.Count(), *all.Messages[0].Body.Value(), all.League.Value()->Id()));
  });
  Pass(0);
  // A reconnecting client gets the history once more, hence the same entry twice.
  bob.Leave();
  bob.Reconnect();
  Pass(0);
  EXPECT_THAT(heard, ElementsAre("50 from 0 in League_0_7", "50 from 0 in League_0_7"));
}

TEST_F(Company, MadeUpPlayersChatInTheLanguageOfWhoeverReads) {
  Start("board+chat");
  Companion ann(*_services, "ann"), bob(*_services, "bob");
  bob.Send(SetLanguageRequest("de"));
  std::string toAnn, toBob, history;
  Listener english(ann.Events.NewChatMessageNotification.Handler,
                   [&](const ChatMessageData& line) { toAnn = *line.Body.Value(); });
  Listener german(bob.Events.NewChatMessageNotification.Handler,
                  [&](const ChatMessageData& line) { toBob = *line.Body.Value(); });
  Listener all(ann.Events.FetchChatHistory.Handler, [&](const ChatHistoryData& lines) {
    for (const ChatMessageData& line : lines.Messages) history = *line.Body.Value();
  });
  Pass(5 * Minute);
  ASSERT_NE(toAnn, "");
  EXPECT_NE(toBob, toAnn);
  // A new language brings the history again, and its last line must read as bob has already seen
  // it in German.
  ann.Send(SetLanguageRequest("de"));
  EXPECT_EQ(history, toBob);
  // What a player has written stays as it is.
  const std::string quoted = toAnn;
  // Ann writes what a made-up player has said. It mustn't be translated, though the server knows
  // these words in German.
  ann.Send(SendChatMessageRequest(quoted));
  EXPECT_EQ(toBob, quoted);
}

TEST_F(Company, AMadeUpPlayerSoonSpeaksToWhoeverStartsTheGame) {
  Start("board+chat");
  for (const int visit : {1, 2, 3}) {
    SCOPED_TRACE(visit);
    Companion ann(*_services, "ann");
    // The visit is served before the listener exists, so only what comes after it is counted:
    // nothing in 15 seconds, one line in 30.
    Pass(0);
    int heard = 0;
    Listener lines(ann.Events.NewChatMessageNotification.Handler, [&](const ChatMessageData&) { ++heard; });
    Pass(Minute / 4);
    EXPECT_EQ(heard, 0);
    Pass(Minute / 4);
    EXPECT_EQ(heard, 1);
  }
}

TEST_F(Company, NoMadeUpPlayerSaysWhatWasSaidBeforeAndOneAnswersAHello) {
  // Both outlive the three servers, so a line or a speaker that returns after a restart is noticed
  // too.
  std::set<std::string> lines;
  std::map<std::int64_t, int> saidBy;
  for (const int visit : {1, 2, 3}) {
    Start("board+chat");
    Companion ann(*_services, "ann");
    std::string latest;
    Listener heard(ann.Events.NewChatMessageNotification.Handler, [&](const ChatMessageData& line) {
      latest = *line.Body.Value();
      if (line.User.PublicId.Value() == ann.Id) return;
      EXPECT_TRUE(lines.insert(latest).second) << latest;
      ++saidBy[line.User.PublicId.Value()];
    });
    for (int i = 0; i < 15; ++i) Pass(5 * Minute);
    for (const char* text : {"Hiëronymus, which way is the boss?", "Hello, everybody!"}) {
      ann.Send(SendChatMessageRequest(text));
      Pass(Minute / 4);
      // Only the first text has an i as its second letter. Nobody answers it, so the latest line
      // is still her own; after the hello it must be someone else's.
      EXPECT_EQ(latest == text, text[1] == 'i') << "on visit " << visit;
    }
  }
  // Each visit has 15 lines from the leaps and one answer, and 3 * 16 = 48. As many speakers means
  // that nobody spoke twice.
  EXPECT_EQ(saidBy.size(), 48) << "in 48 lines";
}

TEST_F(Company, WhoeverIsSuggestedCanBeAsked) {
  Start("board+friends");
  Companion ann(*_services, "ann"), bob(*_services, "bob");
  auto& suggestions = Friends(bob).Suggestions;
  ASSERT_EQ(suggestions.Count(), 3);
  ASSERT_TRUE(suggestions.ContainsKey(ann.Id));
  std::vector<std::int64_t> people;
  for (const auto& [id, suggestion] : suggestions) {
    if (id != ann.Id) people.push_back(id);
  }
  bob.Send(InviteUserToFriendsRequest(ann.Id));
  // A real player has to accept first, whereas the made-up one asked below is a friend at once.
  EXPECT_FALSE(Friends(bob).Friends.ContainsKey(ann.Id));
  EXPECT_TRUE(ann.Send(AcceptFriendsInviteRequest(bob.Id)).IsRight());
  ASSERT_TRUE(Friends(bob).Friends.ContainsKey(ann.Id));
  bob.Send(InviteUserToFriendsRequest(people[0]));
  ASSERT_TRUE(Friends(bob).Friends.ContainsKey(people[0]));
  EXPECT_FALSE(Friends(bob).Friends[ann.Id].Viewed.Value()) << "it is news that she has accepted";
  EXPECT_TRUE(Friends(ann).Friends[bob.Id].Viewed.Value()) << "she did it herself";
  EXPECT_TRUE(Friends(bob).Friends[people[0]].Viewed.Value());
  bob.Send(DeclineFriendsInviteRequest(people[1]));
  // Two were asked and one was declined, which uses up all three suggestions.
  EXPECT_EQ(suggestions.Count(), 0);
  EXPECT_EQ(Friends(bob).SentInvites.Count(), 0);
  EXPECT_TRUE(bob.Send(InviteUserToFriendsRequest(people[1])).IsLeft()) << "no longer suggested";

  Companion eve(*_services, "eve");
  eve.Send(InviteUserToFriendsRequest(bob.Id));
  ASSERT_TRUE(Friends(eve).SentInvites.ContainsKey(bob.Id));
  bob.Send(DeclineFriendsInviteRequest(eve.Id));
  EXPECT_EQ(Friends(eve).SentInvites.Count(), 0);

  const Friendships& strangers = _services->Room.Get<Friendships>();
  for (int time = 0; time < 3; ++time) {
    const std::int64_t found = strangers.FindStranger(bob.AtServer());
    FriendsOf(bob.AtServer()).ReceivedInvites.Add(found);
    bob.Send(DeclineFriendsInviteRequest(found));
    // Whoever was just declined mustn't be the next stranger to be found.
    EXPECT_NE(strangers.FindStranger(bob.AtServer()), found) << "comes back by herself";
  }
}

TEST_F(Company, WhoeverHasAskedManyInVainCanAskOthers) {
  Start("board+friends");
  Companion ann(*_services, "ann");
  // A deque leaves its elements where they are when it grows, so the companions already made are
  // never moved.
  std::deque<Companion> others;
  const auto ask = [&](std::int64_t id) {
    // Only someone suggested can be asked, so the server's list gets the id first.
    FriendsOf(ann.AtServer()).Suggestions.Add(id);
    Pass(Minute);
    return ann.Send(InviteUserToFriendsRequest(id)).IsRight();
  };
  for (int i = 0; i < 31; ++i) EXPECT_TRUE(ask(others.emplace_back(*_services, std::to_string(i)).Id)) << i;
  // Thirty requests can be open. The 31st takes the place of the oldest, which disappears on both
  // sides.
  EXPECT_FALSE(Friends(ann).SentInvites.ContainsKey(others[0].Id));
  EXPECT_FALSE(Friends(others[0]).ReceivedInvites.ContainsKey(ann.Id));
  EXPECT_TRUE(Friends(others[1]).ReceivedInvites.ContainsKey(ann.Id));

  Companion bob(*_services, "bob");
  auto& askedBob = FriendsOf(bob.AtServer()).ReceivedInvites;
  while (askedBob.Count() < 30) askedBob.Add(1'000'000 + askedBob.Count());
  EXPECT_FALSE(ask(bob.Id)) << "bob's list is full";
  // The refused request mustn't have cost ann an older one.
  EXPECT_TRUE(Friends(others[1]).ReceivedInvites.ContainsKey(ann.Id));
}

TEST_F(Company, NobodyComesBackUnasked) {
  Start("board+friends");
  Companion ann(*_services, "ann"), bob(*_services, "bob");
  const std::int64_t stamp = Link(ann);
  bob.Send(InvitedRequest(ann.Id, stamp));
  EXPECT_TRUE(ann.Send(RemoveUserFromFriendsRequest(bob.Id)).IsRight());
  EXPECT_EQ(Said(bob.Send(InvitedRequest(ann.Id, stamp))), "link_not_found");
  Companion eve(*_services, "eve");
  // The link still works for others: it is closed only to bob, whom ann has removed.
  EXPECT_EQ(Said(eve.Send(InvitedRequest(ann.Id, stamp))), "ok");
  bob.Leave();
  bob.SignIn();
  EXPECT_FALSE(Friends(bob).Suggestions.ContainsKey(ann.Id));
}

TEST_F(Company, MadeUpPlayersKeepALonePlayerCompanyInModeration) {
  Start("board+friends");
  Companion ann(*_services, "ann");
  ASSERT_EQ(Friends(ann).ReceivedInvites.Count(), 1);
  const std::int64_t person = (*Friends(ann).ReceivedInvites.begin()).Key;
  // Nobody with this id has asked her, so there is nothing to accept.
  EXPECT_TRUE(ann.Send(AcceptFriendsInviteRequest(person + 1)).IsLeft());
  EXPECT_TRUE(ann.Send(AcceptFriendsInviteRequest(person)).IsRight());
  Link(ann);
  Pass(Minute);
  Link(ann);
  Pass(Minute);
  // Of the two links only one has brought somebody.
  EXPECT_EQ(Invited(ann), 1);

  ann.Leave();
  Pass(30 * Day);
  ann.SignIn();
  const auto& gifts = ann.User().ReadOnly().Mailbox.Mails[MailBuilder::Enum().Reward];
  ASSERT_EQ(gifts.Count(), 2);
  // A month away leaves one request waiting, not one for each day.
  ASSERT_EQ(Friends(ann).ReceivedInvites.Count(), 1);
  EXPECT_TRUE(ann.Send(DeclineFriendsInviteRequest((*Friends(ann).ReceivedInvites.begin()).Key)).IsRight());
  EXPECT_EQ(Friends(ann).ReceivedInvites.Count(), 0);
  EXPECT_EQ(Friends(ann).Friends.Count(), 2);

  const std::int64_t gift = gifts[0].ID.Value(), supply = ann.User().GetCounter("supply").Amount();
  const std::int64_t news = ann.User().ReadOnly().Mailbox.Mails[MailBuilder::Enum().FriendNew][0].ID.Value();
  // A gift can be collected once. Its second time, a mail that holds no gift and an unknown id are
  // all errors, so the supply below grows by 150 just once.
  for (const auto& [id, answer] : {std::pair(gift, "ok"), {gift, "error"}, {news, "error"}, {999, "error"}}) {
    EXPECT_EQ(Said(ann.Send(CollectMailRequest(id, _services->Room.Now()))), answer);
  }
  EXPECT_EQ(ann.AtServer().State().GetCounter("supply").Amount(), supply + 150);
  EXPECT_TRUE(ann.Send(GrabFriendsFromFacebookRequest("token")).IsLeft()) << "without a binding";
}

}  // namespace
}  // namespace LocalServer
