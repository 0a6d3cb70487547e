// Tells the server what it needs to send push messages to the player: the device's address, which is called a token,
// and the player's language.

#include "Engine/Log/Logger.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Messages/ProfileMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Sdks/NotificationSdks.h"
#include "Zendrik.Scripts/Session/Support/SupportChatModel.h"

namespace Zendrik::Game {

// Receives the push messages that servers send to this device.
class RemotePushNotificationsController final : public IStartable, public IDisposable {
 public:
  RemotePushNotificationsController(Shared::IUser& user, CommandManagerModel& commands, SupportChatModel& support,
                                    IPushSdk& sdk)
      : _state(user.ReadOnly()), _commands(commands), _support(support), _sdk(sdk) {}

  void Start() override {
    _tokens = _sdk.TokenReceived.Listen(Framework::On<&RemotePushNotificationsController::OnTokenReceived>(this));
    _messages = _sdk.MessageReceived.Listen(Framework::On<&RemotePushNotificationsController::OnMessageReceived>(this));
    _sdk.RequestToken();
  }

  void Dispose() override {
    _tokens = {};
    _messages = {};
  }

 private:
  void OnTokenReceived(const std::string& token) {
    TryRegisterToken(token);
    Engine::Logger::Log("Received Registration Token");
  }

  // By the device's token, the support and the game server can send messages to this device.
  void TryRegisterToken(const std::string& token) {
    const bool isBlank = token.find_first_not_of(" \t\r\n") == token.npos;
    if (isBlank) return Engine::Logger::LogWarning("Received an empty FCM token");
    _support.RegisterToken(token);

    for (const auto& known : _state.FCMTokens) {
      if (known.Value() == token) return;  // the game server already has it
    }
    _commands.Send<Shared::RegisterFCMTokenRequest>(token);
  }

  void OnMessageReceived(const PushMessage& message) {
    const auto origin = message.Data.find("origin");
    const bool isFromSupport = origin != message.Data.end() && origin->second == "helpshift";
    if (isFromSupport) _support.HandleMessage(message.Data);
    Engine::Logger::Log("Received a new message from: " + message.From);
  }

  const Shared::ReadOnlyData& _state;
  CommandManagerModel& _commands;
  SupportChatModel& _support;
  IPushSdk& _sdk;
  Framework::Subscription _tokens, _messages;
};

// Tells the server the language at the start, and whenever the player changes it.
class NotifyLanguageController final : public IStartable, public IDisposable {
 public:
  NotifyLanguageController(Shared::IUser& user, CommandManagerModel& commands)
      : _state(user.ReadOnly()), _commands(commands) {}

  void Start() override {
    OnLocalizationChanged();
    _changes = Engine::Localization::LanguageChanged().Listen(
        Framework::On<&NotifyLanguageController::OnLocalizationChanged>(this));
  }
  void Dispose() override { _changes = {}; }

 private:
  void OnLocalizationChanged() {
    const std::string& code = Engine::Localization::CurrentLanguage().Code;
    // _state has the language that the server knows, but not while an earlier change is on its way there.
    const bool isOutOfDate = _request && !_request->IsCompleted();
    const bool isKnown = !isOutOfDate && _state.Language.Value() == code;
    if (!isKnown) _request = _commands.Send<Shared::SetLanguageRequest>(code);
  }

  const Shared::ReadOnlyData& _state;
  CommandManagerModel& _commands;
  std::optional<Awaiter<Framework::Reply>> _request;  // the last change; empty if there was none
  Framework::Subscription _changes;
};

const Services<RemotePushNotificationsController, NotifyLanguageController> services;

}  // namespace Zendrik::Game
