#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentScreen.h"

#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Tournaments/TournamentData.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/Milestones.h"
#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentTips.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"

namespace Zendrik::Game {
namespace {
const Services<TournamentScreenViewModel> services;
}  // namespace

void TournamentScreenModel::DeclareFields(Framework::Fields<TournamentScreenModel> fields) {
  using Self = TournamentScreenModel;
  MembersAfter<TournamentListModel, &Self::IsActive, &Self::ProgressFilling, &Self::ProgressText, &Self::Header,
               &Self::Timer, &Self::MilestoneSprite, &Self::ScoreSprite, &Self::Banner, &Self::MilestoneTooltip,
               &Self::BigRewardTooltip, &Self::Close, &Self::Info>()(fields);
}

TournamentScreenViewModel::TournamentScreenViewModel(BlurController& blur, Shared::IUser& user,
                                                     TournamentTipsViewModel& tips, UIManager& hud)
    : BlurSingletonViewModel(blur), _user(user), _tips(tips) {
  hud.Add(Views::TournamentScreen, *this);
}

Awaiter<> TournamentScreenViewModel::ShowTournament(const TournamentEventView& view, TournamentEventModel& event) {
  const Ref<Engine::Sprite> milestone = co_await _spriteLoader.LoadAssetAsync(view.DefaultMilestoneIcon);
  const Ref<Engine::Sprite> score = co_await _spriteLoader.LoadAssetAsync(view.ScoreIcon);
  const Ref<Engine::Sprite> banner = co_await _spriteLoader.LoadAssetAsync(view.Banner);
  co_await CreateInstanceIfRequiredAsync();
  const bool isAlreadyOpen = IsDemandingBlur();  // as long as the screen is open, it blurs what is behind it
  const bool isOver = !event.IsActive() || !event.TournamentData();
  if (!HasTemplateInstance() || isOver || isAlreadyOpen) co_return;

  _event = &event;
  _view = &view;
  Model().MilestoneSprite.SetValue(milestone);
  Model().ScoreSprite.SetValue(score);
  Model().Banner.SetValue(banner);
  Model().Header.SetValue(Translate(view.Name));
  Model().Timer.SetValue(event.GetRemainingTime());
  ShowMilestones(event);
  _usersListController =
      std::make_unique<TournamentScreenPinnedUsersListController>(Model(), _user, *event.TournamentData());
  Forget(_usersListController->Activate(score, /*isAnimated=*/false));
  Show([this] { IntroduceIfNew(); });
}

// The tooltip shows the last prize, so that the player knows what they can win.
void TournamentScreenViewModel::IntroduceIfNew() {
  const bool isNew = !_event->Event.Seen.Value();
  if (IsShowed() && isNew) Model().BigRewardTooltip.Value()->TryCreateTooltip();
  _event->MarkSeen();
}

void TournamentScreenViewModel::ShowMilestones(const TournamentEventModel& event) {
  const MilestoneSegment segment = GetMilestoneSegment(_user, event.Event.Milestones);
  Model().ProgressFilling.SetValue(segment.Share());
  Model().ProgressText.SetValue(segment.Text());
  if (segment.Milestone) SetUpNextPrizeTooltip(segment);
  SetUpBigRewardTooltip(*Model().BigRewardTooltip.Value(), _user, event.Event.Milestones);
}

void TournamentScreenViewModel::SetUpNextPrizeTooltip(const MilestoneSegment& segment) {
  // The points count from the previous milestone. With 120 points, and milestones at 100 and 150, this is "20 / 50".
  std::int64_t points = segment.Current, needed = segment.Max;
  if (segment.IsDone) {  // the player has reached all milestones, and `segment` leads to the last one
    // Now all points count, from the beginning of the tournament: "150 / 150", not "50 / 50".
    points += segment.Begin;
    needed += segment.Begin;
  }
  TooltipInstancer& tooltip = *Model().MilestoneTooltip.Value();
  tooltip.GetActiveData<RewardBigTooltipData>()->Initialize(*segment.Milestone->CompleteReward, points, needed);
  tooltip.SetTooltipActiveStatus(true);
}

void TournamentScreenViewModel::OnInfoClick() {
  if (_event) Forget(_tips.ShowEvents(*_view, *_event));
}

void TournamentScreenViewModel::StateTick() {
  if (!IsShowed() || !_event) return;
  // The next round may begin at once, with a leaderboard of its own.
  const Shared::TournamentData* const round = _event->TournamentData();
  const bool isOver = !round || round->IsFinished.Value();
  if (_event->IsActive() && !isOver) {
    Model().Timer.SetValue(_event->GetRemainingTime());
  } else {
    Hide();
  }
}

}  // namespace Zendrik::Game
