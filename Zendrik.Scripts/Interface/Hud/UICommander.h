#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Flags/Flags.h"

// Where features have the board's buttons blocked, and have their screens follow the game state. Both are heard only
// while the UIStateMachine is in its default state, which it is from the loading of the first scenes on.
//
//   ConstFlag _blocks{false};   // a flag blocks while it is false, and no longer than it lives
//   _commander.AddInteractableFlagToPathUIButtons(_blocks, ButtonGroup::All);
namespace Zendrik::Game {

class BindingViewModel;
class UIViewPresenterBase;

enum class ButtonGroup {
  None = 0,
  All = -1,
  PathBottomPanel = 1,  // with the buttons of the map and the chat
  PathEvents = 2,
  PathPromotions = 4,
  PathTopPanel = 8,    // with those of the new location
  PathMainPanel = 16,  // the bet
  PathPveEventPanel = 32,
  GoButton = 64,
};
constexpr ButtonGroup operator|(ButtonGroup a, ButtonGroup b) {
  return static_cast<ButtonGroup>(static_cast<int>(a) | static_cast<int>(b));
}
// What rests during a step, and during the throw before it. The dice speed these up, and are never blocked.
constexpr ButtonGroup BlockedByStep = ButtonGroup::PathBottomPanel | ButtonGroup::PathEvents |
                                      ButtonGroup::PathPromotions | ButtonGroup::PathTopPanel |
                                      ButtonGroup::PathPveEventPanel;
constexpr ButtonGroup BlockedByRoll = BlockedByStep | ButtonGroup::PathMainPanel;

// One for each game state. Its screens are hidden when the state is left, and come back with it.
enum class ViewModelGroup {
  Empty = 1,
  Path = 2,
  Builder = 4,
  GlobalMap = 8,
  Pvp = 16,
  Raid = 32,
  Heist = 64,
  CharacterCustomization = 128,
  Equip = 256,
  CompletedBuilder = 512,
};

class UICommander {
 public:
  void AddInteractableFlagToPathUIButtons(Shared::IFlag& flag, ButtonGroup buttonGroups) {
    OnAddInteractableFlagToPathUIButtons.Raise(flag, buttonGroups);
  }
  void RemoveInteractableFlagFromPathUIButtons(Shared::IFlag& flag, ButtonGroup buttonGroups) {
    OnRemoveInteractableFlagToPathUIButtons.Raise(flag, buttonGroups);
  }

  // A screen that is disposed or destroyed need not be removed.
  void AddViewToActivityManagementGroup(BindingViewModel& viewModel, ViewModelGroup group) {
    OnGroupedViewAdd.Raise(viewModel, group);
  }
  void RemoveViewToActivityManagementGroup(BindingViewModel& viewModel, ViewModelGroup group) {
    OnGroupedViewRemove.Raise(viewModel, group);
  }
  void AddViewToActivityManagementGroup(UIViewPresenterBase& presenter, ViewModelGroup group) {
    OnGroupedPresenterAdd.Raise(presenter, group);
  }
  void RemoveViewToActivityManagementGroup(UIViewPresenterBase& presenter, ViewModelGroup group) {
    OnGroupedPresenterRemove.Raise(presenter, group);
  }

  Framework::Event<Shared::IFlag&, ButtonGroup> OnAddInteractableFlagToPathUIButtons;
  Framework::Event<Shared::IFlag&, ButtonGroup> OnRemoveInteractableFlagToPathUIButtons;
  Framework::Event<BindingViewModel&, ViewModelGroup> OnGroupedViewAdd, OnGroupedViewRemove;
  Framework::Event<UIViewPresenterBase&, ViewModelGroup> OnGroupedPresenterAdd, OnGroupedPresenterRemove;
};

}  // namespace Zendrik::Game
