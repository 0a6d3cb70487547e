#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Presenters/UIViewPresenter.h"

namespace DataBinding {
class StateElementBase;
}
namespace Zendrik::Shared {
class SharedDataObserver;
}

namespace Zendrik::Game {

class FlaggedButton;
class RollBetService;

struct RollBetUIView : UIView {
  Ref<Engine::Text> Text;
  Ref<DataBinding::StateElementBase> TextState;  // state 1 marks the highest possible bet
  Ref<Game::FlaggedButton> FlaggedButton;

  static void DeclareFields(Framework::Fields<RollBetUIView> fields);
};

// The bet button. It shows the bet for the next roll, such as ×5, and each tap sets the next higher bet.
class RollBetUIPresenter : public UIViewPresenter<RollBetUIView>, public IAvailableForPopupView {
 public:
  RollBetUIPresenter(Shared::IUser& user, RollBetService& bets);
  ~RollBetUIPresenter() override;

 private:
  void OnSetView() override;
  void OnDispose() override;

  void OnRateChanged();
  void UpdateTextState();
  void ShowBet(int index) const;
  void FetchBetRate();

  RollBetService& _bets;
  Shared::ICounterData &_rateCounter, &_energyCounter;
  Shared::EventData& _highRollerEvent;
  std::vector<std::unique_ptr<Shared::SharedDataObserver>> _observers;
  int _lastRateIndex = -1;
};

}  // namespace Zendrik::Game
