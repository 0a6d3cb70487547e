#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"

#include <fmt/format.h>

#include "Engine/Text/Localization.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Mining/MiningPopup.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Services<AutoRewardScreenViewModel> services;

}  // namespace

void AutoRewardMapScreenModel::DeclareFields(Framework::Fields<AutoRewardMapScreenModel> fields) {
  using Self = AutoRewardMapScreenModel;
  Members<&Self::IsActive, &Self::HideCloseBtn, &Self::ChestActive, &Self::BottomPanelActive, &Self::ElapsedTime,
          &Self::MaxTime, &Self::MiningInfo, &Self::Progress, &Self::ChestState, &Self::CounterPerMinute,
          &Self::SupplySendAnimation, &Self::Close, &Self::OpenPopUpReward>()(fields);
}

AutoRewardScreenViewModel::AutoRewardScreenViewModel(Shared::IUser& user, AutoRewardPopUpNViewModel& popup,
                                                     IAfkMiningData& mining)
    : _user(user), _popup(popup), _mining(mining) {}

void AutoRewardScreenViewModel::HandleInstanceCreation() {
  Model().ChestActive.SetValue(true);
  Model().BottomPanelActive.SetValue(true);
  Model().HideCloseBtn.SetValue(false);
  OnCommand(Model().Close, [this] { OnCloseEvent.Raise(); });
  OnCommand(Model().OpenPopUpReward, [this] { OnOpenPopUpWindowEvent.Raise(); });

  _counterViewModel = std::make_unique<CounterItemViewModel>(ViewParent(*TemplateInstance()), _user);
  _counterViewModel->Bind(*Model().CounterPerMinute.Value());
  _counterViewModel->SetCounterId("supply");
  _counterViewModel->Show();

  // The popup shows them itself.
  Listen(_popup.CharacterSendSupplyTrigger, [this](const SentSupply& sent) {
    if (IsShowed() && !_popup.IsShown().Value()) _sendSupplyQueue.push_back(sent.Amount);
  });
  Listen(_popup.IsShown().Changed, [this](auto&&...) {
    _sendSupplyQueue.clear();
    AnimationExtension::Reset(*Model().SupplySendAnimation.Value());
  });
  Tick();
}

void AutoRewardScreenViewModel::HandleInstanceRelease() {
  _counterViewModel.reset();
  _chestState = -1;
  _sendSupplyQueue.clear();
}

void AutoRewardScreenViewModel::HandleBackButtonInternal() {
  if (!Model().HideCloseBtn.Value()) OnCloseEvent.Raise();
}

// By the quarters that are mined; the last look is number 4.
int AutoRewardScreenViewModel::ChestState() const {
  auto& mined = _user.GetCounter<Shared::RecoveryCounterData>("current_mining_amount");
  const std::int64_t quarters = 4 * mined.Amount() / std::max<std::int64_t>(mined.MaxRecoveryAmount(), 1);
  return quarters < 3 ? static_cast<int>(quarters) : 4;
}

void AutoRewardScreenViewModel::Tick() {
  using Engine::Localization;
  const std::int64_t elapsed = _mining.NormalizedPeriod(), total = _mining.TotalPeriod();
  Model().ElapsedTime.SetValue(IAfkMiningData::ClockText(elapsed));
  Model().Progress.SetValue(total < 1 ? 0 : static_cast<float>(elapsed) / static_cast<float>(total));
  const std::string hours = std::to_string(IAfkMiningData::WholeHours(total)) + Localization::Translate("metric_hours");
  Model().MaxTime.SetValue(Localization::Translate("mining_max_time", {{"TIME", hours}}));
  _counterViewModel->Model().Value.SetValue(fmt::format(
      "+{}/{}", NumberFormatter::AsReward(_mining.CalcMiningPerMinute()), Localization::Translate("metric_minutes")));
  // Only where the mine has changed, so that a story line may show another.
  if (const int chest = ChestState(); std::exchange(_chestState, chest) != chest) Model().ChestState.SetValue(chest);

  Engine::Animation& flash = *Model().SupplySendAnimation.Value();
  if (_sendSupplyQueue.empty() || flash.IsPlaying()) return;
  Model().MiningInfo.SetValue("+" + NumberFormatter::AsReward(_sendSupplyQueue.front()));
  _sendSupplyQueue.pop_front();
  AnimationExtension::PlayFromStart(flash);
}

}  // namespace Zendrik::Game
