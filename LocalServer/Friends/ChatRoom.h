#pragma once

#include "LocalServer/Feature.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"

namespace LocalServer {

// The one room of the chat, in which everybody hears every line. Where nobody writes, a rival does now and then,
// and one answers a hello or speaks to whoever has just arrived.
class ChatRoom final : public Feature {
 public:
  static constexpr std::size_t MaxLength = 120;  // in 16-bit units

  explicit ChatRoom(UserRoom& room) : Feature(room) { Answer(&ChatRoom::Say); }

  // No message asks for the history.
  void OnArrive(Player& player) override;
  void AfterMessage(Player& player, const Zendrik::Shared::UserMessage& message) override;
  std::int64_t OnPlayerTick(Player& player) override;
  // Their lines follow a player's card.
  void UpdateSender(const Zendrik::Shared::UserInfoData& card);

 private:
  void TellHistory(Player& player);
  Reply Say(Player& sender, const Zendrik::Shared::SendChatMessageRequest& message);
  void Post(std::int64_t senderId, std::string body);

  std::int64_t _lastArrival = 0;
};

}  // namespace LocalServer
