#pragma once

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Sdks/SupportChatSdk.h"

namespace Zendrik::Game {

// Opens the screens of the support, which also learns who the player is. On a desktop, nothing opens.
class SupportChatModel {
 public:
  void ShowFaQs() { ShowFaQsTrigger.Call({}); }
  void ShowFaQsWithInitialMessage(const std::string& message) {
    ShowFaQsTrigger.Call({.Options = {{"initialUserMessage", message}}});
  }
  // Shows the answers to common questions (FAQs). `metadata` tells the support more about the player. It can't replace
  // what the game always sends, such as the player's power.
  void ShowFaQsWithMetadata(TextMap metadata) { ShowFaQsTrigger.Call({.CustomMetadata = std::move(metadata)}); }
  void ShowConversation(TextMap options = {}) { ShowConversationTrigger.Call({.Options = std::move(options)}); }

  // Tells the support the device's token, so that the player gets its answers as push messages.
  void RegisterToken(std::string token) { FCMToken.SetValue(std::move(token)); }
  void HandleMessage(TextMap message) { MessageTrigger.Call(std::move(message)); }

  // Each request calls one of these triggers. The SupportChatController listens to them, and carries the request out.
  Tools::Trigger1<SupportScreenConfig> ShowFaQsTrigger, ShowConversationTrigger;
  Tools::Trigger1<TextMap> MessageTrigger;
  Tools::Property<std::string> FCMToken;
};

}  // namespace Zendrik::Game
