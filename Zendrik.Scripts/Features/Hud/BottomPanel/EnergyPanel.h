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
  Ref<Engine::Animation> EnergyAnimation;  // its default clip shows how much energy was added
  ParameterReference<LongAmount> Energy, EnergyMax, EnergyAdd, EnergyTimerReward;
  Ref<DataBinding::StateElementBase> TimerState;  // 0 hides the timer, 1 shows it
  Ref<Game::TimerView> TimerView;

  static void DeclareFields(Framework::Fields<EnergyPanelView> fields);
};

// The numbers don't change while a step or a reward is being shown.
class EnergyPanel : Bindings {
 public:
  EnergyPanel(EnergyPanelView& view, Shared::IUser& user, IHudBoard& board, BlockedCounterModel& energy);

  // The parent is the bottom panel.
  void OnParentShow();
  void OnParentHide();
  // Shows the real amounts at once, without a clip.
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
  std::int64_t _shown = 0;  // the energy on the screen
  bool _wasHeld = false;
};

}  // namespace Zendrik::Game
