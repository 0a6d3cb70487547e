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

// The player's card as the others last got it.
struct SharedCard {
  static constexpr const char* RecordName = "shared_card";
  std::string Name, Avatar;
  std::int64_t Power = 0;

  bool operator==(const SharedCard&) const = default;
  static constexpr Framework::Members<&SharedCard::Name, &SharedCard::Avatar, &SharedCard::Power> DeclareFields{};
};

// Calls with the id, name and picture of everybody whom the player's state names, but for their friends.
template <class Call>
void ForEachNamed(Player& player, const Call& call) {
  ReadOnlyData& state = player.State().ReadOnly();
  const auto onCard = [&](UserInfoData& card) { call(card.PublicId.Value(), card.Name, card.Avatar); };
  // One that was robbed has no name there until the next is chosen.
  if (UserInfoData& target = state.HeistUser.UserInfoData; !target.Name.Value().value_or("").empty()) onCard(target);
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
  for (MailData* mail : state.Mailbox.GetMails()) {
    if (auto* const news = dynamic_cast<MailWithUserData*>(mail))
      call(news->PlayerId.Value(), news->Name, news->Avatar);
    if (auto* const gift = dynamic_cast<RewardMailData*>(mail))
      call(gift->PublicId.Value(), gift->FriendName, gift->FriendAvatar);
  }
}

void Rename(const UserInfoData& card, UserName& name, UserAvatar& avatar) {
  if (name.Value() != card.Name.Value()) name.SetValue(card.Name.Value());
  if (avatar.Value() != card.Avatar.Value()) avatar.SetValue(card.Avatar.Value());
}

// Checks what players call themselves and what they look like, and tells the others of it.
class Profiles final : public Feature {
 public:
  explicit Profiles(UserRoom& room) : Feature(room) {
    Answer(&Profiles::SetName);
    Answer(&Profiles::SetAvatar);
  }

  // Others may have changed while the player was away.
  void OnSignIn(Player& player) override {
    std::map<std::int64_t, UserInfoData> cards;
    ForEachNamed(player, [&](std::int64_t id, UserName& name, UserAvatar& avatar) {
      const auto [card, isNew] = cards.try_emplace(id);
      if (isNew) Room.TryWriteCard(id, card->second);
      if (card->second.PublicId.Value() != 0) Rename(card->second, name, avatar);
    });
  }
  void OnReconnect(Player& player) override { OnSignIn(player); }

  void AfterMessage(Player& player, const UserMessage&) override {
    UserInfoData card;
    Room.TryWriteCard(player.PublicId(), card);
    const SharedCard now{card.Name.Value().value_or(""), card.Avatar.Value().value_or(""), card.PowerScore.Value()};
    if (now == player.Peek<SharedCard>()) return;
    player.Record<SharedCard>() = now;
    for (const auto& [id, known] : FriendsOf(player).Friends) {
      const Player* const other = Room.Find(id);
      if (auto* const mine = other ? FriendsOf(*other).Friends.TryGetValue(player.PublicId()) : nullptr)
        mine->User.Set(card);
    }
    for (Player* const other : Room.Online()) {
      ForEachNamed(*other, [&](std::int64_t id, UserName& name, UserAvatar& avatar) {
        if (id == player.PublicId()) Rename(card, name, avatar);
      });
    }
    Room.Get<ChatRoom>().UpdateSender(card);
  }

 private:
  Reply SetName(Player& player, const SetUserNameRequest& message) {
    const std::string name = message.NewName.Value().value_or("");
    if (name != NicknameValidator::TrimSpaces(name) || !NicknameValidator::IsMinNameLengthValid(name) ||
        !NicknameValidator::IsNicknameRegexValid(name) || !Profanity().IsValid(name) ||
        !EmojisValidator::IsValid(name)) {
      return Replies::Error();
    }
    player.State().Name().SetValue(name);
    return Replies::Ok();
  }

  Reply SetAvatar(Player& player, const SetUserAvatarRequest& message) {
    const std::string id = message.AvatarId.Value().value_or("");
    const auto liesAt = [&](const std::string& host) { return id.starts_with("https://" + host + "/"); };
    if (std::ranges::count(AllLocalAvatars, id) == 0 &&
        std::ranges::none_of(Zendrik::LocalGame::AvatarHosts(), liesAt)) {
      return Replies::Error();
    }
    player.State().Avatar().SetValue(id);
    return Replies::Ok();
  }
};

const Joins<Profiles> services;

}  // namespace
}  // namespace LocalServer
