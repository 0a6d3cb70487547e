/*
 * Opens the two windows that announce the next heist and fills them in. Either ShowHeist shows the
 * window with its target straight away, then starts a task that adds the loot. For a mega heist,
 * that task first awaits the event's view to learn which counters to show, and StateTick keeps the
 * countdown current.
 */
#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistPopUps.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistTarget.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {
const Services<HeistPopUpWindowViewModel, MegaHeistPopUpWindowViewModel> services;
}  // namespace

void HeistPopUpWindowModel::DeclareFields(Framework::Fields<HeistPopUpWindowModel> fields) {
  using Self = HeistPopUpWindowModel;
  Members<&Self::Nickname, &Self::AvatarId, &Self::RewardAmount, &Self::RewardIcon, &Self::IsActive, &Self::Timer,
          &Self::Click>()(fields);
}

void BaseHeistPopUpViewModel::ShowTarget(const std::string& screenName) {
  Show();
  // The pattern is a translation known only at run time, so it needs fmt::runtime, and a malformed
  // placeholder throws here instead of failing the build.
  Model().Nickname.SetValue(fmt::format(fmt::runtime(Translate("storage_of")), HeistTargetName(_user)));
  Model().AvatarId.SetValue(HeistTargetAvatar(_user));
  _analytics.SendScreenSwitch(screenName);
}

// A heist's reward may also contain points for a tournament, so `counters` lists those that are worth showing.
Awaiter<> BaseHeistPopUpViewModel::SetReward(const Shared::Reward& reward, std::vector<std::string> counters) {
  // `counters` is a copy that lives as long as the coroutine, but `reward` is a reference and must
  // outlive the loading of the icons.
  for (const Shared::CounterReward* loot : Shared::GetOfType<Shared::CounterReward>(reward)) {
    const bool isVisible = std::ranges::count(counters, loot->Counter) > 0;
    if (!isVisible) continue;

    // The window has room for only one amount. If the reward has several that are worth showing, it shows the last one.
    Model().RewardAmount.SetValue(NumberFormatter::AsLargeReward(PlainHeistAmount(_user, *loot)));
    Model().RewardIcon.SetValue(co_await LoadCounterIcon(loot->Counter));
  }
}

void HeistPopUpWindowViewModel::ShowHeist(const Shared::Reward& reward) {
  ShowTarget("heist_event_popup");
  StartTask(SetReward(reward, {"supply"}));
}

void MegaHeistPopUpWindowViewModel::ShowHeist(const Shared::Reward& reward, MegaHeistEventModel& event) {
  // SetVisibleReward reads `_event`, so it has to be set before that task starts.
  _event = &event;
  ShowTarget(event.Id());
  Model().Timer.SetValue(event.GetRemainingTime());
  StartTask(SetVisibleReward(reward));
}

Awaiter<> MegaHeistPopUpWindowViewModel::SetVisibleReward(const Shared::Reward& reward) {
  // `view` is never null: without a matching view, LoadEventView returns a default-constructed
  // one.
  const auto* const view = co_await LoadEventView<MegaHeistEventView>(_event->Id());
  co_await SetReward(reward, view->VisibleCounters);
}

void MegaHeistPopUpWindowViewModel::StateTick() {
  // `_event` is null until the first ShowHeist and keeps its value after closing, so IsShowed is
  // checked too.
  if (IsShowed() && _event) Model().Timer.SetValue(_event->GetRemainingTime());
}

}  // namespace Zendrik::Game
