#pragma once

#include <vector>

#include "Zendrik.Scripts/Interface/Hud/AnyScreen.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"

namespace Zendrik::Game {

class GameStateMachineModel;
class IState;

// Hides the screens of a group when its game state is left, and shows those again when it is entered. One that has left
// the group meanwhile stays hidden.
class ViewGroupsController {
 public:
  ViewGroupsController(GameStateMachineModel& gameStateMachineModel, UICommander& uiCommander)
      : _gameStateMachineModel(gameStateMachineModel), _uiCommander(uiCommander) {}

  void Init();
  // Forgets the screens, and listens no more.
  void Clear();

  // The previous one is null at the first switch.
  void OnSceneStateChanged(IState* previous, IState& next);

 private:
  struct Member {
    AnyScreen Screen;
    ViewModelGroup Group;

    bool operator==(const Member&) const = default;
  };
  // Of one generation.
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
