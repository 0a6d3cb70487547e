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

// Where an offer's screen was opened from.
enum class OfferOpenSource { Unknown, MainScreen, Popup };

struct PingStatisticInfo {
  std::string RoomType, Host;
  int Percentile50 = 0, Percentile90 = 0;
};

// The one way to report what happens in the game; a service of the lobby. Each event goes out with the player's present
// figures, to our collector unless it says otherwise. Nothing waits, and no failure comes back. The SDKs hear nothing
// of a desktop.
class AnalyticsModel final : public IInitAnalytics {
 public:
  AnalyticsModel(const AppClientInfo& info, Shared::IUser& user, Framework::Analytics& collector,
                 IAnalyticsSdk& analyticsSdk, IAttributionSdk& attribution, const ICrashReporterSdk& crashReporter);

  // "PathState" is reported as "path_state".
  void SendScreenSwitch(const std::string& tabId);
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
  // To the analytics SDK alone.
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

  // To the analytics SDK as well.
  void SendRealPaymentAnalytics(const std::string& paymentId, float inAppPrice, const std::string& inAppName,
                                const std::string& isoCode);
  void SendFpsStartAnalytics(QualityTier tier, bool isFromBench);
  void SendFpsAnalytics(const std::string& locationId, QualityTier qualityTier, std::int64_t avgFps, int percentile10,
                        int percentile50, int percentile90);

  // To the attribution SDK alone.
  void SendAttributionEvent(const std::string& eventName, const TextMap& values);
  // By which the attribution service finds the player at the other services.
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

// From 0 to 100. The share is rounded, the percentage then cut off: 29 of 100 give 28.
int GetPathProgress(int tilesPassed, int progressMax);
// Both are empty where the player has none.
std::string CurrentPathId(const Shared::IUser& user);
std::string CurrentBuilderId(const Shared::IUser& user);

}  // namespace AnalyticsHelper
}  // namespace Zendrik::Game
