#pragma once

#include <deque>
#include <functional>

#include "Zendrik.Scripts/Session/Sdks/AnalyticsSdk.h"
#include "Zendrik.Scripts/Session/Sdks/AttributionSdk.h"
#include "Zendrik.Scripts/Session/Sdks/ConsentSdk.h"
#include "Zendrik.Scripts/Session/Sdks/CrashReporterSdk.h"
#include "Zendrik.Scripts/Session/Sdks/NotificationSdks.h"
#include "Zendrik.Scripts/Session/Sdks/SocialLoginSdk.h"
#include "Zendrik.Scripts/Session/Sdks/SupportChatSdk.h"
#include "Zendrik.Scripts/Session/Sdks/SystemLinks.h"

// The game uses outside services, such as a social network, through interfaces, such as ISocialLoginSdk. The classes in
// this file take the place of these services. So the game can be played and tested on one machine, without accounts
// anywhere, and nothing is sent.
//
// Most classes note the calls that they get in a journal, and answer at once. Tests can change the answers by the
// public members.
//
// To use a real service, write a class for its SDK, and a ServiceGroup that takes the place of the stand-in's row in
// Start/Installers/. The group adds your class, or the stand-in if StaticOptions::Clocks is set: then a test or the bot
// is playing, and must not order or report anything at the real service. These are the rules for your class:
// - The game calls it on the main thread, and needs the answers there.
// - Answer each call once, even if the player leaves a form without a choice.
// - Throw no errors, unless the interface says so. A failure is an answer, too.
// - Keep an OpenForm (AnswerOf.h) while the service shows a form within the game or on another device.
// - The game may be loaded again before it has an answer, and then ask once more. Each time, it also starts the
//   services anew, perhaps for another player.
//
// The local server knows only the stand-ins. It recognises a user of a social network by the token alone, but a real
// network renews its tokens: see IdentityOf in LocalServer/AccountService.cpp.
namespace Zendrik::Game {

struct AppClientInfo;

// The list of the latest calls that the classes below have got from the game, such as
// "analytics: start_session {language_code=en}". Secret keys and tokens are left out.
class SdkJournal {
 public:
  // If true, each call is also written to the log. `zendrik --watch-sdks` sets this.
  static inline bool IsShown = false;

  std::deque<std::string> Calls;

  // Shows a simple screen in place of one that an outside service would show, such as "support" for the support's chat.
  // Completes when the player has closed the screen.
  std::function<Framework::Awaiter<>(std::string_view name)> Screen;

  void Write(std::string call);
  Framework::Awaiter<> ShowScreen(std::string_view name) const { return Screen ? Screen(name) : Framework::ToAsync(); }
};

// By default, the law doesn't require the player's consent.
class LocalConsentSdk final : public IConsentSdk {
 public:
  explicit LocalConsentSdk(SdkJournal& journal) : _journal(journal) {}

  TextMap Stored{{"IABTCF_gdprApplies", "0"}};  // the player's answers
  bool IsReadable = true;                       // if false, StoredValue throws an error
  Failure UpdateFailure, FormFailure;           // why the answers can't be updated, or a form can't be shown

  Framework::Awaiter<Failure> UpdateConsentInformation() override;
  Framework::Awaiter<Failure> ShowConsentFormIfRequired() override;
  Framework::Awaiter<Failure> ShowPrivacyOptionsForm() override;
  std::optional<std::string> StoredValue(const std::string& key) override;

 private:
  SdkJournal& _journal;
};

class LocalCrashReporter final : public ICrashReporterSdk {
 public:
  explicit LocalCrashReporter(SdkJournal& journal) : _journal(journal) {}

  std::optional<std::string> MissingDependency;  // what CheckAndFixDependencies returns
  bool IsCollecting = false;                     // if false, exceptions aren't reported
  std::deque<std::string> Lines;                 // the latest lines of the log

  Framework::Awaiter<std::optional<std::string>> CheckAndFixDependencies() override;
  void Start() override;
  void SetCollectionEnabled(bool isEnabled) override;
  Framework::Awaiter<std::string> GetAppInstanceId() override;
  void SetCustomKey(const std::string& key, const std::string& value) override;
  void SetUserId(const std::string& id) override;
  void Log(const std::string& line) override;
  void RecordException(const std::exception_ptr& exception) override;

 private:
  SdkJournal& _journal;
};

class LocalAnalyticsSdk final : public IAnalyticsSdk {
 public:
  explicit LocalAnalyticsSdk(SdkJournal& journal) : _journal(journal) {}

  void Initialize(const std::string& appKey, const std::string& userId, const std::string& appVersion) override;
  void SetCurrentLevel(std::int32_t level) override;
  void CustomEvent(const std::string& name, const SdkParameters& parameters) override;
  void RealCurrencyPayment(const std::string& orderId, float price, const std::string& product,
                           const std::string& currency) override;

 private:
  SdkJournal& _journal;
};

// Makes the links by which players invite others. To follow such a link, start the game by `zendrik --link LINK`.
class LocalAttributionSdk final : public IAttributionSdk {
 public:
  explicit LocalAttributionSdk(SdkJournal& journal) : _journal(journal) {}

  bool IsUnreachable = false;  // if true, no links can be made

  void EnableTcfDataCollection() override;
  void Initialize(const std::string& devKey, const std::string& appId) override;
  void ObserveStoreTransactions() override;
  void SetDebug(bool isDebug) override;
  void SetCustomerUserId(const std::string& id) override;
  void SetAdditionalData(const TextMap& data) override;
  void Start() override;
  void SendEvent(const std::string& name, const TextMap& values) override;
  void Log(const std::string& callback, const std::string& text) override;
  void SetInviteTemplate(const std::string& id) override;
  Framework::Awaiter<Link> GenerateUserInviteLink(const LinkParameters& parameters) override;

 private:
  SdkJournal& _journal;
};

// LogIn asks for no name or password. On the same device, the player always gets the same account.
class LocalSocialLoginSdk final : public ISocialLoginSdk {
 public:
  LocalSocialLoginSdk(SdkJournal& journal, const AppClientInfo& info) : _journal(journal), _info(info) {}

  bool IsRefused = false;                       // if true, LogIn fails, as if the player had cancelled it
  bool HasNativeShareDialog = true;             // if false, ShareLink fails in the mode Native
  std::int64_t TokenLifetime = 24 * 3'600'000;  // for how many milliseconds a log-in is valid
  // The answer about the player's picture. By default, the player has none.
  std::string Picture = R"({"data": {"url": "", "is_silhouette": true}})";

  Framework::Awaiter<> Initialize() override;
  std::string AppId() const override { return "local"; }
  std::optional<SocialAccessToken> CurrentAccessToken() override;
  Framework::Awaiter<LogInResult> LogIn(const std::vector<std::string>& readPermissions) override;
  void LogOut() override;
  Framework::Awaiter<GraphResult> Get(const std::string& graphPath) override;
  Framework::Awaiter<ShareResult> ShareLink(const std::string& link, ShareDialogMode mode) override;

 private:
  SdkJournal& _journal;
  const AppClientInfo& _info;
};

// Shows a simple screen instead of the support's chat.
class LocalSupportChatSdk final : public ISupportChatSdk {
 public:
  explicit LocalSupportChatSdk(SdkJournal& journal) : _journal(journal) {}

  std::string PushToken;  // the address by which the support could send messages to this device

  void Install(const std::string& appId, const std::string& domain, const TextMap& options) override;
  void Login(const TextMap& user) override;
  void SetLanguage(const std::string& code) override;
  void ShowFaqs(const SupportScreenConfig& config) override;
  void ShowConversation(const SupportScreenConfig& config) override;
  void RegisterPushToken(const std::string& token) override;
  void HandlePush(const TextMap& message) override;

 private:
  SdkJournal& _journal;
};

// No messages come, but the device has a token, the address for such messages.
class LocalPushSdk final : public IPushSdk {
 public:
  explicit LocalPushSdk(const AppClientInfo& info) : _info(info) {}

  void RequestToken() override;

 private:
  const AppClientInfo& _info;
};

// Keeps the notifications, and never shows them.
class LocalNotificationCenter final : public INotificationCenter {
 public:
  explicit LocalNotificationCenter(SdkJournal& journal) : _journal(journal) {}

  std::optional<bool> Permission = true;  // the player's answer to RequestPermission; empty if there is none yet
  std::vector<DeviceNotificationChannel> Channels;
  std::vector<DeviceNotification> Scheduled;

  void Initialize(const std::string& defaultChannelId) override;
  void RequestPermission() override;
  std::optional<bool> IsPermitted() const override { return Permission; }
  bool HasChannel(const std::string& id) const override;
  void RegisterChannel(const DeviceNotificationChannel& channel) override;
  void Schedule(const DeviceNotification& notification) override;
  void CancelAllScheduled() override;
  void ClearBadge() override;

 private:
  SdkJournal& _journal;
};

// The link that opens the game comes from the command line, and what the player shares is copied to the clipboard.
class LocalSystemLinks final : public ISystemLinks {
 public:
  explicit LocalSystemLinks(SdkJournal& journal) : _journal(journal) {}

  std::string LaunchLink() const override;
  void ShareText(const std::string& text) override;
  bool TrySendText(const std::string&, const std::string&) override { return false; }

 private:
  SdkJournal& _journal;
};

}  // namespace Zendrik::Game
