#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentTips.h"

#include <fmt/format.h>

#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/Milestones.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

namespace Zendrik::Game {
namespace {
const Services<TournamentTipsViewModel> services;
}  // namespace

void TournamentTipsModel::DeclareFields(Framework::Fields<TournamentTipsModel> fields) {
  using Self = TournamentTipsModel;
  Members<&Self::IsActive, &Self::IsCalibrating, &Self::ProgressFilling, &Self::ProgressText, &Self::RateMultiplier,
          &Self::RaidBlockedReward, &Self::RaidSuccessReward, &Self::HeistSmallRaidReward, &Self::HeistBigRaidReward,
          &Self::HeistLargeRaidReward, &Self::ScoreSprite, &Self::RewardTooltip, &Self::Close>()(fields);
}

TournamentTipsViewModel::TournamentTipsViewModel(BlurController& blur, Shared::IUser& user, UIManager& hud)
    : BlurSingletonViewModel(blur), _user(user) {
  IsJustCapture = true;  // the game stands still behind the window, but isn't blurred
  hud.Add(Views::TournamentTips, *this);
}

// The player's bet ("rate") multiplies the points. `isCalibrating` says whether the window also shows how many points
// the player needs to get into the leaderboard.
Awaiter<bool> TournamentTipsViewModel::CommonSetup(const TournamentEventView& view, bool isCalibrating) {
  Engine::Sprite* const score = co_await _spriteLoader.LoadAssetAsync(view.ScoreIcon);
  co_await CreateInstanceIfRequiredAsync();
  Model().IsCalibrating.SetValue(isCalibrating);
  Model().RaidBlockedReward.SetValue(std::to_string(view.RaidBlockedReward));
  Model().RaidSuccessReward.SetValue(std::to_string(view.RaidSuccessReward));
  Model().HeistSmallRaidReward.SetValue(std::to_string(view.HeistSmallRaidReward));
  Model().HeistBigRaidReward.SetValue(std::to_string(view.HeistBigRaidReward));
  Model().HeistLargeRaidReward.SetValue(std::to_string(view.HeistLargeRaidReward));
  Model().ScoreSprite.SetValue(score);
  Model().RateMultiplier.SetValue(fmt::format("×{}", _user.GetCounter("rate").Amount()));
  co_return HasTemplateInstance();
}

// "Calibration" is the time until the player has enough points to get into the leaderboard. The window says how many
// are missing, and explains how to earn them.
Awaiter<> TournamentTipsViewModel::ShowCalibration(const TournamentEventView& view, TournamentEventModel& event) {
  const bool isLoaded = co_await CommonSetup(view, /*isCalibrating=*/true);
  if (!isLoaded) co_return;

  // The first milestone takes the player into the leaderboard.
  const MilestoneSegment segment = GetMilestoneSegment(_user, event.Event.Milestones, /*milestone=*/0);
  Model().ProgressFilling.SetValue(segment.Share());
  Model().ProgressText.SetValue(segment.Text());
  SetUpBigRewardTooltip(*Model().RewardTooltip.Value(), _user, event.Event.Milestones);
  // Show calls this function when the window has appeared, but also if it is closed before.
  Show([this, &event] {
    // The tooltip shows the last prize, so that the player knows what they can win.
    if (IsShowed() && !event.Event.Seen.Value()) Model().RewardTooltip.Value()->TryCreateTooltip();
    event.MarkSeen();
  });
}

Awaiter<> TournamentTipsViewModel::ShowEvents(const TournamentEventView& view, TournamentEventModel& event) {
  const bool isLoaded = co_await CommonSetup(view, /*isCalibrating=*/false);
  if (isLoaded) Show([&event] { event.MarkSeen(); });
}

}  // namespace Zendrik::Game
