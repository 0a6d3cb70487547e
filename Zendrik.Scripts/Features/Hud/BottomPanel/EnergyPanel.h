#pragma once

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Hud/BoardRewards.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Values/FormattedText.h"

namespace Engine {
class Animation;
}
namespace DataBinding {
class StateElementBase;
}

namespace Zendrik::Game {

class BlockedCounterModel;
class TimerView;

struct EnergyPanelView : Engine::Component {
  Ref<Engine::Animation> EnergyAnimation;  // its default clip plays a gain
  ParameterReference<LongAmount> Energy, EnergyMax, EnergyAdd, EnergyTimerReward;
  Ref<DataBinding::StateElementBase> TimerState;  // hidden, shown
  Ref<Game::TimerView> TimerView;

  static void DeclareFields(Framework::Fields<EnergyPanelView> fields);
};

// The energy, its maximum, and the time until some comes back. A gain comes with a clip. Nothing changes
// while a step plays or the currencies are held.
class EnergyPanel : Bindings {
 public:
  EnergyPanel(EnergyPanelView& view, Shared::IUser& user, IHudBoard& board, BlockedCounterModel& energy);

  void OnParentShow();
  void OnParentHide();
  void HardUpdateEnergyCount();

 private:
  bool IsHeld() const;
  void OnChangeEnergy();
  void UpdateTimer();
  void Update();

  Ref<EnergyPanelView> _view;
  Shared::IUser& _user;
  IHudBoard& _board;
  BlockedCounterModel& _energyBlockedCounterModel;
  Shared::ICounterData &_energyCounter, &_energyMaxCounter;
  Shared::SharedDataObserver _energyChanges, _maxChanges;
  BoardRewards _rewards;
  Subscription _frames;
  std::int64_t _shown = 0;
  bool _wasHeld = false;
};

}  // namespace Zendrik::Game
