#include "Zendrik.Scripts/Features/LiveEvents/Heist/HeistIcon.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Rendering/Sprite.h"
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

// What a heist gives beside its loot.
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
  const auto observe = [this](Framework::Replication::IData& data) {
    _observers.emplace_back(data, [this] { _isStale = true; });
  };
  observe(user.ReadOnly().HeistUser.UserInfoData);
  observe(user.GetCounter("rate"));
  observe(user.GetCounter("energy"));
  observe(user.GetEvent("mini_event_high_roller").Active);
}

void HeistIconViewModel::HandleInstanceCreation() {
  FlaggedButton& button = *Model().Click.Value();
  button.Interactable.AddUniqueFlag(_panel.IconsInteractable);
  Keep(Engine::Localization::LanguageChanged().Listen(Hold<>([this] { _isStale = true; })));
  OnClick(button.Button, [this] {
    if (!HasHeistTarget(_user)) return;
    if (_activeState == HeistIconState::Default) _popUp.ShowHeist(MaxReward());
    if (_activeState == HeistIconState::Mega) _megaPopUp.ShowHeist(MaxReward(), *_megaHeist);
  });
}

auto HeistIconViewModel::WantedState() const -> HeistIconState {
  const HeistIconState state = _megaHeist && _megaHeist->IsActive() ? HeistIconState::Mega : HeistIconState::Default;
  return state == _activeState || HasHeistTarget(_user) ? state : HeistIconState::None;
}

const Shared::Reward& HeistIconViewModel::MaxReward() const {
  return HeistRewardOf(_user, _activeState == HeistIconState::Mega ? "mega" : "large");
}

void HeistIconViewModel::SetChildIndex(int index) {
  if (HasTemplateInstance()) TemplateInstance()->SetSiblingIndex(index);
}

void HeistIconViewModel::PlayShowAnimation(float delay) {
  if (IsShowed() && !_isSwitching) StartTask(PlayClipAfter(Model().Body, SHOW_ANIMATION_KEY, delay));
}

void HeistIconViewModel::Tick() {
  if (_isSwitching) return;
  if (WantedState() != _activeState) return StartTask(SwitchView());
  if (_activeState == HeistIconState::Mega) Model().Timer.SetValue(_megaHeist->GetRemainingTime());
  if (_activeState != HeistIconState::None && _isStale) Refresh();
}

Awaiter<> HeistIconViewModel::SwitchView() {
  _isSwitching = true;
  if (Model().Body.Value()->IsActiveInScene()) {
    co_await AnimationExtension::PlayFromStartAsync(Model().Body, HIDE_ANIMATION_KEY);
  }
  _isSwitching = false;
  _activeState = WantedState();
  _rewardObserver.reset();
  if (_activeState == HeistIconState::None) co_return HideInstantly();

  const bool isMega = _activeState == HeistIconState::Mega;
  Model().State.SetValue(isMega ? 1 : 0);
  Model().TimerState.SetValue(isMega);
  _rewardObserver.emplace(MaxReward(), _user, [this] { _isStale = true; });
  Refresh();
  ShowInstantly();
  PlayShowAnimation(0);
}

void HeistIconViewModel::Refresh() {
  const bool isMega = _activeState == HeistIconState::Mega;
  Model().Title.SetValue(Translate(isMega ? "mini_event_megaheist_header" : "survivalist_reward_heist_header"));
  if (HasHeistTarget(_user)) {
    Model().Nickname.SetValue(HeistTargetName(_user));
    if (const std::string avatar = HeistTargetAvatar(_user); avatar != Model().AvatarId.Value()) {
      Model().AvatarId.SetValue(avatar);
    }
  }
  const std::int64_t rate = _user.GetCounter("rate").Amount();
  Model().IsActiveBet.SetValue(rate > 1);
  Model().Rate.SetValue(fmt::format("{}{}", RollBetInfoConfiguration::GetRateSymbol(), rate));
  Model().MaxRateState.SetValue(rate >= _bets.GetPossibleMaxRate().Value ? 1 : 0);
  const auto* const loot = Shared::TryGet<Shared::CounterReward>(MaxReward(), [](const Shared::CounterReward& reward) {
    return std::ranges::count(HeistBookkeeping, reward.Counter) == 0;
  });
  if (loot) {
    Model().RewardAmount.SetValue(NumberFormatter::AsReward(PlainHeistAmount(_user, *loot)));
    StartTask(LoadRewardIcon(loot->Counter));
  }
  _isStale = false;
}

Awaiter<> HeistIconViewModel::LoadRewardIcon(std::string counterId) {
  Model().RewardIcon.SetValue(co_await LoadCounterIcon(std::move(counterId)));
}

class HeistIconViewModelController : public IMiniEventsController, public IDisposable {
 public:
  HeistIconViewModelController(Shared::IUser& user, ClientData& clientData, RollBetService& bets,
                               EventsPanelViewModel& panel, HeistPopUpWindowViewModel& popUp,
                               MegaHeistPopUpWindowViewModel& megaPopUp)
      : _panel(panel), _create([&] {
          return std::make_unique<HeistIconViewModel>(panel.RootTransform(), user, clientData, bets, panel, popUp,
                                                      megaPopUp);
        }) {}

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
