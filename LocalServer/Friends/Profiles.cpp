#include "LocalServer/Friends/ChatRoom.h"
#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/Friends/Profanity.h"
#include "Orvane.Local.Shared/Avatars/LocalAvatars.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Names/EmojisValidator.h"
#include "Orvane.Local.Shared/Names/NicknameValidator.h"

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

// Checks what players call themselves and what they look like, and tells the others of it.
class Profiles final : public Feature {
 public:
  explicit Profiles(UserRoom& room) : Feature(room) {
    Answer(&Profiles::SetName);
    Answer(&Profiles::SetAvatar);
  }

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
