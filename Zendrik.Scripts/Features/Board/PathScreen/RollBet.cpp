#include "Zendrik.Scripts/Features/Board/PathScreen/RollBet.h"

#include <fmt/format.h>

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
  if (board && board->ViewIsShowed().Value() && message && !message->IsShowed())
    message->Show([message] { message->Initialize(); });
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
  const auto observe = [this](Shared::IData& data, void (RollBetUIPresenter::*onChanged)()) {
    _observers.push_back(std::make_unique<Shared::SharedDataObserver>(data, [this, onChanged] {
      if (View()) (this->*onChanged)();
    }));
  };
  _observers.clear();
  observe(_rateCounter, &RollBetUIPresenter::OnRateChanged);
  observe(_energyCounter, &RollBetUIPresenter::UpdateTextState);
  observe(_highRollerEvent.Active, &RollBetUIPresenter::UpdateTextState);
  _lastRateIndex = -1;
  OnRateChanged();
  FetchBetRate();
  UntilDisposed().OnClick(View()->FlaggedButton->Button, [this] { _bets.ChangeRateByClick(_lastRateIndex); });
}

void RollBetUIPresenter::OnDispose() {
  _observers.clear();
  UIViewPresenter::OnDispose();
}

void RollBetUIPresenter::OnRateChanged() {
  const std::int64_t rate = _rateCounter.Amount();
  Engine::Logger::Log(fmt::format("Roll bet changed to : {0}", rate));
  const int index = _bets.FindRateIndex(rate);
  const int before = std::exchange(_lastRateIndex, index);
  if (index == before) return;
  if (before != -1 && rate == _bets.GetPossibleMaxRate().Value) ShowMaxBetMessage();
  UpdateTextState();
  if (const RollBetInfoConfiguration* const bet = _bets.GetBetConfiguration(index))
    return View()->Text->SetText(bet->Text());
  Engine::Logger::LogError(fmt::format("Cannot find {0} for '{1}'", "RollBetInfoConfiguration", rate));
}

void RollBetUIPresenter::UpdateTextState() {
  const bool isHighest = _rateCounter.Amount() >= _bets.GetPossibleMaxRate().Value;
  View()->TextState->SetState(isHighest ? MaxBetTextState : DefaultTextState);
}

void RollBetUIPresenter::FetchBetRate() {
  if (_bets.GetPossibleMaxRate().Value < _rateCounter.Amount()) _bets.DropRate();
}

}  // namespace Zendrik::Game
