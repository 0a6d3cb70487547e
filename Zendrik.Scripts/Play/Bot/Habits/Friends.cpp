#include "LocalServer/Friends/Gifts.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/Mail.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"
#include "Zendrik.Scripts/Play/Tour.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"

namespace Zendrik::Game {
namespace {

class FriendsHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    if (WantsToTry("FriendGiftClaimed", /*oneIn=*/40) && PressInMenu(sight, "FriendsButton")) return true;
    if (!WantsToTry("OutdatedLink", /*oneIn=*/80)) return false;

    // As if the player had tapped an invitation elsewhere. The server doesn't know it, and so it counts as out of date.
    Game().Get<ISystemLinks>().LinkActivated.Raise("zendrik://friend-link?pubid=77&ts=5");
    return Wait(1);
  }

  bool ActOnScreen(const BotSight& sight) override {
    // The first popup says that the link which the player has tapped is out of date.
    if (PressAndCount(sight, "UniversalConfirmPopup/OkButton", "OutdatedLink")) return true;
    if (PressAndCount(sight, "NewFriendPopup/Ok", "NewFriendGreeted")) return true;
    // The SdkScreen stands for the screen on which a phone lets the player share a link.
    if (Press(sight, "FriendTips/Ok") || Press(sight, "SdkScreen/Ok")) return true;
    if (sight.Find("ReferralPopup")) return ShareLink(sight);
    return sight.Find("FriendsScreen") && UseFriendsScreen(sight);
  }

  // This popup offers the player a prize for inviting friends.
  bool ShareLink(const BotSight& sight) {
    const bool shares = !WantsToLeave() && WantsToTry("LinkShared", /*oneIn=*/8);
    if (shares && PressAndCount(sight, "ReferralPopup/InviteButton", "LinkShared")) return true;
    const bool readsMore = !HasPlayedEnough() && OneIn(6);
    return Press(sight, readsMore ? "InfoButton" : "ReferralPopup/Close");
  }

  // The friends' screen has several tabs, each with other buttons. The bot stops after the first that it could press.
  bool UseFriendsScreen(const BotSight& sight) {
    const char* const claim = OneIn(2) ? "ClaimAll" : "TimelineGift/Claim";
    if (PressAndCount(sight, claim, "FriendGiftClaimed")) return true;
    if (AnswerRequest(sight) || RemoveFriend(sight)) return true;
    const bool invites = !WantsToLeave() && WantsToTry("LinkShared", /*oneIn=*/10);
    if (invites && Press(sight, "InviteByDeepLink")) return true;

    if (WantsToLeave() || OneIn(6)) return Press(sight, "FriendsScreen/Close");
    const char* const tab = std::array{"OpenAddFriendsTab", "OpenTimelineTab", "OpenRatingsTab"}[RandomBelow(3)];
    return Press(sight, tab) && Wait(0.6);  // until the tab has opened
  }

  // The bot must accept somebody some day, so it declines nobody before that.
  bool AnswerRequest(const BotSight& sight) {
    if (WantsToLeave()) return false;
    const bool accepts = WantsToTry("FriendAccepted", /*oneIn=*/2);
    if (accepts && PressAndCount(sight, "FriendRequest/Accept", "FriendAccepted")) return true;
    const bool declines = WantsToTry("FriendDeclined", /*oneIn=*/8) && HowOften("FriendAccepted") > 0;
    return declines && PressAndCount(sight, "FriendRequest/Decline", "FriendDeclined");
  }

  // The bot first selects a friend, which shows the button RemoveFriend. It must also get a gift from a friend some
  // day, so it removes nobody before that.
  bool RemoveFriend(const BotSight& sight) {
    if (PressAndCount(sight, "RemoveFriend", "FriendRemoved")) return true;
    const bool wantsToSelect = !HasPlayedEnough() && OneIn(5) && HowOften("FriendGiftClaimed") > 0;
    return wantsToSelect && Press(sight, "RatingListItem/Select");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("TimelinePanel") ? Moment{"RestartInMail", 15} : Moment{};
  }
};

const Learned<FriendsHabit> friendsHabit({.Feature = "friends",
                                          .Expects = {"FriendAccepted", "FriendGiftClaimed", "LinkShared",
                                                      "NewFriendGreeted", "OutdatedLink"}});

class ChatHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    return WantsToTry("Chatted", /*oneIn=*/80) && Press(sight, "OpenChatButton");
  }

  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("ChatWindow")) return false;
    const bool writes = !HasPlayedEnough() && WantsToTry("Chatted", /*oneIn=*/3);
    if (!writes) return Press(sight, "ChatWindow/Close");

    // The second line looks as if it contained a tag, but the chat must show it as it was typed.
    const char* const line = OneIn(2) ? "Hello there" : " <size=400>big  words ";
    if (!Type(sight, "ChatWindow/InputField", line)) return false;
    CountEvent("Chatted");
    return true;
  }
};

const Learned<ChatHabit> chatHabit({.Feature = "chat", .Expects = {"Chatted"}});

void SendGiftMail(LocalServer::UserRoom& room, LocalServer::Player& player, std::int64_t time) {
  Shared::UserInfoData sender;
  LocalServer::MadeUpPlayers()[0].WriteUserInfo(sender);
  LocalServer::SendGift(player, sender, room.Metadata().Actions.Get("friend_gift").Reward, time);
}

// What the mail tells has never happened: it only shows what the mailbox looks like.
void SendMail(LocalServer::Player& player, const Shared::MailBuilder& kind, std::int64_t time,
              const LocalServer::MadeUpPlayer& person) {
  Shared::UserInfoData sender;
  person.WriteUserInfo(sender);
  Shared::MailWithUserData& mail = LocalServer::AddMailAbout(player, kind, time, sender);
  const bool isHeist = &kind == &Shared::MailBuilder::Enum().Heist;
  if (!isHeist) return;

  auto& loss = static_cast<Shared::HeistMailData&>(mail).HeistedCounters.Add();
  loss.CounterId.SetValue("supply");
  loss.Amount.SetValue(1250);
}

// Fills the mailbox, so that a script can take a picture of each kind of mail. Each is from another made-up player. The
// mails are 10, 20, 40, 80 minutes old, and so on.
void SendAllMails(LocalServer::UserRoom& room, LocalServer::Player& player) {
  const auto& kinds = Shared::MailBuilder::Enum();
  std::int64_t age = 10 * 60'000;  // in milliseconds
  std::size_t person = 1;          // the index in MadeUpPlayers(); the first one sends the gift (SendGiftMail)
  for (const Shared::MailBuilder& kind : kinds) {
    const std::int64_t time = room.Now() - age;
    const bool isGift = &kind == &kinds.Reward;
    if (isGift) {
      SendGiftMail(room, player, time);
    } else {
      SendMail(player, kind, time, LocalServer::MadeUpPlayers()[person]);
    }
    age *= 2;
    ++person;
  }
}

// The line "mail" in a script puts one mail of each kind into the mailbox of the player, who is the only one online.
const TourStep mailStep("mail", [](SteppedGame& game, std::string_view) {
  LocalServer::UserRoom& room = game.Play.Services.Room;
  room.ChangeAndStore([&] { SendAllMails(room, *room.Online().front()); });
});

}  // namespace
}  // namespace Zendrik::Game
