/*
 * Plays the part of the outside services on a machine that has none of them. A call leaves a line
 * in the shared SdkJournal where it is worth following, and its answer comes from a field, a
 * constant or a digest of the device's id, so no network is needed. Screens are opened through the
 * same journal, and some calls wait until they are closed while others go on at once. The login is
 * the one state kept in the preferences, so it outlives the run.
 */
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <ranges>

#include "Engine/Application/Application.h"
#include "Engine/Log/Log.h"
#include "Engine/Log/StackTraces.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Framework/Http/AccountMessages.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Framework/Text/Sha256.h"
#include "Orvane.Framework/Text/Url.h"
#include "Zendrik.Scripts/Common/Diagnostics/CrashReportException.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"

namespace Zendrik::Game {
namespace {

using Framework::Awaiter;
using Framework::ToAsync;

// LogIn writes this preference, CurrentAccessToken reads it, and LogOut deletes it. All three must
// use the same key, or a login would not be found again.
constexpr std::string_view ExpirationKey = "LocalSocialLogin.ExpirationTime";

void KeepLatest(std::deque<std::string>& lines, std::string line) {
  constexpr std::size_t capacity = 1000;
  if (lines.size() == capacity) lines.pop_front();
  lines.push_back(std::move(line));
}

// Gives, for example, "{level=3, user=12}".
std::string Print(const SdkParameters& parameters) {
  std::vector<std::string> pairs;
  for (const auto& [name, value] : parameters) {
    // The lambda is compiled for each type that a value can hold, so a new type in SdkParameters
    // needs a formatter of fmt.
    pairs.push_back(std::visit([&](const auto& held) { return fmt::format("{}={}", name, held); }, value));
  }
  // Doubled braces stand for literal ones, so this is a brace, the joined pairs and a brace.
  // Without parameters, the result is "{}".
  return fmt::format("{{{}}}", fmt::join(pairs, ", "));
}

std::string Print(const TextMap& values) {
  // Copies the pairs into SdkParameters, so that both kinds of tables are printed in the same
  // form.
  return Print(SdkParameters(values.begin(), values.end()));
}

std::string Print(const SupportScreenConfig& config) {
  return fmt::format("{} customMetadata={} tags=[{}]", Print(config.Options), Print(config.CustomMetadata),
                     fmt::join(config.Tags, ", "));
}

// Returns a secret text that is the same in each run on this device, but different for each purpose.
std::string DeriveFromDevice(const AppClientInfo& info, std::string_view purpose) {
  return Framework::Sha256(fmt::format("{} {}", purpose, info.DeviceId));
}

// The local account service can't ask the social network who the user is. It uses a digest of what the client sends.
std::string UserIdOf(const std::string& token) {
  const Framework::Http::AuthorizationInfo sent = Framework::Http::FacebookAuthorizationInfo{token};
  // The digest covers the whole message and not just the token, so a change in how WriteMessage
  // writes it would give the same player another user id.
  return Framework::Sha256(WriteMessage(sent));
}

// Makes the classes known to the scopes, so that an installer's table can name them. A new local
// service has to be added to this list.
const Engine::Services<SdkJournal, LocalConsentSdk, LocalCrashReporter, LocalAnalyticsSdk, LocalAttributionSdk,
                       LocalSocialLoginSdk, LocalSupportChatSdk, LocalPushSdk, LocalNotificationCenter,
                       LocalSystemLinks>
    services;

}  // namespace

void SdkJournal::Write(std::string call) {
  if (IsShown) Engine::Log::Message(call);
  // The text is moved away here, so it must be logged before. It is kept in Calls even if IsShown
  // is false.
  KeepLatest(Calls, std::move(call));
}

Awaiter<IConsentSdk::Failure> LocalConsentSdk::UpdateConsentInformation() {
  // Written before the outcome is known, so the line tells of an attempt and not of a success.
  _journal.Write("consent: update");
  return ToAsync(UpdateFailure);
}

Awaiter<IConsentSdk::Failure> LocalConsentSdk::ShowConsentFormIfRequired() {
  _journal.Write("consent: form");
  return ToAsync(FormFailure);
}

Awaiter<IConsentSdk::Failure> LocalConsentSdk::ShowPrivacyOptionsForm() {
  _journal.Write("consent: privacy options");
  // Copied before the wait, so a change of FormFailure while the screen is open doesn't alter this
  // answer. With a failure, no screen is shown.
  const Failure failure = FormFailure;
  if (!failure) co_await _journal.ShowScreen("privacy");
  co_return failure;
}

std::optional<std::string> LocalConsentSdk::StoredValue(const std::string& key) {
  if (!IsReadable) throw Framework::InvalidOperationError("The answers can't be read.");
  const auto found = Stored.find(key);
  // A question without an answer gives std::nullopt, which is not the same as a stored empty text.
  return found == Stored.end() ? std::nullopt : std::optional(found->second);
}

Awaiter<std::optional<std::string>> LocalCrashReporter::CheckAndFixDependencies() {
  return ToAsync(MissingDependency);
}

void LocalCrashReporter::Start() {
  _journal.Write("crashes: start");
}

void LocalCrashReporter::SetCollectionEnabled(bool isEnabled) {
  // RecordException checks this flag. Log doesn't, so lines are still kept while collecting is
  // off.
  IsCollecting = isEnabled;
  _journal.Write(fmt::format("crashes: collect {}", isEnabled));
}

Awaiter<std::string> LocalCrashReporter::GetAppInstanceId() {
  return ToAsync(std::string("local"));
}

void LocalCrashReporter::SetCustomKey(const std::string& key, const std::string& value) {
  _journal.Write(fmt::format("crashes: key {}={}", key, value));
}

void LocalCrashReporter::SetUserId(const std::string& id) {
  _journal.Write("crashes: user " + id);
}

void LocalCrashReporter::Log(const std::string& line) {
  if (SdkJournal::IsShown) Engine::Log::Message("crashes: log " + line);
  // Log lines have a list of their own, so that a flood of them can't push the calls of the
  // services out of the journal.
  KeepLatest(Lines, line);
}

void LocalCrashReporter::RecordException(const std::exception_ptr& exception) {
  // The null check must come before the rethrow below, since std::rethrow_exception has undefined
  // behaviour for a null pointer.
  if (!IsCollecting || !exception) return;
  std::string stack = Engine::StackOf(exception);

  // A CrashReportException brings a stack of its own.
  try {
    // Throwing the exception again is the way to learn its type. Any other type ends in the empty
    // handler, which keeps the stack found above and lets nothing escape to the caller.
    std::rethrow_exception(exception);
  } catch (const CrashReportException& error) {
    stack = error.StackTrace();
  } catch (...) {
  }
  _journal.Write(fmt::format("crashes: report {}\n{}", Framework::Describe(exception), stack));
}

// The first parameter, the app key, is left unnamed and stays out of the journal.
void LocalAnalyticsSdk::Initialize(const std::string&, const std::string& userId, const std::string& appVersion) {
  _journal.Write(fmt::format("analytics: initialize user {} version {}", userId, appVersion));
}

void LocalAnalyticsSdk::SetCurrentLevel(std::int32_t level) {
  _journal.Write(fmt::format("analytics: level {}", level));
}

void LocalAnalyticsSdk::CustomEvent(const std::string& name, const SdkParameters& parameters) {
  _journal.Write(fmt::format("analytics: {} {}", name, Print(parameters)));
}

void LocalAnalyticsSdk::RealCurrencyPayment(const std::string& orderId, float price, const std::string& product,
                                            const std::string& currency) {
  _journal.Write(fmt::format("analytics: payment {} of {} {} for {}", orderId, price, currency, product));
}

void LocalAttributionSdk::EnableTcfDataCollection() {
  _journal.Write("attribution: collect consent");
}

void LocalAttributionSdk::Initialize(const std::string&, const std::string& appId) {
  _journal.Write("attribution: initialize " + appId);
}

void LocalAttributionSdk::ObserveStoreTransactions() {
  _journal.Write("attribution: observe store");
}

void LocalAttributionSdk::SetDebug(bool isDebug) {
  _journal.Write(fmt::format("attribution: debug {}", isDebug));
}

void LocalAttributionSdk::SetCustomerUserId(const std::string& id) {
  _journal.Write("attribution: user " + id);
}

void LocalAttributionSdk::SetAdditionalData(const TextMap& data) {
  _journal.Write("attribution: data " + Print(data));
}

// Says of every player that they have come by themselves ("organic"), and not by an advertisement.
void LocalAttributionSdk::Start() {
  _journal.Write("attribution: start");
  // Raised within Start, so whoever wants this answer has to subscribe before calling it.
  ConversionDataReceived.Raise(R"({"af_status": "Organic"})");
}

void LocalAttributionSdk::SendEvent(const std::string& name, const TextMap& values) {
  _journal.Write(fmt::format("attribution: {} {}", name, Print(values)));
}

// The text isn't written down: it may contain the link that has opened the game, which is secret.
void LocalAttributionSdk::Log(const std::string& callback, const std::string&) {
  _journal.Write("attribution: log " + callback);
}

void LocalAttributionSdk::SetInviteTemplate(const std::string& id) {
  _journal.Write("attribution: invitations " + id);
}

// Returns, for example, "zendrik://friend-link?id=12". The parameter "baseDeepLink" is the part before the "?".
Awaiter<IAttributionSdk::Link> LocalAttributionSdk::GenerateUserInviteLink(const LinkParameters& parameters) {
  if (IsUnreachable) return ToAsync(Link(Framework::Left("unreachable")));  // only tests set this
  // Only the names of the parameters are written, not their values.
  _journal.Write(fmt::format("attribution: invite ({})", fmt::join(std::views::keys(parameters), ", ")));

  const auto base = std::ranges::find(parameters, "baseDeepLink", &LinkParameters::value_type::first);
  // Without a base there is nothing to put before the "?", so the caller gets a Left and no link.
  if (base == parameters.end()) return ToAsync(Link(Framework::Left("no address")));

  std::vector<std::string> query;
  for (const auto& [name, value] : parameters) {
    if (name == base->first) continue;
    query.push_back(Framework::EscapeUrl(name) + "=" + Framework::EscapeUrl(value));
  }
  return ToAsync(Link(Framework::Right(fmt::format("{}?{}", base->second, fmt::join(query, "&")))));
}

Awaiter<> LocalSocialLoginSdk::Initialize() {
  _journal.Write("social: initialize");
  return ToAsync();
}

// There is no real social network, so the token is made from the id of the device.
std::optional<SocialAccessToken> LocalSocialLoginSdk::CurrentAccessToken() {
  const std::int64_t expirationTime = PlayerPrefsWrapper().GetLong(ExpirationKey);  // LogIn has stored it
  // Only 0 counts as logged out. The time isn't compared with the clock here, so a token whose
  // time has passed is still returned, together with that time.
  const bool isLoggedIn = expirationTime != 0;
  if (!isLoggedIn) return std::nullopt;

  // The purpose is part of the digest, so another text here would change the token and, through
  // UserIdOf, the user id as well.
  const std::string token = DeriveFromDevice(_info, "social token");
  return SocialAccessToken{.UserId = UserIdOf(token), .Token = token, .ExpirationTime = expirationTime};
}

Awaiter<ISocialLoginSdk::LogInResult> LocalSocialLoginSdk::LogIn(const std::vector<std::string>& readPermissions) {
  _journal.Write(fmt::format("social: log in [{}]", fmt::join(readPermissions, ", ")));
  // A refusal returns before anything is stored, so an earlier login stays as it was.
  if (IsRefused) return ToAsync(LogInResult(Framework::Left("cancelled")));
  // Must be stored before CurrentAccessToken is called below, which reads it back. If the clock
  // shows 1000 and TokenLifetime is 500, the token expires at 1500.
  PlayerPrefsWrapper().SetLong(ExpirationKey, Framework::ToInteger(DeviceNow().Get()) + TokenLifetime);
  return ToAsync(LogInResult(Framework::Right(CurrentAccessToken())));
}

void LocalSocialLoginSdk::LogOut() {
  _journal.Write("social: log out");
  // Only the time is removed. The token depends on the device alone, so the next login brings back
  // the same user.
  PlayerPrefsWrapper().DeleteKey(ExpirationKey);
}

Awaiter<ISocialLoginSdk::GraphResult> LocalSocialLoginSdk::Get(const std::string& graphPath) {
  _journal.Write("social: get " + graphPath);
  if (!CurrentAccessToken()) return ToAsync(GraphResult(Framework::Left("not logged in")));
  // Only the beginning is compared, so a path with a query after it is accepted too, and gets the
  // same Picture.
  if (!graphPath.starts_with("/me/picture")) return ToAsync(GraphResult(Framework::Left("unknown path")));
  return ToAsync(GraphResult(Framework::Right(Picture)));
}

// Copies the link to the clipboard, and shows a simple screen in place of a phone's dialog for sharing. Some phones
// have no such dialog, which tests imitate by HasNativeShareDialog.
Awaiter<ShareResult> LocalSocialLoginSdk::ShareLink(const std::string& link, ShareDialogMode mode) {
  _journal.Write(fmt::format("social: share {}", mode == ShareDialogMode::Native ? "native" : "automatic"));
  // Returns before the clipboard is changed, so the caller can still try the other mode, which
  // passes this check.
  if (mode == ShareDialogMode::Native && !HasNativeShareDialog) co_return ShareResult{.Error = "no dialog"};
  Engine::Application::Current().CopyToClipboard(link);
  co_await _journal.ShowScreen("share");  // until the player closes it
  co_return ShareResult{};
}

void LocalSupportChatSdk::Install(const std::string&, const std::string&, const TextMap& options) {
  _journal.Write("support: install " + Print(options));
}

void LocalSupportChatSdk::Login(const TextMap& user) {
  _journal.Write("support: login " + Print(user));
}

void LocalSupportChatSdk::SetLanguage(const std::string& code) {
  _journal.Write("support: language " + code);
}

void LocalSupportChatSdk::ShowFaqs(const SupportScreenConfig& config) {
  _journal.Write("support: faqs " + Print(config));
  // The caller gets nothing to wait for, so the game goes on while the screen is open.
  Forget(_journal.ShowScreen("support"));
}

void LocalSupportChatSdk::ShowConversation(const SupportScreenConfig& config) {
  _journal.Write("support: conversation " + Print(config));
  Forget(_journal.ShowScreen("support"));
}

void LocalSupportChatSdk::RegisterPushToken(const std::string& token) {
  PushToken = token;
  // The token itself is kept in PushToken, and the journal only notes that one came.
  _journal.Write("support: push token");
}

void LocalSupportChatSdk::HandlePush(const TextMap& message) {
  _journal.Write("support: push " + Print(message));
}

void LocalPushSdk::RequestToken() {
  // The token is the same at each request, and is raised within the call, so a listener has to be
  // there already.
  TokenReceived.Raise(DeriveFromDevice(_info, "push token"));
}

void LocalNotificationCenter::Initialize(const std::string& defaultChannelId) {
  _journal.Write("notifications: initialize " + defaultChannelId);
}

void LocalNotificationCenter::RequestPermission() {
  _journal.Write("notifications: ask");
}

bool LocalNotificationCenter::HasChannel(const std::string& id) const {
  return std::ranges::count(Channels, id, &DeviceNotificationChannel::Id) > 0;
}

void LocalNotificationCenter::RegisterChannel(const DeviceNotificationChannel& channel) {
  // Added without a look at the ids already there. HasChannel tells the caller beforehand whether
  // the id is taken.
  Channels.push_back(channel);
  _journal.Write(fmt::format("notifications: channel {} \"{}\"", channel.Id, channel.Name));
}

void LocalNotificationCenter::Schedule(const DeviceNotification& notification) {
  // Nothing here waits for FireTime: the notification just stays in the list until
  // CancelAllScheduled empties it.
  Scheduled.push_back(notification);
  _journal.Write(
      fmt::format("notifications: at {} \"{}\" \"{}\"", notification.FireTime, notification.Title, notification.Text));
}

void LocalNotificationCenter::CancelAllScheduled() {
  Scheduled.clear();
  _journal.Write("notifications: cancel");
}

void LocalNotificationCenter::ClearBadge() {
  _journal.Write("notifications: clear badge");
}

std::string LocalSystemLinks::LaunchLink() const {
  // The link comes from the program's options, in place of one that the system would pass on.
  return StaticOptions::DeepLink;
}

void LocalSystemLinks::ShareText(const std::string& text) {
  Engine::Application::Current().CopyToClipboard(text);
  // Unlike ShareLink, this doesn't wait for the player to close the screen.
  Forget(_journal.ShowScreen("share"));
}

}  // namespace Zendrik::Game
