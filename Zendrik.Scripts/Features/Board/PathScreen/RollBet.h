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

class DiceRollUIPresenter;
class FlaggedButton;
class PlayerPrefsWrapper;
class RollBetService;

struct RollBetUIView : UIView {
  Ref<Engine::Text> Text;
  Ref<DataBinding::StateElementBase> TextState;  // any bet, the highest
  Ref<Game::FlaggedButton> FlaggedButton;
  Ref<Engine::Object> News;  // the mark of higher bets than there have ever been, until the next tap

  static void DeclareFields(Framework::Fields<RollBetUIView> fields);
};

// The bet button: shows the multiplier of the next roll, and each tap sets the next one, whatever goes on meanwhile.
class RollBetUIPresenter : public UIViewPresenter<RollBetUIView>, public IAvailableForPopupView {
 public:
  RollBetUIPresenter(Shared::IUser& user, RollBetService& bets, DiceRollUIPresenter& dice,
                     PlayerPrefsWrapper& preferences);
  ~RollBetUIPresenter() override;

 private:
  void OnSetView() override;
  void OnDispose() override;

  void OnRateChanged();
  void OnMiniEventHighRollerChanged();
  void UpdateLook();
  void ChangeBet();
  // Drops a bet that is higher than the player may set.
  void FetchBetRate();

  RollBetService& _bets;
  DiceRollUIPresenter& _dice;
  PlayerPrefsWrapper& _preferences;
  Shared::ICounterData &_rateCounter, &_energyCounter, &_tutorialEndCounter;
  Shared::EventData& _highRollerEvent;
  std::vector<std::unique_ptr<Shared::SharedDataObserver>> _observers;
  int _lastRateIndex = -1;
  bool _highRollerEventStarted = false;
};

}  // namespace Zendrik::Game
