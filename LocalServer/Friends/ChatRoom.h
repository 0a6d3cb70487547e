#pragma once

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"

namespace LocalServer {

// The chat. There is one room, in which everybody gets every line. If no player writes, a made-up player says something
// now and then. One also answers a player's hello, and speaks soon after somebody has started the game.
class ChatRoom final : public Feature {
 public:
  static constexpr std::size_t MaxLength = 120;  // of a line, in UTF-16 code units

  explicit ChatRoom(UserRoom& room) : Feature(room) { OnMessage(&ChatRoom::Say); }

  void OnArrive(Player& player) override;
  void AfterMessage(Player& player, const Zendrik::Shared::UserMessage& message) override;
  std::int64_t OnPlayerTick(Player& player) override;
  // Shows a player's new name, avatar and power beside the lines that they have written.
  void UpdateSender(const Zendrik::Shared::UserInfoData& info);

 private:
  void TellHistory(Player& player);
  Reply Say(Player& sender, const Zendrik::Shared::SendChatMessageRequest& message);
  void LetMadeUpPlayerSpeak(bool isAnswer);
  void Post(std::int64_t senderId, std::string body);

  std::int64_t _lastArrival = 0;  // when somebody has last come online
};

}  // namespace LocalServer
