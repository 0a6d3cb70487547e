/*
 * Ties each event from the server to a handler that reads its data and tells its listeners.
 * Members are initialised in the order of their declaration, so the calls of Add run in that order
 * too: PublicIdRegistered has position 0, RestartTsChanged 1 and CheatsTimeOffset 12. Moving or
 * removing a line shifts the positions of others.
 */
#pragma once

#include "Orvane.Local.Shared/Chat/ChatMessages.h"
#include "Orvane.Local.Shared/Clans/ClanHistory.h"
#include "Orvane.Local.Shared/Events/EventHandlers.h"
#include "Orvane.Local.Shared/Purchases/ReceiptData.h"

namespace Zendrik::Shared {

// The server refers to these events by their position in this list, so a new one goes to the end.
struct ClientEvents : EventHandlers {
  EventHandler<PublicId>& PublicIdRegistered = Add<PublicId>("PublicIdRegistered");
  // Needs a serializer of its own, because the form of Add that takes only a name calls ReadImage
  // on the payload, which a plain integer doesn't have.
  EventHandler<std::int64_t>& RestartTsChanged = Add("RestartTsChanged", Framework::LongSerializer);
  EventHandler<ChatMessageData>& NewChatMessageNotification = Add<ChatMessageData>("NewChatMessageNotification");
  EventHandler<ChatHistoryData>& FetchChatHistory = Add<ChatHistoryData>("FetchChatHistory");
  EventHandler<UserInfoData>& UpdateChatHistory = Add<UserInfoData>("UpdateChatHistory");
  // The payload is a pointer, which is null until the serializer has read it.
  EventHandler<const ClanCreationResult*>& CreateClanResult =
      Add("CreateClanResult", Framework::ReferenceSerializer<ClanCreationResult>(ClanCreationResult::Enum()));
  EventHandler<ClanHistoryEventData>& ClanNews = Add<ClanHistoryEventData>("ClanNews");
  EventHandler<ProductPurchasedEventData>& ProductPurchased = Add<ProductPurchasedEventData>("ProductPurchased");
  EventHandler<Framework::Unit>& PvpOpponentDecided = Add("PvpOpponentDecided", Framework::UnitSerializer);
  EventHandler<std::int32_t>& PvpEmote = Add("PvpEmote", Framework::IntSerializer);
  EventHandler<std::string>& ReceiveEnemyPvpChatMessage =
      Add("ReceiveEnemyPvpChatMessage", Framework::StringSerializer);
  EventHandler<std::string>& ReceiveMyPvpChatMessage = Add("ReceiveMyPvpChatMessage", Framework::StringSerializer);
  EventHandler<std::int64_t>& CheatsTimeOffset = Add("CheatsTimeOffset", Framework::LongSerializer);
};

}  // namespace Zendrik::Shared
