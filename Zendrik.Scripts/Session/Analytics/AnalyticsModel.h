#pragma once

#include <cstdint>
#include <string>

#include "Zendrik.Scripts/Session/Running/Notifications.h"
#include "Zendrik.Scripts/Session/Sdks/SdkValues.h"

namespace Framework {
class Analytics;
}
namespace Network {
enum class SocialType;
}
namespace Zendrik::Shared {
class IUser;
struct OfferCollectionDescription;
struct OfferDescription;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class IAnalyticsSdk;
class IAttributionSdk;
class ICrashReporterSdk;
enum class QualityTier : std::uint8_t;
struct AnalyticsData;
struct AppClientInfo;
struct PerformanceAnalyticsData;

// MainScreen means a button at the board's edge.
enum class OfferOpenSource { Unknown, MainScreen, Popup };

// The percentiles say how many milliseconds a message takes.
struct PingStatisticInfo {
  std::string RoomType, Host;
  int Percentile50 = 0, Percentile90 = 0;
};

// Reports what happens in the game, so that its makers learn how it is played. Most events are sent together with the
// player's power, energy and supplies. They go to our own collector, unless the function says otherwise. The SDKs of
// outside services get nothing if AppClientInfo::IsMobile returns false.
class AnalyticsModel final : public IInitAnalytics {
 public:
  AnalyticsModel(const AppClientInfo& info, Shared::IUser& user, Framework::Analytics& collector,
                 IAnalyticsSdk& analyticsSdk, IAttributionSdk& attribution, const ICrashReporterSdk& crashReporter);

  // The id "PathState" is reported as "path_state".
  void SendScreenSwitch(const std::string& tabId);
  // Whether the player stays on the present path of the board, or leaves it for a new location.
  void SendPathStay();
  void SendPathLeave();
  void SendTutorialSkinChange();
  void SendShelterGetNpcBubble(const std::string& builderId, std::int64_t amount);
  void SendShelterStoryLineBubbleShow(const std::string& bubbleId);
  void SendTournamentOpenClick(const std::string& tournamentId, bool isLocked);
  void SendDeeplinkGenerate();
  void SendDeeplinkCopyToClipboard();
  void SendChatOpen();
  void SendChatMessage();
  // This event goes only to the analytics SDK.
  void SendTrophyRoadAnalytics(const std::string& rewardId);

  void SendShopOpen();
  void SendShopClose();
  void SendClickBuy(const Shared::OfferDescription& offer);
  void SendClickGift();
  void SendOfferSee(const Shared::OfferDescription& offer, OfferOpenSource from);
  void SendOfferSee(const Shared::OfferCollectionDescription& offer, OfferOpenSource from);
  void SendOfferBuy(const Shared::OfferDescription& offer, OfferOpenSource from);
  void SendOfferBuy(const Shared::OfferCollectionDescription& offer, OfferOpenSource from);

  void SendInitAnalytics() override;
  void SendAuthCompleted(Network::SocialType type);
  void SendPingInfo(const PingStatisticInfo& info);
  void SendPushState(bool state);
  void SendTestRequest();

  // The next three also report to the analytics SDK.
  void SendRealPaymentAnalytics(const std::string& paymentId, float inAppPrice, const std::string& inAppName,
                                const std::string& isoCode);
  void SendFpsStartAnalytics(QualityTier tier, bool isFromBench);
  void SendFpsAnalytics(const std::string& locationId, QualityTier qualityTier, std::int64_t avgFps, int percentile10,
                        int percentile50, int percentile90);

  // This event doesn't go to our own collector, but to the attribution service.
  void SendAttributionEvent(const std::string& eventName, const TextMap& values);
  // The attribution service needs the ids that the player has at other services, to match its own data with theirs.
  TextMap AttributionIds() const;

 private:
  std::string UserId() const;
  std::int64_t Power() const;
  AnalyticsData WithIdentity(AnalyticsData data) const;
  AnalyticsData WithFigures(AnalyticsData data) const;
  void Send(AnalyticsData data);
  void SendPerformance(PerformanceAnalyticsData data);
  void SendJourney(const char* action);
  void SendOffer(const char* click, OfferOpenSource from, const std::string* schedule);

  const AppClientInfo& _info;
  Shared::IUser& _user;
  Framework::Analytics& _collector;
  IAnalyticsSdk& _analyticsSdk;
  IAttributionSdk& _attribution;
  const ICrashReporterSdk& _crashReporter;
};

namespace AnalyticsHelper {

// Returns the percentage of the way to the next boss. It can be one too low: 29 of 100 tiles give 28.
int GetPathProgress(int tilesPassed, int progressMax);
// Both return an empty text if there is none.
std::string CurrentPathId(const Shared::IUser& user);
std::string CurrentBuilderId(const Shared::IUser& user);

}  // namespace AnalyticsHelper
}  // namespace Zendrik::Game
