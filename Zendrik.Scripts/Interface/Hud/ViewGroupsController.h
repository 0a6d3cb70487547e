#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Hud/AnyScreen.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"

namespace Zendrik::Game {

class GameStateMachineModel;
class IState;

// Each game state, such as the board or the base, has a group of screens (see UICommander.h). When the player leaves
// the state, this class hides those of its screens that are shown. When the player comes back, it shows them again.
// Screens that were removed from the group meanwhile stay hidden.
class ViewGroupsController {
 public:
  ViewGroupsController(GameStateMachineModel& gameStateMachineModel, UICommander& uiCommander)
      : _gameStateMachineModel(gameStateMachineModel), _uiCommander(uiCommander) {}

  void Init();
  // Forgets all screens, and stops listening.
  void Clear();

  // Called when the game has gone from one state to another, such as from the board to the base. At the first time,
  // `previous` is null.
  void OnSceneStateChanged(IState* previous, IState& next);

 private:
  struct Member {
    AnyScreen Screen;
    ViewModelGroup Group;

    bool operator==(const Member&) const = default;
  };
  // Holds the screens of one kind, such as all presenters. `Grouped` has the screens that belong to a group, and
  // `Hidden` the screens that HideGroup has hidden.
  struct Screens {
    bool TryAdd(Member member);
    void Remove(const Member& member);
    void HideGroup(ViewModelGroup group);
    void ShowGroup(ViewModelGroup group);

    std::vector<Member> Grouped, Hidden;
  };

  void TryAddViewToGroup(BindingViewModel& viewModel, ViewModelGroup group);
  void TryRemoveViewFromGroup(BindingViewModel& viewModel, ViewModelGroup group) { _views.Remove({viewModel, group}); }
  void TryAddPresenterToGroup(UIViewPresenterBase& presenter, ViewModelGroup group) {
    _presenters.TryAdd({presenter, group});
  }
  void TryRemovePresenterFromGroup(UIViewPresenterBase& presenter, ViewModelGroup group) {
    _presenters.Remove({presenter, group});
  }

  GameStateMachineModel& _gameStateMachineModel;
  UICommander& _uiCommander;
  Screens _views, _presenters;
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Zendrik::Game
