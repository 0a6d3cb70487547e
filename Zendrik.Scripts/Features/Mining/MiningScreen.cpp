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

// Prepares the screen on the map that shows the player's mine: how full it is, and how many supplies it brings.
void AutoRewardScreenViewModel::HandleInstanceCreation() {
  // A story may have hidden these parts of the screen the last time.
  Model().ChestActive.SetValue(true);
  Model().BottomPanelActive.SetValue(true);
  Model().HideCloseBtn.SetValue(false);

  OnCommand(Model().Close, [this] { OnCloseEvent.Raise(); });                      // leads back to the board
  OnCommand(Model().OpenPopUpReward, [this] { OnOpenPopUpWindowEvent.Raise(); });  // opens the mine's popup
  CreateRateLabel();
  ListenToSupplies();
  Tick();  // fills in all values, so that the screen isn't empty in its first frame
}

// Creates the label that tells how many supplies the mine brings in a minute. ShowRate sets this number.
void AutoRewardScreenViewModel::CreateRateLabel() {
  _counterViewModel = std::make_unique<CounterItemViewModel>(ViewParent(*TemplateInstance()), _user);
  _counterViewModel->Bind(*Model().CounterPerMinute.Value());
  _counterViewModel->SetCounterId("supply");
  _counterViewModel->Show();
}

// The amount of new supplies flashes up beside the chest. While the popup is open, only the popup shows it.
void AutoRewardScreenViewModel::ListenToSupplies() {
  Listen(_popup.CharacterSendSupplyTrigger, [this](const SentSupply& sent) {
    const bool isPopupOpen = _popup.IsShown().Value();
    if (IsShowed() && !isPopupOpen) _sendSupplyQueue.push_back(sent.Amount);  // ShowNextSupply lets it flash up
  });

  // When the popup opens, drop the amounts that haven't flashed up yet, because the popup lists them.
  Listen(_popup.IsShown().Changed, [this](auto&&...) {
    _sendSupplyQueue.clear();
    AnimationExtension::Reset(*Model().SupplySendAnimation.Value());
  });
}

void AutoRewardScreenViewModel::HandleInstanceRelease() {
  _counterViewModel.reset();
  _chestState = -1;  // so that Tick sets the picture of the chest again when there is a new view
  _sendSupplyQueue.clear();
}

// The back key does the same as the close button. A story can hide this button, and then the key does nothing.
void AutoRewardScreenViewModel::HandleBackButtonInternal() {
  if (!Model().HideCloseBtn.Value()) OnCloseEvent.Raise();
}

// Returns which picture of the chest shows how full the mine is: 0 below a quarter, 1 from a quarter on, 2 from half
// on, and 4 from three quarters on. Picture 3 isn't used.
int AutoRewardScreenViewModel::ChestState() const {
  constexpr int fullest = 4;
  auto& mined = _user.GetCounter<Shared::RecoveryCounterData>("current_mining_amount");
  const std::int64_t quarters = 4 * mined.Amount() / std::max<std::int64_t>(mined.MaxRecoveryAmount(), 1);
  return quarters < 3 ? static_cast<int>(quarters) : fullest;
}

void AutoRewardScreenViewModel::Tick() {
  ShowTimes();
  ShowRate();
  ShowChest();
  ShowNextSupply();
}

void AutoRewardScreenViewModel::ShowTimes() {
  using Engine::Localization;
  const std::int64_t elapsed = _mining.NormalizedPeriod();  // in milliseconds, like `total`
  const std::int64_t total = _mining.TotalPeriod();
  Model().ElapsedTime.SetValue(IAfkMiningData::ClockText(elapsed));
  const bool hasMine = total >= 1;
  Model().Progress.SetValue(hasMine ? static_cast<float>(elapsed) / static_cast<float>(total) : 0);
  const std::string hours = std::to_string(IAfkMiningData::WholeHours(total)) + Localization::Translate("metric_hours");
  Model().MaxTime.SetValue(Localization::Translate("mining_max_time", {{"TIME", hours}}));
}

void AutoRewardScreenViewModel::ShowRate() {
  _counterViewModel->Model().Value.SetValue(fmt::format("+{}/{}",
                                                        NumberFormatter::AsReward(_mining.CalcMiningPerMinute()),
                                                        Engine::Localization::Translate("metric_minutes")));
}

void AutoRewardScreenViewModel::ShowChest() {
  const int chest = ChestState();
  const bool hasChanged = chest != _chestState;
  _chestState = chest;
  if (hasChanged) Model().ChestState.SetValue(chest);
}

// The amount of new supplies flashes up beside the chest. The next amount waits until the one before has disappeared.
void AutoRewardScreenViewModel::ShowNextSupply() {
  Engine::Animation& flash = *Model().SupplySendAnimation.Value();
  if (_sendSupplyQueue.empty() || flash.IsPlaying()) return;
  Model().MiningInfo.SetValue("+" + NumberFormatter::AsReward(_sendSupplyQueue.front()));
  _sendSupplyQueue.pop_front();
  AnimationExtension::PlayFromStart(flash);
}

}  // namespace Zendrik::Game
