#pragma once

#include "Orvane.Tools/Reactive/Property.h"
#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Sdks/SupportChatSdk.h"

namespace Zendrik::Game {

// Opens the support's screens, which are told who the player is. A service of the session. A desktop has none.
class SupportChatModel {
 public:
  void ShowFaQs() { ShowFaQsTrigger.Call({}); }
  void ShowFaQsWithInitialMessage(const std::string& message) {
    ShowFaQsTrigger.Call({.Options = {{"initialUserMessage", message}}});
  }
  // Beside the game's own, which hold where both have a key.
  void ShowFaQsWithMetadata(TextMap metadata) { ShowFaQsTrigger.Call({.CustomMetadata = std::move(metadata)}); }
  void ShowConversation(TextMap options = {}) { ShowConversationTrigger.Call({.Options = std::move(options)}); }

  // So that the support's answers reach the player as push messages.
  void RegisterToken(std::string token) { FCMToken.SetValue(std::move(token)); }
  void HandleMessage(TextMap message) { MessageTrigger.Call(std::move(message)); }

  // For the controller.
  Tools::Trigger1<SupportScreenConfig> ShowFaQsTrigger, ShowConversationTrigger;
  Tools::Trigger1<TextMap> MessageTrigger;
  Tools::Property<std::string> FCMToken;
};

}  // namespace Zendrik::Game
