#pragma once

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Sdks/SupportChatSdk.h"

namespace Zendrik::Game {

// Opens the screens of the support. On a desktop, nothing opens.
class SupportChatModel {
 public:
  void ShowFaQs() { ShowFaQsTrigger.Call({}); }
  void ShowFaQsWithInitialMessage(const std::string& message) {
    ShowFaQsTrigger.Call({.Options = {{"initialUserMessage", message}}});
  }
  // `metadata` tells the support more about the player. It can't replace what the game always sends, such as the power.
  void ShowFaQsWithMetadata(TextMap metadata) { ShowFaQsTrigger.Call({.CustomMetadata = std::move(metadata)}); }
  void ShowConversation(TextMap options = {}) { ShowConversationTrigger.Call({.Options = std::move(options)}); }

  // By the device's token, the player gets the support's answers as push messages.
  void RegisterToken(std::string token) { FCMToken.SetValue(std::move(token)); }
  void HandleMessage(TextMap message) { MessageTrigger.Call(std::move(message)); }

  // The SupportChatController listens to these triggers, and carries the requests out.
  Tools::Trigger1<SupportScreenConfig> ShowFaQsTrigger, ShowConversationTrigger;
  Tools::Trigger1<TextMap> MessageTrigger;
  Tools::Property<std::string> FCMToken;
};

}  // namespace Zendrik::Game
