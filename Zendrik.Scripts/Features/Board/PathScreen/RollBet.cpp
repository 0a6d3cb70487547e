#include "Zendrik.Scripts/Features/Board/PathScreen/RollBet.h"

#include <fmt/format.h>

#include <functional>

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/MaxBetMessage.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

const Register<RollBetUIView> classes;

constexpr int DefaultTextState = 0, MaxBetTextState = 1;

void ShowMaxBetMessage() {
  const ScreenContext& screens = ScreenContext::Current();
  const auto* const board = screens.Presenters().TryGet<DungeonScreenUIPresenter>();
  auto* const message = screens.ViewModels().TryGet<MaxBetMessageViewModel>();

  const bool isBoardShown = board && board->ViewIsShowed().Value();
  if (!isBoardShown || !message || message->IsShowed()) return;
  message->Show([message] { message->Initialize(); });  // plays its animation when it is shown
}

}  // namespace

void RollBetUIView::DeclareFields(Framework::Fields<RollBetUIView> fields) {
  UIView::DeclareFields(fields);
  Members<&RollBetUIView::Text, &RollBetUIView::TextState, &RollBetUIView::FlaggedButton>()(fields);
}

RollBetUIPresenter::RollBetUIPresenter(Shared::IUser& user, RollBetService& bets)
    : _bets(bets),
      _rateCounter(user.GetCounter("rate")),
      _energyCounter(user.GetCounter("energy")),
      _highRollerEvent(user.GetEvent("mini_event_high_roller")) {}

RollBetUIPresenter::~RollBetUIPresenter() = default;

void RollBetUIPresenter::OnSetView() {
  _observers.clear();  // the button may have been loaded before

  const auto observe = [this](Shared::IData& data, std::function<void()> onChanged) {
    _observers.push_back(std::make_unique<Shared::SharedDataObserver>(data, [this, onChanged = std::move(onChanged)] {
      if (View()) onChanged();
    }));
  };
  observe(_rateCounter, [this] { OnRateChanged(); });
  // Among other things, the highest possible bet depends on the player's energy and on the High Roller event.
  observe(_energyCounter, [this] { UpdateTextState(); });
  observe(_highRollerEvent.Active, [this] { UpdateTextState(); });

  _lastRateIndex = -1;  // no bet is shown yet
  OnRateChanged();      // shows the present bet
  FetchBetRate();       // lowers the bet if the player can no longer pay it
  UntilDisposed().OnClick(View()->FlaggedButton->Button, [this] { _bets.ChangeRateByClick(_lastRateIndex); });
}

void RollBetUIPresenter::OnDispose() {
  _observers.clear();
  UIViewPresenter::OnDispose();
}

// The counter "rate" is the player's bet.
void RollBetUIPresenter::OnRateChanged() {
  const std::int64_t rate = _rateCounter.Amount();
  Engine::Logger::Log(fmt::format("Roll bet changed to : {0}", rate));

  const int index = _bets.FindRateIndex(rate);
  const int previousIndex = std::exchange(_lastRateIndex, index);  // the next tap goes on from this bet
  if (index == previousIndex) return;

  // If the button has only been loaded now, it had no bet before (-1), and the player hasn't changed anything.
  const bool hasPlayerChangedIt = previousIndex != -1;
  if (hasPlayerChangedIt && rate == _bets.GetPossibleMaxRate().Value) ShowMaxBetMessage();
  UpdateTextState();
  ShowBet(index);
}

// Shows the bet with this index on the button, such as x5.
void RollBetUIPresenter::ShowBet(int index) const {
  const RollBetInfoConfiguration* const bet = _bets.GetBetConfiguration(index);
  if (bet) {
    View()->Text->SetText(bet->Text());
  } else {
    // If the player's bet isn't in the configuration, `index` is -1. So tell how high the bet (the rate) is.
    const std::int64_t rate = _rateCounter.Amount();
    Engine::Logger::LogError(fmt::format("Cannot find {0} for '{1}'", "RollBetInfoConfiguration", rate));
  }
}

void RollBetUIPresenter::UpdateTextState() {
  const bool isHighest = _rateCounter.Amount() >= _bets.GetPossibleMaxRate().Value;
  View()->TextState->SetState(isHighest ? MaxBetTextState : DefaultTextState);
}

void RollBetUIPresenter::FetchBetRate() {
  const bool isTooHigh = _rateCounter.Amount() > _bets.GetPossibleMaxRate().Value;
  if (isTooHigh) _bets.DropRate();
}

}  // namespace Zendrik::Game
