#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Hud/AnyScreen.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"

namespace Zendrik::Game {

class GameStateMachineModel;
class IState;

// Most game states, such as the board or the base, have a group of screens (see UICommander.h). When the player leaves
// such a state, this class hides its screens, and shows them again when the player comes back.
class ViewGroupsController {
 public:
  ViewGroupsController(GameStateMachineModel& gameStateMachineModel, UICommander& uiCommander)
      : _gameStateMachineModel(gameStateMachineModel), _uiCommander(uiCommander) {}

  void Init();
  void Clear();

  // At the first time, `previous` is null.
  void OnSceneStateChanged(IState* previous, IState& next);

 private:
  struct Member {
    AnyScreen Screen;
    ViewModelGroup Group;

    bool operator==(const Member&) const = default;
  };
  // The screens of one kind, such as all presenters.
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
