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

// What other players were last shown of a player.
struct ShownInfo {
  static constexpr const char* RecordName = "shared_card";
  std::string Name, Avatar;
  std::int64_t Power = 0;

  bool operator==(const ShownInfo&) const = default;
  static constexpr Framework::Members<&ShownInfo::Name, &ShownInfo::Avatar, &ShownInfo::Power> DeclareFields{};
};

// Calls `call` for each mail that names a person, so that it can update the name and the avatar there.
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

// Calls `call` for most places in the player's state that name another person, so that it can update the name and the
// avatar there. The list of friends is left out, because UpdateFriendLists updates it.
template <class Call>
void ForEachNamed(Player& player, const Call& call) {
  ReadOnlyData& state = player.State().ReadOnly();
  const auto onInfo = [&](UserInfoData& info) { call(info.PublicId.Value(), info.Name, info.Avatar); };

  // Between two heists, the target's name has to stay empty: it tells the client that there is no target (Heists.cpp).
  UserInfoData& heistTarget = state.HeistUser.UserInfoData;
  if (!heistTarget.Name.Value().value_or("").empty()) onInfo(heistTarget);

  for (RevengePlayerStateData& attacker : state.RevengePlayers) onInfo(attacker.UserInfo);
  for (const auto& [index, report] : state.RaidedEvents) onInfo(report.Attacker);
  for (const auto& [index, report] : state.HeistedEvents) onInfo(report.Attacker);
  for (const auto& [index, tournament] : state.Tournaments) {
    for (UserTournamentData& contestant : tournament.Users) onInfo(contestant.UserInfo);
  }
  for (auto* requests :
       {&state.UserFriends.SentInvites, &state.UserFriends.ReceivedInvites, &state.UserFriends.Suggestions}) {
    for (const auto& [id, request] : *requests) onInfo(request.User);
  }
  ForEachNamedInMails(state, call);
}

// Writes only what is different, because everything that is written counts as a change.
void Rename(const UserInfoData& info, UserName& name, UserAvatar& avatar) {
  if (name.Value() != info.Name.Value()) name.SetValue(info.Name.Value());
  if (avatar.Value() != info.Avatar.Value()) avatar.SetValue(info.Avatar.Value());
}

// Lets players change their name and avatar, and shows the new ones to everybody else.
class Profiles final : public Feature {
 public:
  explicit Profiles(UserRoom& room) : Feature(room) {
    OnMessage(&Profiles::SetName);
    OnMessage(&Profiles::SetAvatar);
  }

  // Others may have changed their names and avatars while the player was away.
  void OnSignIn(Player& player) override {
    std::map<std::int64_t, UserInfoData> infos;  // by id, because the same person can be named in many places
    ForEachNamed(player, [&](std::int64_t id, UserName& name, UserAvatar& avatar) {
      const auto [entry, isNew] = infos.try_emplace(id);
      UserInfoData& info = entry->second;
      if (isNew) Room.TryWriteUserInfo(id, info);
      const bool isKnown = info.PublicId.Value() != 0;  // TryWriteUserInfo leaves the info empty if nobody has this id
      if (isKnown) Rename(info, name, avatar);
    });
  }
  void OnReconnect(Player& player) override { OnSignIn(player); }

  // If the message has changed the player's name, avatar or power, shows the new ones to the others.
  void AfterMessage(Player& player, const UserMessage&) override {
    UserInfoData info;  // the name, avatar and power that others see
    Room.TryWriteUserInfo(player.PublicId(), info);
    const ShownInfo current{info.Name.Value().value_or(""), info.Avatar.Value().value_or(""), info.PowerScore.Value()};
    const ShownInfo& lastShown = player.Peek<ShownInfo>();
    if (current == lastShown) return;
    player.Record<ShownInfo>() = current;

    UpdateFriendLists(player, info);
    UpdateOtherPlaces(player, info);
    Room.Get<ChatRoom>().UpdateSender(info);
  }

 private:
  // `info` has the player's new name, avatar and power. The lists of all their friends show these.
  void UpdateFriendLists(const Player& player, const UserInfoData& info) {
    for (const auto& [id, known] : FriendsOf(player).Friends) {
      const Player* const other = Room.Find(id);  // null for a made-up player, who has no list of friends
      FriendSharedData* const entry = other ? FriendsOf(*other).Friends.TryGetValue(player.PublicId()) : nullptr;
      if (entry) entry->User.Set(info);
    }
  }

  // Others also see the player's name and avatar in mails and leaderboards, for example. For those who are offline,
  // OnSignIn updates these later.
  void UpdateOtherPlaces(const Player& player, const UserInfoData& info) {
    for (Player* const other : Room.Online()) {
      ForEachNamed(*other, [&](std::int64_t id, UserName& name, UserAvatar& avatar) {
        if (id == player.PublicId()) Rename(info, name, avatar);
      });
    }
  }

  // The game's client has already checked the name by these rules, so only a changed client can send a bad one.
  Reply SetName(Player& player, const SetUserNameRequest& message) {
    const std::string name = message.NewName.Value().value_or("");
    const bool isAllowed =
        name == NicknameValidator::TrimSpaces(name) && NicknameValidator::IsMinNameLengthValid(name) &&
        NicknameValidator::IsNicknameRegexValid(name) && Profanity().IsValid(name) && EmojisValidator::IsValid(name);
    if (!isAllowed) return Replies::Error();
    player.State().Name().SetValue(name);
    return Replies::Ok();
  }

  // Refuses unknown addresses, because the clients of all who see the player would load something from there.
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
