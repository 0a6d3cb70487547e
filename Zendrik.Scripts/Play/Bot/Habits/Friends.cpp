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

class FriendsHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    if (Wants("FriendGiftClaimed", 40) && PressInMenu(sight, "FriendsButton")) return true;
    if (!Wants("OutdatedLink", 80)) return false;
    // As tapped in another program.
    Game().Get<ISystemLinks>().LinkActivated.Raise("zendrik://friend-link?pubid=77&ts=5");
    return Wait(1);
  }

  bool Answer(const Sight& sight) override {
    if (Press(sight, "UniversalConfirmPopup/OkButton")) return Did("OutdatedLink");
    if (Press(sight, "NewFriendPopup/Ok")) return Did("NewFriendGreeted");
    if (Press(sight, "FriendTips/Ok") || Press(sight, "SdkScreen/Ok")) return true;
    if (sight.Find("ReferralPopup")) {
      if (Wants("LinkShared", 8) && Press(sight, "ReferralPopup/InviteButton")) return Did("LinkShared");
      return Press(sight, !IsLeaving() && OneIn(6) ? "InfoButton" : "ReferralPopup/Close");
    }
    if (!sight.Find("FriendsScreen")) return false;

    if (Press(sight, OneIn(2) ? "ClaimAll" : "TimelineGift/Claim")) return Did("FriendGiftClaimed");
    if (Wants("FriendAccepted", 2) && Press(sight, "FriendRequest/Accept")) return Did("FriendAccepted");
    if (Wants("FriendDeclined", 8) && Met()["FriendAccepted"] > 0 && Press(sight, "FriendRequest/Decline")) {
      return Did("FriendDeclined");
    }
    if (Press(sight, "RemoveFriend")) return Did("FriendRemoved");
    if (!IsLeaving() && OneIn(5) && Met()["FriendGiftClaimed"] > 0 && Press(sight, "RatingListItem/Select"))
      return true;
    if (Wants("LinkShared", 10) && Press(sight, "InviteByDeepLink")) return true;
    if (IsLeaving() || IsCalm() || OneIn(6)) return Press(sight, "FriendsScreen/Close");
    return Press(sight, std::array{"OpenAddFriendsTab", "OpenTimelineTab", "OpenRatingsTab"}[Below(3)]) && Wait(0.6);
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("TimelinePanel") ? Moment{"RestartInMail", 15} : Moment{};
  }

  bool Wants(std::string_view what, unsigned rarity) { return !IsLeaving() && !IsCalm() && Fancies(what, rarity); }
  bool Did(std::string_view what) {
    Met().Add(what);
    return true;
  }
};

const Learned<FriendsHabit> friendsHabit({.Feature = "friends",
                                          .Expects = {"FriendAccepted", "FriendGiftClaimed", "LinkShared",
                                                      "NewFriendGreeted", "OutdatedLink"}});

class ChatHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override { return Fancies("Chatted", 80) && Press(sight, "OpenChatButton"); }
  bool Answer(const Sight& sight) override {
    if (!sight.Find("ChatWindow")) return false;
    if (IsLeaving() || !Fancies("Chatted", 3)) return Press(sight, "ChatWindow/Close");
    if (!Type(sight, "ChatWindow/InputField", OneIn(2) ? "Hello there" : " <size=400>big  words ")) return false;
    Met().Add("Chatted");
    return true;
  }
};

const Learned<ChatHabit> chatHabit({.Feature = "chat", .Expects = {"Chatted"}});

// "mail": one of each kind arrives, from the last days.
const TourStep mailStep("mail", [](SteppedGame& game, std::string_view) {
  LocalServer::UserRoom& room = game.Play.Services.Room;
  room.Change([&] {
    LocalServer::Player& player = *room.Online().front();
    for (std::size_t number = 0; const Shared::MailBuilder& kind : Shared::MailBuilder::Enum()) {
      Shared::UserInfoData card;
      const bool isGift = &kind == &Shared::MailBuilder::Enum().Reward;
      ++number;
      // Whoever has just become a friend has sent theirs today.
      LocalServer::Rivals()[isGift ? 0 : number].WriteCard(card);
      const std::int64_t time = room.Now() - (300'000ll << number);
      if (isGift) {
        LocalServer::SendGift(player, card, room.Metadata().Actions.Get("friend_gift").Reward, time);
        continue;
      }
      Shared::MailWithUserData& mail = LocalServer::AddMailAbout(player, kind, time, card);
      if (&kind != &Shared::MailBuilder::Enum().Heist) continue;
      auto& loss = static_cast<Shared::HeistMailData&>(mail).HeistedCounters.Add();
      loss.CounterId.SetValue("supply");
      loss.Amount.SetValue(1250);
    }
  });
});

}  // namespace
}  // namespace Zendrik::Game
