#include "LocalServer/Friends/ChatRoom.h"
#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/Friends/Profanity.h"
#include "Orvane.Local.Shared/Avatars/LocalAvatars.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Names/EmojisValidator.h"
#include "Orvane.Local.Shared/Names/NicknameValidator.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// The name, avatar and power by which other players know a player. The server stores them for each player. So it
// notices when one of them has changed, and shows the new one to the others.
struct SharedCard {
  static constexpr const char* RecordName = "shared_card";
  std::string Name, Avatar;
  std::int64_t Power = 0;

  bool operator==(const SharedCard&) const = default;
  static constexpr Framework::Members<&SharedCard::Name, &SharedCard::Avatar, &SharedCard::Power> DeclareFields{};
};

// Two kinds of mail name a person: news of what they have done, and gifts from them. Calls the function `call` for each
// of these mails. The function gets the person's id, and the name and avatar in the mail, and can replace both if the
// person has changed them.
template <class Call>
void ForEachNamedInMails(ReadOnlyData& state, const Call& call) {
  for (MailData* const mail : state.Mailbox.GetMails()) {
    if (auto* const news = dynamic_cast<MailWithUserData*>(mail)) {
      call(news->PlayerId.Value(), news->Name, news->Avatar);
    }
    if (auto* const gift = dynamic_cast<RewardMailData*>(mail)) {
      call(gift->PublicId.Value(), gift->FriendName, gift->FriendAvatar);
    }
  }
}

// Used to update names and avatars after somebody has changed theirs. Calls the function `call` for each place in the
// player's state that names another person, such as news, tournaments and requests. The function gets the person's id,
// and the name and avatar that stand there, and can replace both. The list of friends is left out, because
// UpdateFriendLists updates it.
template <class Call>
void ForEachNamed(Player& player, const Call& call) {
  ReadOnlyData& state = player.State().ReadOnly();
  const auto onCard = [&](UserInfoData& card) { call(card.PublicId.Value(), card.Name, card.Avatar); };

  // After a heist, the target's name is empty until the next target is chosen. From the empty name, the client knows
  // that there is no target (Heists.cpp). So an empty name has to stay empty here.
  UserInfoData& heistTarget = state.HeistUser.UserInfoData;
  if (!heistTarget.Name.Value().value_or("").empty()) onCard(heistTarget);

  for (RevengePlayerStateData& attacker : state.RevengePlayers) onCard(attacker.UserInfo);
  for (const auto& [index, report] : state.RaidedEvents) onCard(report.Attacker);
  for (const auto& [index, report] : state.HeistedEvents) onCard(report.Attacker);
  for (const auto& [index, tournament] : state.Tournaments) {
    for (UserTournamentData& contestant : tournament.Users) onCard(contestant.UserInfo);
  }
  for (auto* requests :
       {&state.UserFriends.SentInvites, &state.UserFriends.ReceivedInvites, &state.UserFriends.Suggestions}) {
    for (const auto& [id, request] : *requests) onCard(request.User);
  }
  ForEachNamedInMails(state, call);
}

// Updates a name and an avatar that are shown of this person. `card` has the new ones. Writes only what is different,
// because the client is sent everything that is written.
void Rename(const UserInfoData& card, UserName& name, UserAvatar& avatar) {
  if (name.Value() != card.Name.Value()) name.SetValue(card.Name.Value());
  if (avatar.Value() != card.Avatar.Value()) avatar.SetValue(card.Avatar.Value());
}

// Lets players change their name and avatar, and shows the new ones to everybody else.
class Profiles final : public Feature {
 public:
  explicit Profiles(UserRoom& room) : Feature(room) {
    Answer(&Profiles::SetName);
    Answer(&Profiles::SetAvatar);
  }

  // Called when the player has started the game. Shows them the present names and avatars of all others, who may have
  // changed them while the player was away.
  void OnSignIn(Player& player) override {
    std::map<std::int64_t, UserInfoData> cards;  // by id, because the same person can be named in many places
    ForEachNamed(player, [&](std::int64_t id, UserName& name, UserAvatar& avatar) {
      const auto [entry, isNew] = cards.try_emplace(id);
      UserInfoData& card = entry->second;
      if (isNew) Room.TryWriteCard(id, card);
      const bool isKnown = card.PublicId.Value() != 0;  // TryWriteCard leaves the card empty if nobody has this id
      if (isKnown) Rename(card, name, avatar);
    });
  }
  void OnReconnect(Player& player) override { OnSignIn(player); }

  // Called after each message of the player. If the message has changed the player's name, avatar or power, shows the
  // new ones to everybody who sees the player.
  void AfterMessage(Player& player, const UserMessage&) override {
    UserInfoData card;  // the name, avatar and power that others see
    Room.TryWriteCard(player.PublicId(), card);
    const SharedCard current{card.Name.Value().value_or(""), card.Avatar.Value().value_or(""), card.PowerScore.Value()};
    const SharedCard& lastShown = player.Peek<SharedCard>();  // what the others were shown last
    if (current == lastShown) return;
    player.Record<SharedCard>() = current;

    UpdateFriendLists(player, card);
    UpdateOtherPlaces(player, card);
    Room.Get<ChatRoom>().UpdateSender(card);
  }

 private:
  // Shows the player's new name, avatar and power in the friend list of each friend. Made-up players have no such list.
  void UpdateFriendLists(const Player& player, const UserInfoData& card) {
    for (const auto& [id, known] : FriendsOf(player).Friends) {
      const Player* const other = Room.Find(id);  // null for a made-up player
      FriendSharedData* const entry = other ? FriendsOf(*other).Friends.TryGetValue(player.PublicId()) : nullptr;
      if (entry) entry->User.Set(card);
    }
  }

  // Shows the player's new name and avatar to all who are online, wherever the player is named. For all others,
  // OnSignIn does this later.
  void UpdateOtherPlaces(const Player& player, const UserInfoData& card) {
    for (Player* const other : Room.Online()) {
      ForEachNamed(*other, [&](std::int64_t id, UserName& name, UserAvatar& avatar) {
        if (id == player.PublicId()) Rename(card, name, avatar);
      });
    }
  }

  // Answers a player who wants another name. The game's client has already checked the name by these rules, so only a
  // changed client can send a name that is refused.
  Reply SetName(Player& player, const SetUserNameRequest& message) {
    const std::string name = message.NewName.Value().value_or("");
    const bool isAllowed =
        name == NicknameValidator::TrimSpaces(name) && NicknameValidator::IsMinNameLengthValid(name) &&
        NicknameValidator::IsNicknameRegexValid(name) && Profanity().IsValid(name) && EmojisValidator::IsValid(name);
    if (!isAllowed) return Replies::Error();
    player.State().Name().SetValue(name);
    return Replies::Ok();
  }

  // Answers a player who wants another avatar: one of the game's own pictures, or the address of a picture at a social
  // network. Refuses other addresses, because the clients of all who see the player would load something from there.
  Reply SetAvatar(Player& player, const SetUserAvatarRequest& message) {
    const std::string id = message.AvatarId.Value().value_or("");
    const auto liesAt = [&](const std::string& host) { return id.starts_with("https://" + host + "/"); };
    const bool isOwnPicture = std::ranges::count(AllLocalAvatars, id) > 0;
    const bool isSocialPicture = std::ranges::any_of(Zendrik::LocalGame::AvatarHosts(), liesAt);
    if (!isOwnPicture && !isSocialPicture) return Replies::Error();
    player.State().Avatar().SetValue(id);
    return Replies::Ok();
  }
};

const Joins<Profiles> services;

}  // namespace
}  // namespace LocalServer
