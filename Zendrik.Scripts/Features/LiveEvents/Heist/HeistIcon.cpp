#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistIcon.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Text/Localization.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistPopUps.h"
#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistTarget.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

// The reward of a heist can change these counters too, such as the player's points in a tournament. They aren't loot,
// so the icon doesn't show them.
constexpr std::string_view HeistBookkeeping[] = {"heist_availability_points", "daily_quest_tier_3_heist_1_time",
                                                 "tournament_0_points"};

}  // namespace

void HeistIconModel::DeclareFields(Framework::Fields<HeistIconModel> fields) {
  using Self = HeistIconModel;
  Members<&Self::IsActive, &Self::TimerState, &Self::IsActiveBet, &Self::Nickname, &Self::AvatarId, &Self::Title,
          &Self::Rate, &Self::RewardAmount, &Self::RewardIcon, &Self::State, &Self::MaxRateState, &Self::Timer,
          &Self::Body, &Self::Click>()(fields);
}

HeistIconViewModel::HeistIconViewModel(const ViewParent& parent, Shared::IUser& user, ClientData& clientData,
                                       RollBetService& bets, EventsPanelViewModel& panel,
                                       HeistPopUpWindowViewModel& popUp, MegaHeistPopUpWindowViewModel& megaPopUp)
    : MultipleViewModel(parent),
      _user(user),
      _bets(bets),
      _panel(panel),
      _popUp(popUp),
      _megaPopUp(megaPopUp),
      _megaHeist(dynamic_cast<MegaHeistEventModel*>(&clientData.EventsData.GetEvent(MegaHeistEventId))) {
  // The highest possible bet depends, among other things, on the energy and on whether the event below is active.
  const auto observe = [this](Framework::Replication::IData& data) {
    _observers.emplace_back(data, [this] { _needsRefresh = true; });
  };
  observe(user.ReadOnly().HeistUser.UserInfoData);
  observe(user.GetCounter("rate"));
  observe(user.GetCounter("energy"));
  observe(user.GetEvent("mini_event_high_roller").Active);
}

void HeistIconViewModel::HandleInstanceCreation() {
  FlaggedButton& button = *Model().Click.Value();
  button.Interactable.AddUniqueFlag(_panel.IconsInteractable);  // the column can block all of its icons

  Listen(Engine::Localization::LanguageChanged(), [this] { _needsRefresh = true; });
  OnClick(button.Button, [this] {
    if (!HasHeistTarget(_user)) return;  // the window couldn't say whom the player will rob
    if (_activeState == HeistIconState::Default) _popUp.ShowHeist(BestPossibleReward());
    if (_activeState == HeistIconState::Mega) _megaPopUp.ShowHeist(BestPossibleReward(), *_megaHeist);
  });
}

auto HeistIconViewModel::WantedState() const -> HeistIconState {
  const bool isMega = _megaHeist && _megaHeist->IsActive();
  const HeistIconState look = isMega ? HeistIconState::Mega : HeistIconState::Default;

  // The icon only appears when the server has chosen whom the player will rob. After a heist, the server chooses again,
  // and an icon that is shown already stays.
  const bool hasThisLook = _activeState == look;
  const bool canBeShown = hasThisLook || HasHeistTarget(_user);
  return canBeShown ? look : HeistIconState::None;
}

const Shared::Reward& HeistIconViewModel::BestPossibleReward() const {
  const bool isMega = _activeState == HeistIconState::Mega;
  return HeistRewardOf(_user, isMega ? "mega" : "large");
}

void HeistIconViewModel::SetChildIndex(int index) {
  if (HasTemplateInstance()) TemplateInstance()->SetSiblingIndex(index);
}

void HeistIconViewModel::PlayShowAnimation(float delay) {
  if (!IsShowed() || _isSwitching) return;

  // A mega heist may have begun or ended while the player was elsewhere.
  if (WantedState() != _activeState) ShowWantedState();  // hides the icon if there is no next target yet
  if (IsShowed()) StartTask(PlayClipAfter(Model().Body, SHOW_ANIMATION_KEY, delay));
}

void HeistIconViewModel::Tick() {
  if (_isSwitching) return;  // the icon is disappearing, and is updated before it appears again
  if (WantedState() != _activeState) {
    StartTask(SwitchView());
    return;
  }
  if (_activeState == HeistIconState::Mega) Model().Timer.SetValue(_megaHeist->GetRemainingTime());
  if (_activeState != HeistIconState::None && _needsRefresh) Refresh();
}

// Hides the icon, and shows it again with the look that it should have now.
Awaiter<> HeistIconViewModel::SwitchView() {
  // Tick does nothing while _isSwitching is true.
  _isSwitching = true;
  if (Model().Body.Value()->IsActiveInScene()) {
    co_await AnimationExtension::PlayFromStartAsync(Model().Body, HIDE_ANIMATION_KEY);
  }
  _isSwitching = false;

  // Only now choose the new look, because it may have changed again while the icon disappeared.
  ShowWantedState();
  PlayShowAnimation(/*delay=*/0);
}

void HeistIconViewModel::ShowWantedState() {
  _activeState = WantedState();
  _rewardObserver.reset();  // it has observed the reward for the old look
  if (_activeState == HeistIconState::None) {
    HideInstantly();
    return;
  }

  const bool isMega = _activeState == HeistIconState::Mega;
  Model().State.SetValue(isMega ? 1 : 0);
  Model().TimerState.SetValue(isMega);  // only a mega heist has a countdown

  // When the reward changes, Tick updates the amount on the icon.
  _rewardObserver.emplace(BestPossibleReward(), _user, [this] { _needsRefresh = true; });
  Refresh();
  ShowInstantly();
}

// The icon shows whom the player will rob in the next heist, the player's bet, and how much they can get.
void HeistIconViewModel::Refresh() {
  const bool isMega = _activeState == HeistIconState::Mega;
  Model().Title.SetValue(Translate(isMega ? "mini_event_megaheist_header" : "survivalist_reward_heist_header"));
  ShowTarget();
  ShowBet();
  ShowLoot();
  _needsRefresh = false;
}

// After a heist, the icon still shows whom the player has just robbed, until the server has chosen somebody else.
void HeistIconViewModel::ShowTarget() {
  if (!HasHeistTarget(_user)) return;
  Model().Nickname.SetValue(HeistTargetName(_user));
  const std::string avatar = HeistTargetAvatar(_user);
  if (avatar != Model().AvatarId.Value()) Model().AvatarId.SetValue(avatar);
}

// The bet (`rate`), such as ×5, multiplies the loot.
void HeistIconViewModel::ShowBet() {
  const std::int64_t rate = _user.GetCounter("rate").Amount();
  Model().IsActiveBet.SetValue(rate > 1);
  Model().Rate.SetValue(fmt::format("{}{}", RollBetInfoConfiguration::GetRateSymbol(), rate));
  const bool isHighestBet = rate >= _bets.GetPossibleMaxRate().Value;
  Model().MaxRateState.SetValue(isHighestBet ? 1 : 0);
}

// Shows how much the player can win in the next heist, such as 200 supplies. A bet would change this, but
// PlainHeistAmount is the amount at a bet of 1.
void HeistIconViewModel::ShowLoot() {
  // The reward may also change counters that aren't loot (HeistBookkeeping). The loot is the first counter that isn't
  // among them.
  const auto isLoot = [](const Shared::CounterReward& reward) {
    return std::ranges::count(HeistBookkeeping, reward.Counter) == 0;
  };
  const auto* const loot = Shared::TryGet<Shared::CounterReward>(BestPossibleReward(), isLoot);
  if (!loot) return;
  Model().RewardAmount.SetValue(NumberFormatter::AsReward(PlainHeistAmount(_user, *loot)));
  StartTask(LoadRewardIcon(loot->Counter));
}

Awaiter<> HeistIconViewModel::LoadRewardIcon(std::string counterId) {
  Model().RewardIcon.SetValue(co_await LoadCounterIcon(std::move(counterId)));
}

class HeistIconViewModelController : public IMiniEventsController, public IDisposable {
 public:
  // The column of icons doesn't exist yet, so the icon can't be created here. Setup calls `_create` later.
  HeistIconViewModelController(Shared::IUser& user, ClientData& clientData, RollBetService& bets,
                               EventsPanelViewModel& panel, HeistPopUpWindowViewModel& popUp,
                               MegaHeistPopUpWindowViewModel& megaPopUp)
      : _panel(panel), _create([&] {
          return std::make_unique<HeistIconViewModel>(panel.RootTransform(), user, clientData, bets, panel, popUp,
                                                      megaPopUp);
        }) {}

  // Called once, when the player first comes to the board.
  void Setup() override {
    _viewModel = _create();
    _viewModel->CreateInstanceIfRequired([this] {
      if (_viewModel->HasTemplateInstance()) _panel.TryAdd(*_viewModel);
    });
  }
  void Dispose() override {
    if (_viewModel) _panel.TryRemove(*_viewModel);
    _viewModel = nullptr;
  }

 private:
  EventsPanelViewModel& _panel;
  std::function<std::unique_ptr<HeistIconViewModel>()> _create;
  std::unique_ptr<HeistIconViewModel> _viewModel;
};

namespace {
const Services<HeistIconViewModel, HeistIconViewModelController> services;
}  // namespace

}  // namespace Zendrik::Game
