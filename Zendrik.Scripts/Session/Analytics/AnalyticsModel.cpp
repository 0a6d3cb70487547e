/*
 * Turns events of the game into records and hands them to the collector, and on phones some of
 * them to outside SDKs. A typical event fills in a few fields and goes through Send, which adds
 * the player's figures and identity and wraps the record as a request. Payments, session starts
 * and performance have record types of their own and fill in these common fields themselves.
 * Trophy road and attribution events bypass the collector. The model keeps no state besides
 * references, so a report shows the values at the moment of the call.
 */
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

#include <algorithm>
#include <cmath>

#include "Engine/Application/Application.h"
#include "Engine/Application/Device.h"
#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Framework/Analytics/Analytics.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Local.Network/SignIn/SocialType.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Purchases/OfferDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleRequirement.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Common/Texts/Casing.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsRecords.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Sdks/AnalyticsSdk.h"
#include "Zendrik.Scripts/Session/Sdks/AttributionSdk.h"
#include "Zendrik.Scripts/Session/Sdks/CrashReporterSdk.h"

namespace Zendrik::Game {
namespace {

// Wraps one of the records in AnalyticsRecords.h, so that the analytics library can write it as a row.
template <class TRecord>
class RecordRequest final : public Framework::IAnalyticsRequest {
 public:
  // The record's type is deduced from the argument, so callers write RecordRequest(data) without
  // naming it.
  explicit RecordRequest(TRecord record) : _record(std::move(record)) {}

  // The view is made from the record's own tag, so don't keep it longer than the request.
  std::string_view Tag() const override { return _record.Tag; }
  void Write(Framework::Csv& csv) const override { _record.Write(csv); }

 private:
  // Held by value, so that the request doesn't depend on the caller's locals.
  const TRecord _record;
};

// The schedule says when the offer can be bought.
const std::string* ScheduleOf(const Shared::OfferDescription& offer) {
  // Null means "no schedule" in two cases: the offer has no requirement, or it has one of another
  // kind. SendOffer accepts both. A pointer that isn't null leads into the requirement, so use it
  // only while the offer exists.
  if (!offer.Requirement) return nullptr;
  const auto* const requirement = Shared::TryGet<Shared::ScheduleRequirement>(*offer.Requirement);
  return requirement ? &requirement->Schedule : nullptr;
}

// These words end up in the reports, so changing one splits the figures into old and new. The
// switch has no default, which lets a compiler warn when a new source is missing here.
const char* ToAnalyticString(OfferOpenSource source) {
  switch (source) {
    case OfferOpenSource::MainScreen:
      return "mainscreen";
    case OfferOpenSource::Popup:
      return "popup";
    case OfferOpenSource::Unknown:
      break;
  }
  return "unknown";
}

const Engine::Services<AnalyticsModel> services;

}  // namespace

// `progressMax` is the whole way to the next boss, in steps.
int AnalyticsHelper::GetPathProgress(int tilesPassed, int progressMax) {
  // This must be settled before the division: 0 / 0 would be NaN, which passes through the clamp
  // and has no defined value as an int.
  const bool hasNoLength = progressMax == 0;  // then the first step already completes the way
  if (hasNoLength) return tilesPassed > 0 ? 100 : 0;
  // The casts keep the fraction, which dividing two ints would drop. The clamp limits the result
  // to 0 to 100: 12 of 10 tiles still count as 100.
  const double share = std::clamp(static_cast<float>(tilesPassed) / static_cast<float>(progressMax), 0.f, 1.f);

  // The result can be 1 too low, because the cast doesn't round: 0.29 * 100 is computed as 28.999..., which becomes 28.
  // It stays like this, so that all reports count in the same way. The number isn't used for anything else.
  const double roundedShare = std::nearbyint(share * 100) / 100;
  // Halves go to the even neighbour in the default rounding mode: 1 of 8 tiles is 12.5 and gives
  // 12, while 3 of 8 is 37.5 and gives 38.
  return static_cast<int>(roundedShare * 100);
}

// The path is optional, so the pointer is tested before its id is read. SendOffer relies on this,
// as offers can be reported without a path.
std::string AnalyticsHelper::CurrentPathId(const Shared::IUser& user) {
  const Shared::PathDescription* path = user.CurrentPath().PathData.Value();
  return path ? path->Id() : "";
}

std::string AnalyticsHelper::CurrentBuilderId(const Shared::IUser& user) {
  const Shared::BuilderDescription* builder = user.CurrentBuilder().Value();
  return builder ? builder->Id() : "";
}

// Only references are kept, so all six objects must outlive the model.
AnalyticsModel::AnalyticsModel(const AppClientInfo& info, Shared::IUser& user, Framework::Analytics& collector,
                               IAnalyticsSdk& analyticsSdk, IAttributionSdk& attribution,
                               const ICrashReporterSdk& crashReporter)
    : _info(info),
      _user(user),
      _collector(collector),
      _analyticsSdk(analyticsSdk),
      _attribution(attribution),
      _crashReporter(crashReporter) {}

// The public id as decimal text. The records, the SDK events and the attribution ids all use this
// form, so they can be matched with each other.
std::string AnalyticsModel::UserId() const {
  return std::to_string(_user.PublicId().Value());
}

std::int64_t AnalyticsModel::Power() const {
  return _user.GetStat("power").GetAmount();
}

// Overwrites these three fields, whatever the caller has put there. SendAuthCompleted uses it
// alone; other events get it as the last step of WithFigures.
AnalyticsData AnalyticsModel::WithIdentity(AnalyticsData data) const {
  data.Platform = _info.PlatformName();
  data.User = UserId();
  data.Language = _info.LanguageCode;
  return data;
}

// Fills in the figures and then the identity, so its callers need only the fields that are special
// to their event. Anything they set for level, energy or supply is lost.
AnalyticsData AnalyticsModel::WithFigures(AnalyticsData data) const {
  data.Level = Power();  // the player's power is reported as the level
  data.Energy = _user.GetCounter("energy").Amount();
  data.Supply = _user.GetCounter("supply").Amount();
  return WithIdentity(std::move(data));
}

// The usual way out for an event. It reaches the collector only; whatever an SDK should get too
// must be sent separately, as SendPerformance does.
void AnalyticsModel::Send(AnalyticsData data) {
  _collector.Send(RecordRequest(WithFigures(std::move(data))));
}

void AnalyticsModel::SendScreenSwitch(const std::string& tabId) {
  // The log keeps the id as it is; only the report uses the snake case form.
  Engine::Logger::Log("Switch screen to " + tabId);
  Send({.Category = "screen", .Action = "switch", .Label = CamelToSnakeCase(tabId)});
}

void AnalyticsModel::SendPathStay() {
  SendJourney("stay");
}

void AnalyticsModel::SendPathLeave() {
  SendJourney("leave");
}

// When a new location opens, the player can go there ("leave") or stay. Reports this `action`, and how far they have
// come.
void AnalyticsModel::SendJourney(const char* action) {
  // The path is read here without the null test that CurrentPathId makes, so this is meant for a
  // player who is on a path.
  const Shared::CurrentPathData& current = _user.CurrentPath();
  const int tilesPassed = current.GraphData.TilesPassedProgressData.Value();
  // The length belongs to the template from which the path was made, not to the path itself, so it
  // is looked up in the metadata.
  const int progressMax = _user.Metadata().PathTemplates.Get(current.Path().Template).ProgressMax;
  // With 10 tiles passed and a ProgressMax of 40, the value reported is 25.
  const int progress = AnalyticsHelper::GetPathProgress(tilesPassed, progressMax);
  Send({.Category = "journey", .Action = action, .Info = current.Path().Id(), .Value = progress});
}

void AnalyticsModel::SendTutorialSkinChange() {
  Send({.Category = "tutorial", .Action = "skin", .Label = "change"});
}

// The player has got energy from one of the people in the base.
void AnalyticsModel::SendShelterGetNpcBubble(const std::string& builderId, std::int64_t amount) {
  // The amount gained goes into Prize. The Energy column is filled in by WithFigures and holds the
  // player's whole stock.
  Send({.Category = "shelter", .Action = "energy_get", .Label = builderId, .Prize = amount});
}

// Somebody has said something that belongs to a story line.
void AnalyticsModel::SendShelterStoryLineBubbleShow(const std::string& bubbleId) {
  // The label is the current builder, and is empty if there is none. The story's bubble goes into
  // the sublabel.
  Send({.Category = "shelter",
        .Action = "story",
        .Label = AnalyticsHelper::CurrentBuilderId(_user),
        .SubLabel = bubbleId});
}

// Clicks on a locked tournament are reported too; the sublabel tells them apart.
void AnalyticsModel::SendTournamentOpenClick(const std::string& tournamentId, bool isLocked) {
  Send({.Category = "tournament",
        .Action = "open_click",
        .Label = tournamentId,
        .SubLabel = isLocked ? "locked" : "available"});
}

void AnalyticsModel::SendDeeplinkGenerate() {
  // The configuration must have an entry for InviteFriend, as at() doesn't add a missing one.
  const DeepLinkConfig& link = _info.Attribution.InvitationsConfig.DeepLinks.at(InvitationType::InviteFriend);
  Send({.Category = "friends", .Action = "deeplink", .Label = "generate", .Info = link.Campaign});
}

void AnalyticsModel::SendDeeplinkCopyToClipboard() {
  // In the reports this event is found under "share", not under a word for copying.
  Send({.Category = "friends", .Action = "deeplink", .Label = "share"});
}

void AnalyticsModel::SendChatOpen() {
  Send({.Category = "chat", .Action = "open"});
}

void AnalyticsModel::SendChatMessage() {
  Send({.Category = "chat", .Action = "message"});
}

// The trophy road has goals for the player's power. `rewardId` is empty if the power has changed without reaching one.
void AnalyticsModel::SendTrophyRoadAnalytics(const std::string& rewardId) {
  if (!_info.IsMobile()) return;  // this event goes only to the analytics SDK, which exists only on phones

  // WithFigures is called directly, because Send would also pass the event to the collector.
  const AnalyticsData data = WithFigures({.Category = "trophy_road", .Action = "get", .Label = rewardId});
  // A power of 3,000,000,000 is sent as 2,147,483,647. Without the limit, the cast below would
  // turn it into a negative number.
  const std::int64_t level = std::min<std::int64_t>(data.Level, INT32_MAX);  // the SDK takes no higher one
  _analyticsSdk.SetCurrentLevel(static_cast<std::int32_t>(level));
  // The category serves as the name of the event, so it isn't repeated among the values. The level
  // in here is the full power, without the limit above.
  _analyticsSdk.CustomEvent(data.Category, {{"action", data.Action},
                                            {"label", data.Label},
                                            {"subLabel", data.SubLabel},
                                            {"info", data.Info},
                                            {"value", data.Value},
                                            {"prize", data.Prize},
                                            {"bet", data.Bet},
                                            {"level", data.Level},
                                            {"energy", data.Energy},
                                            {"supply", data.Supply},
                                            {"platform", data.Platform},
                                            {"user", data.User},
                                            {"language", data.Language}});
}

void AnalyticsModel::SendShopOpen() {
  Send({.Category = "shop", .Action = "open"});
}

void AnalyticsModel::SendShopClose() {
  Send({.Category = "shop", .Action = "close"});
}

// Here "click_buy" is the action and the label names the offer. SendOfferBuy uses the same word as
// a label, under the action "offer", so the two don't mix in the reports.
void AnalyticsModel::SendClickBuy(const Shared::OfferDescription& offer) {
  Send({.Category = "shop", .Action = "click_buy", .Label = offer.Id()});
}

void AnalyticsModel::SendClickGift() {
  Send({.Category = "shop", .Action = "click_free"});
}

// A single offer has its schedule inside its requirement, if at all, so the pointer passed on may
// be null.
void AnalyticsModel::SendOfferSee(const Shared::OfferDescription& offer, OfferOpenSource from) {
  SendOffer("click_see", from, ScheduleOf(offer));
}

// A collection has a schedule field of its own, so its pointer is never null.
void AnalyticsModel::SendOfferSee(const Shared::OfferCollectionDescription& offer, OfferOpenSource from) {
  SendOffer("click_see", from, &offer.Schedule);
}

void AnalyticsModel::SendOfferBuy(const Shared::OfferDescription& offer, OfferOpenSource from) {
  SendOffer("click_buy", from, ScheduleOf(offer));
}

void AnalyticsModel::SendOfferBuy(const Shared::OfferCollectionDescription& offer, OfferOpenSource from) {
  SendOffer("click_buy", from, &offer.Schedule);
}

// `click` is "click_see" or "click_buy". Offers without a schedule have no fixed end, which is reported as a remaining
// time of 0.
void AnalyticsModel::SendOffer(const char* click, OfferOpenSource from, const std::string* schedule) {
  // Read once, so that the state of the schedule and the time left refer to the same moment.
  const std::int64_t now = _user.Time().Now();
  std::int64_t remaining = 0;
  if (schedule) {
    // The offer holds only the schedule's id. The schedule itself comes from the metadata and is
    // calculated for this player, and the range found tells how much time is left.
    remaining = _user.Metadata().Schedules.Get(*schedule).Calculate(_user, now).RangeState.GetRemainingTime(now);
  }
  // The label tells seeing from buying, and the sublabel is the player's current path. The offer's
  // own id isn't part of this event.
  Send({.Category = "shop",
        .Action = "offer",
        .Label = click,
        .SubLabel = AnalyticsHelper::CurrentPathId(_user),
        .Info = ToAnalyticString(from),
        .Value = remaining});
}

void AnalyticsModel::SendRealPaymentAnalytics(const std::string& paymentId, float inAppPrice,
                                              const std::string& inAppName, const std::string& isoCode) {
  // This record doesn't pass through WithIdentity. Its language comes from the player's stored
  // data instead of AppClientInfo, and is empty if none is stored.
  _collector.Send(RecordRequest(PaymentAnalyticsData{.UserId = UserId(),
                                                     .Platform = _info.PlatformName(),
                                                     .Language = _user.ReadOnly().Language.Value().value_or(""),
                                                     .Price = inAppPrice,
                                                     .CurrencyCode = isoCode,
                                                     .Level = Power(),  // the player's power is reported as the level
                                                     .ProductId = inAppName,
                                                     .OrderId = paymentId}));
  // The collector has already got the payment on all platforms; only this second report is limited
  // to phones.
  if (_info.IsMobile()) _analyticsSdk.RealCurrencyPayment(paymentId, inAppPrice, inAppName, isoCode);
}

// At the start of a session.
void AnalyticsModel::SendInitAnalytics() {
  const Shared::ReadOnlyData& state = _user.ReadOnly();
  // The statistic may be missing, which gives a null pointer. The creation time is then reported
  // as 0.
  const auto* created = state.Statistics.TryGetValue(Shared::UserStatisticDescription::Enum().CreatedTime);
  const Engine::DeviceInfo& device = Engine::DeviceInfo::Current();
  // Unlike the events that go through Send, this record has no language, but it describes the
  // device and the player's first version.
  _collector.Send(RecordRequest(InitAnalyticsData{.UserId = UserId(),
                                                  .Platform = _info.PlatformName(),
                                                  .Level = Power(),  // the player's power is reported as the level
                                                  .Energy = _user.GetCounter("energy").Amount(),
                                                  .Supply = _user.GetCounter("supply").Amount(),
                                                  .OSVersion = device.System,
                                                  .CreatedTs = created ? created->Value() : 0,
                                                  .FirstVersion = state.FirstVersion.Value().value_or(""),
                                                  .DeviceDigest = _info.DeviceDigest(),
                                                  .Device = device.Model}));
}

void AnalyticsModel::SendAuthCompleted(Network::SocialType type) {
  // Only the identity is added. Level, energy and supply keep the defaults of AnalyticsData, so
  // don't read them as the player's real figures in a login event.
  _collector.Send(RecordRequest(WithIdentity({.Category = "login", .Action = std::string(Network::IdOf(type))})));
}

// The collector has no columns for these values, so they are written into columns with other names, such as `Prize`.
void AnalyticsModel::SendPingInfo(const PingStatisticInfo& info) {
  // Percentiles of 40 and 120 arrive as a Value of 40 and a Prize of 120. The tag is set here, and
  // RecordRequest::Tag passes it on; most events leave it at its default.
  Send({.Tag = "internal",
        .Category = "ping",
        .Action = info.RoomType,
        .Label = info.Host,
        .Value = info.Percentile50,
        .Prize = info.Percentile90});
}

void AnalyticsModel::SendPushState(bool state) {
  Send({.Category = "push", .Action = state ? "on" : "off"});
}

void AnalyticsModel::SendTestRequest() {
  // Carries the player's figures and identity like other events, so it tries the whole way through
  // Send.
  Send({.Tag = "internal", .Category = "test", .Action = "test_client"});
}

// `isFromBench` is true if a measurement has changed the quality that was preset for the device.
void AnalyticsModel::SendFpsStartAnalytics(QualityTier tier, bool isFromBench) {
  // Nothing has been measured for this event, so the location, the average and the percentiles
  // keep their defaults.
  SendPerformance({.Category = "fps_start",
                   .Graphics = std::string(Framework::EnumName(tier)),
                   .Preset = isFromBench ? "bench" : "preset"});
}

void AnalyticsModel::SendFpsAnalytics(const std::string& locationId, QualityTier qualityTier, std::int64_t avgFps,
                                      int percentile10, int percentile50, int percentile90) {
  // The counterpart of "fps_start" with the measured numbers. Preset keeps its default here, as
  // only the start event tells where the quality came from.
  SendPerformance({.Category = "fps",
                   .Graphics = std::string(Framework::EnumName(qualityTier)),
                   .LocationId = locationId,
                   .AvgFps = avgFps,
                   .Percentile10 = percentile10,
                   .Percentile50 = percentile50,
                   .Percentile90 = percentile90});
}

// Adds what both performance events share: the player, the device and the focus. The fields set by
// the two callers are left alone.
void AnalyticsModel::SendPerformance(PerformanceAnalyticsData data) {
  const Engine::DeviceInfo& device = Engine::DeviceInfo::Current();
  data.UserId = UserId();
  data.Platform = _info.PlatformName();
  data.GpuName = device.GraphicsDevice;
  data.GpuVendor = device.GraphicsVendor;
  // The memory is sent as text in whole megabytes, for example "4096".
  data.Ram = std::to_string(device.MemoryMegabytes);
  data.OsVersion = device.System;
  data.Device = device.Model;
  // Read at the moment of sending, not while the frames were measured.
  data.Focus = Engine::Application::Current().HasFocus() ? "true" : "false";
  // The record is copied here, not moved, because the SDK event below still reads its fields.
  _collector.Send(RecordRequest(data));

  if (!_info.IsMobile()) return;  // the analytics SDK exists only on phones
  // The keys are the names under which the SDK receives the values. A new field of the record must
  // be added here as well, or only the collector gets it.
  _analyticsSdk.CustomEvent(data.Category, {{"user_id", data.UserId},
                                            {"platform", data.Platform},
                                            {"gpu_name", data.GpuName},
                                            {"gpu_vendor", data.GpuVendor},
                                            {"ram", data.Ram},
                                            {"os_version", data.OsVersion},
                                            {"device", data.Device},
                                            {"graphics", data.Graphics},
                                            {"location_id", data.LocationId},
                                            {"preset", data.Preset},
                                            {"avg_fps", data.AvgFps},
                                            {"percentile_10", data.Percentile10},
                                            {"percentile_50", data.Percentile50},
                                            {"percentile_90", data.Percentile90},
                                            {"focus", data.Focus}});
}

TextMap AnalyticsModel::AttributionIds() const {
  TextMap ids{{"devtodev_id", UserId()}};
  // Without a running crash reporter the key is left out altogether, not sent as an empty text.
  if (_crashReporter.IsRunning()) ids["app_instance_id"] = _info.AnalyticsAppInstanceId;
  return ids;
}

// The attribution service finds out how players have come to the game.
void AnalyticsModel::SendAttributionEvent(const std::string& eventName, const TextMap& values) {
  if (!_info.IsMobile()) return;  // the service exists only on phones

  // The level is added to a copy, so other callers of AttributionIds get the ids alone.
  TextMap data = AttributionIds();
  data["user_level"] = std::to_string(Power());  // the player's power is reported as the level
  // Set before the event is sent, so that the ids and the level are in place when it goes out.
  // They are renewed for each event, because the power changes during a session.
  _attribution.SetAdditionalData(data);

  _attribution.SendEvent(eventName, values);
  // This says only that the event was handed to the SDK, not that it has arrived.
  Engine::Logger::Log("Attribution event sent: " + eventName, "client");
}

}  // namespace Zendrik::Game
