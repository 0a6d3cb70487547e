/*
 * Requests that the client sends for PvP: a decision, an emote, a chat text, and word that loading
 * has begun. Each inherits its number from UserMessage, and counts as saved unless it overrides
 * IsSaved.
 */
#pragma once

#include "Orvane.Local.Shared/Messages/SecretData.h"
#include "Orvane.Local.Shared/Messages/UserMessage.h"
#include "Orvane.Local.Shared/Pvp/PvpDecisions.h"

namespace Zendrik::Shared {

struct PvpMessage : UserMessage {};

struct PvpDecisionRequest : PvpMessage {
  ReferenceData<PvpDecisionDescription> Decision{*this, "decision", PvpDecisionDescription::Enum()};

  PvpDecisionRequest() = default;
  explicit PvpDecisionRequest(const PvpDecisionDescription& decision) { Decision.SetValue(&decision); }

  std::string_view Type() const override { return "pvp_decision_request"; }
};

struct PvpEmoteRequest : PvpMessage {
  IntData EmoteIndex{*this, "emote_index", 0, MaxInt};

  PvpEmoteRequest() = default;
  explicit PvpEmoteRequest(int emoteIndex) { EmoteIndex.SetValue(emoteIndex); }

  std::string_view Type() const override { return "pvp_emote_request"; }
};

// The client begins to load the place where the player meets their opponent.
struct ReadyForPvpRequest : PvpMessage {
  std::string_view Type() const override { return "ready_for_pvp_request"; }
};

struct SendPvpChatMessageRequest : PvpMessage {
  SecretData Body{*this, "body", 100};

  SendPvpChatMessageRequest() = default;
  explicit SendPvpChatMessageRequest(std::string body) { Body.SetValue(std::move(body)); }

  // Unlike the other names here, this one has no "_request" at its end.
  std::string_view Type() const override { return "send_pvp_chat_message"; }
  // Body is a SecretData, so the message must not be saved. The text is therefore lost if the game
  // ends before the server has answered.
  bool IsSaved() const override { return false; }
};

}  // namespace Zendrik::Shared
