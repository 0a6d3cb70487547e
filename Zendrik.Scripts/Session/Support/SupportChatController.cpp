#include <algorithm>

#include "Engine/Log/Logger.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Network/SignIn/SocialService.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/Support/SupportChatModel.h"

namespace Zendrik::Game {

// Starts the SDK of the support, and carries out the requests that features make by the SupportChatModel.
class SupportChatController final : public IStartable, public IDisposable {
 public:
  SupportChatController(SupportChatModel& model, ISupportChatSdk& sdk, Shared::IUser& user,
                        Network::ISocialServiceModel& social, const AppClientInfo& info)
      : _model(model), _sdk(sdk), _user(user), _social(social), _info(info) {}

  void Start() override {
    using Framework::On;
    using Self = SupportChatController;
    _requests.push_back(_model.ShowFaQsTrigger.OnCall.Listen(On<&Self::ShowFaQs>(this)));
    _requests.push_back(_model.ShowConversationTrigger.OnCall.Listen(On<&Self::ShowConversation>(this)));

    // The SDK exists only on phones.
    if (!_info.IsMobile()) return;
    constexpr const char* portrait = "1";
    _sdk.Install(_info.SupportChatAppId, _info.SupportChatDomain,
                 {{"enableInAppNotification", "true"}, {"screenOrientation", portrait}});

    // The token is the address by which the support can send messages to this device.
    _requests.push_back(_model.FCMToken.Changed.Listen(On<&Self::OnFCMTokenChanged>(this)));
    _requests.push_back(_model.MessageTrigger.OnCall.Listen(On<&ISupportChatSdk::HandlePush>(&_sdk)));
  }
  void Dispose() override { _requests.clear(); }

 private:
  void OnFCMTokenChanged(const std::string&, const std::string& token) { _sdk.RegisterPushToken(token); }

  void ShowFaQs(const SupportScreenConfig& config) {
    if (TryLogIn()) _sdk.ShowFaqs(WithPlayer(config));
  }

  void ShowConversation(const SupportScreenConfig& config) {
    if (TryLogIn()) _sdk.ShowConversation(WithPlayer(config));
  }

  // Done each time that a screen opens, because the player and the language may have changed.
  bool TryLogIn() {
    if (!_info.IsMobile()) {
      Engine::Logger::LogWarning("The support chat is not enabled", "client");
      return false;
    }
    _sdk.Login({{"userId", std::to_string(_user.PublicId().Value())}});
    _sdk.SetLanguage(Engine::Localization::CurrentLanguage().Code);
    return true;
  }

  // By the tags, the support sorts its requests.
  SupportScreenConfig WithPlayer(SupportScreenConfig config) {
    const char* const platform = _info.Platform == StorePlatform::ios ? "ios" : "android";
    TextMap& metadata = config.CustomMetadata;
    metadata["current_uid"] = std::to_string(_user.PublicId().Value());
    metadata["device_id"] = _info.DeviceDigest();
    metadata["platform"] = platform;
    metadata["nickname"] = _user.Name().Value().value_or("");
    metadata["power"] = std::to_string(_user.GetStat("power").GetAmount());
    metadata["current_builder"] = AnalyticsHelper::CurrentBuilderId(_user);

    config.Tags = {platform};
    if (CheckAuthorization()) config.Tags.emplace_back("connected");  // to a social network
    const auto* maxPayment =
        _user.ReadOnly().Statistics.TryGetValue(Shared::UserStatisticDescription::Enum().MaxPayment);
    const bool hasPaid = maxPayment && maxPayment->Value() > 0;
    if (hasPaid) config.Tags.emplace_back("payer");
    return config;
  }

  // Returns true if the player is signed in at any social network.
  bool CheckAuthorization() {
    using enum Network::SocialType;
    return std::ranges::any_of(std::array{Facebook, GooglePlay, GameCenter, OrvaneId}, [this](auto type) {
      return Network::IsValid(_social.GetAuthorization(type).Value(), DeviceNow());
    });
  }

  SupportChatModel& _model;
  ISupportChatSdk& _sdk;
  Shared::IUser& _user;
  Network::ISocialServiceModel& _social;
  const AppClientInfo& _info;
  std::vector<Framework::Subscription> _requests;
};

const Services<SupportChatModel, SupportChatController> services;

}  // namespace Zendrik::Game
