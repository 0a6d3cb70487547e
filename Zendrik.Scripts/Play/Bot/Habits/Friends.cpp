#include "LocalServer/Friends/Gifts.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Rivals/Rivals.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"
#include "Zendrik.Scripts/Play/Tour.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"

namespace Zendrik::Game {
namespace {

// Accepts and declines friends, claims their gifts, and shares links.
class FriendsHabit : public Habit {
  using Habit::Habit;

  // Now and then opens the friends from the menu, or lets the game receive a link.
  bool Enter(const Sight& sight) override {
    if (WantsNewOrOneIn("FriendGiftClaimed", 40) && PressInMenu(sight, "FriendsButton")) return true;
    if (!WantsNewOrOneIn("OutdatedLink", 80)) return false;

    // The player has tapped an invitation in another program. Its time stamp, ts, is of 1970, so it is out of date.
    Game().Get<ISystemLinks>().LinkActivated.Raise("zendrik://friend-link?pubid=77&ts=5");
    return Wait(1);
  }

  // Lets the bot press something on whichever screen about friends is open. Returns false if none is.
  bool Answer(const Sight& sight) override {
    // This popup tells the player that the link by which they have come is out of date.
    if (Press(sight, "UniversalConfirmPopup/OkButton")) return CountAsDone("OutdatedLink");
    if (Press(sight, "NewFriendPopup/Ok")) return CountAsDone("NewFriendGreeted");
    if (Press(sight, "FriendTips/Ok") || Press(sight, "SdkScreen/Ok")) return true;
    if (sight.Find("ReferralPopup")) return ShareLink(sight);
    return sight.Find("FriendsScreen") && UseFriendsScreen(sight);
  }

  bool ShareLink(const Sight& sight) {
    if (WantsNewOrOneIn("LinkShared", 8) && Press(sight, "ReferralPopup/InviteButton"))
      return CountAsDone("LinkShared");
    return Press(sight, !HasPlayedEnough() && OneIn(6) ? "InfoButton" : "ReferralPopup/Close");
  }

  // Presses one of the buttons that the open tab has. If it presses none, changes to another tab or closes the screen.
  // Press returns false if there is no such button now.
  bool UseFriendsScreen(const Sight& sight) {
    if (Press(sight, OneIn(2) ? "ClaimAll" : "TimelineGift/Claim")) return CountAsDone("FriendGiftClaimed");
    if (AnswerRequest(sight) || RemoveFriend(sight)) return true;
    if (WantsNewOrOneIn("LinkShared", 10) && Press(sight, "InviteByDeepLink")) return true;
    if (HasPlayedEnough() || OnlyRolls() || OneIn(6)) return Press(sight, "FriendsScreen/Close");
    const char* const tab = std::array{"OpenAddFriendsTab", "OpenTimelineTab", "OpenRatingsTab"}[Below(3)];
    return Press(sight, tab) && Wait(0.6);  // until the tab has opened
  }

  // Accepts or declines somebody who wants to be the player's friend. Declines nobody before the bot has a friend.
  bool AnswerRequest(const Sight& sight) {
    if (WantsNewOrOneIn("FriendAccepted", 2) && Press(sight, "FriendRequest/Accept"))
      return CountAsDone("FriendAccepted");
    const bool declines = WantsNewOrOneIn("FriendDeclined", 8) && HowOften("FriendAccepted") > 0;
    return declines && Press(sight, "FriendRequest/Decline") && CountAsDone("FriendDeclined");
  }

  // Removes a friend. They have to be selected first, which shows the button for this. Keeps all friends until one of
  // them has sent a gift, because the bot must see that too.
  bool RemoveFriend(const Sight& sight) {
    if (Press(sight, "RemoveFriend")) return CountAsDone("FriendRemoved");
    const bool wantsToSelect = !HasPlayedEnough() && OneIn(5) && HowOften("FriendGiftClaimed") > 0;
    return wantsToSelect && Press(sight, "RatingListItem/Select");
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("TimelinePanel") ? Moment{"RestartInMail", 15} : Moment{};
  }

  // Decides whether the bot does something now. Returns true if this has never happened to the bot before, and
  // otherwise once in `count` times. Always returns false while the bot only rolls, or only goes back to the board.
  bool WantsNewOrOneIn(std::string_view what, unsigned count) {
    return !HasPlayedEnough() && !OnlyRolls() && IsNewOrOneIn(what, count);
  }
  // Counts what the bot has done. Always returns true.
  bool CountAsDone(std::string_view what) {
    CountEvent(what);
    return true;
  }
};

const Learned<FriendsHabit> friendsHabit({.Feature = "friends",
                                          .Expects = {"FriendAccepted", "FriendGiftClaimed", "LinkShared",
                                                      "NewFriendGreeted", "OutdatedLink"}});

// Writes lines into the chat.
class ChatHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override { return IsNewOrOneIn("Chatted", 80) && Press(sight, "OpenChatButton"); }
  // If the chat is open, lets the bot write a line or close it. What looks like a tag, such as <size=400>, must be
  // shown as it was typed.
  bool Answer(const Sight& sight) override {
    if (!sight.Find("ChatWindow")) return false;
    if (HasPlayedEnough() || !IsNewOrOneIn("Chatted", 3)) return Press(sight, "ChatWindow/Close");
    if (!Type(sight, "ChatWindow/InputField", OneIn(2) ? "Hello there" : " <size=400>big  words ")) return false;
    CountEvent("Chatted");
    return true;
  }
};

const Learned<ChatHabit> chatHabit({.Feature = "chat", .Expects = {"Chatted"}});

// Puts a friend's gift into the player's mailbox. A friend sends only one gift a day, and a rival who has just become
// the player's friend has already sent theirs. So this gift is from the first rival, who sends no other mail.
void SendGiftMail(LocalServer::UserRoom& room, LocalServer::Player& player, std::int64_t time) {
  Shared::UserInfoData sender;
  LocalServer::Rivals()[0].WriteCard(sender);
  LocalServer::SendGift(player, sender, room.Metadata().Actions.Get("friend_gift").Reward, time);
}

// Puts a mail of this kind into the player's mailbox, such as the news that the sender has robbed the player.
void SendMail(LocalServer::Player& player, const Shared::MailBuilder& kind, std::int64_t time,
              const Shared::UserInfoData& sender) {
  Shared::MailWithUserData& mail = LocalServer::AddMailAbout(player, kind, time, sender);
  const bool isHeist = &kind == &Shared::MailBuilder::Enum().Heist;
  if (!isHeist) return;

  // The mail about a heist also says what was stolen.
  auto& loss = static_cast<Shared::HeistMailData&>(mail).HeistedCounters.Add();
  loss.CounterId.SetValue("supply");
  loss.Amount.SetValue(1250);
}

// Puts one mail of each kind into the player's mailbox. The first is 10 minutes old, and each further one twice as old.
// Each is from another rival, whom the server plays.
void SendAllMails(LocalServer::UserRoom& room, LocalServer::Player& player) {
  const auto& kinds = Shared::MailBuilder::Enum();
  std::int64_t age = 10 * 60'000;  // in milliseconds
  std::size_t rival = 1;           // the index of the sender; the rival 0 sends the gift
  for (const Shared::MailBuilder& kind : kinds) {
    const std::int64_t time = room.Now() - age;
    const bool isGift = &kind == &kinds.Reward;
    if (isGift) {
      SendGiftMail(room, player, time);
    } else {
      Shared::UserInfoData sender;
      LocalServer::Rivals()[rival].WriteCard(sender);
      SendMail(player, kind, time, sender);
    }
    age *= 2;
    ++rival;
  }
}

// The step "mail" of a tour puts one mail of each kind into the mailbox of the player, who is the only one online.
const TourStep mailStep("mail", [](SteppedGame& game, std::string_view) {
  LocalServer::UserRoom& room = game.Play.Services.Room;
  room.Change([&] { SendAllMails(room, *room.Online().front()); });
});

}  // namespace
}  // namespace Zendrik::Game
