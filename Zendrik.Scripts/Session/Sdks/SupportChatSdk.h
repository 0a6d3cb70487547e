#pragma once

#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

namespace Zendrik::Game {

// What the support is told when the player opens one of its screens.
struct SupportScreenConfig {
  TextMap Options = {};
  TextMap CustomMetadata = {};
  std::vector<std::string> Tags = {};
};

// Shows the screens of the support: answers to common questions (FAQs), and a chat with the support's staff.
class ISupportChatSdk {
 public:
  virtual ~ISupportChatSdk() = default;

  virtual void Install(const std::string& appId, const std::string& domain, const TextMap& options) = 0;
  virtual void Login(const TextMap& user) = 0;
  virtual void SetLanguage(const std::string& code) = 0;
  virtual void ShowFaqs(const SupportScreenConfig& config) = 0;
  virtual void ShowConversation(const SupportScreenConfig& config) = 0;
  virtual void RegisterPushToken(const std::string& token) = 0;
  virtual void HandlePush(const TextMap& message) = 0;
};

}  // namespace Zendrik::Game
