#pragma once

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Local.Shared/Flags/Flags.h"

// Features tell the UICommander two things: which buttons of the board must not be pressed now, and which of their
// screens belong to the board, the base or another game state. What it is told before the scenes begin to load is lost,
// because nobody listens yet.
//
//   ConstFlag _blocks{false};   // blocks the buttons until it is removed or destroyed
//   _commander.AddInteractableFlagToPathUIButtons(_blocks, ButtonGroup::All);
namespace Zendrik::Game {

class BindingViewModel;
class UIViewPresenterBase;

enum class ButtonGroup {
  None = 0,
  All = -1,
  PathBottomPanel = 1,  // also the buttons of the map, the chat and the mine
  PathEvents = 2,
  PathPromotions = 4,
  PathTopPanel = 8,    // also the buttons for a new location
  PathMainPanel = 16,  // the bet
  PathPveEventPanel = 32,
  GoButton = 64,
};
constexpr ButtonGroup operator|(ButtonGroup a, ButtonGroup b) {
  return static_cast<ButtonGroup>(static_cast<int>(a) | static_cast<int>(b));
}
// The dice button isn't among these, for pressing it makes the walk and the roll faster.
constexpr ButtonGroup BlockedByStep = ButtonGroup::PathBottomPanel | ButtonGroup::PathEvents |
                                      ButtonGroup::PathPromotions | ButtonGroup::PathTopPanel |
                                      ButtonGroup::PathPveEventPanel;
constexpr ButtonGroup BlockedByRoll = BlockedByStep | ButtonGroup::PathMainPanel;

// Most game states have a group of screens, which are hidden when the player leaves the state, and shown again when the
// player comes back.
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

// The ButtonsInteractableController and the ViewGroupsController listen to these events.
class UICommander {
 public:
  void AddInteractableFlagToPathUIButtons(Shared::IFlag& flag, ButtonGroup buttonGroups) {
    OnAddInteractableFlagToPathUIButtons.Raise(flag, buttonGroups);
  }
  void RemoveInteractableFlagFromPathUIButtons(Shared::IFlag& flag, ButtonGroup buttonGroups) {
    OnRemoveInteractableFlagToPathUIButtons.Raise(flag, buttonGroups);
  }

  // A screen that is disposed or destroyed leaves its group by itself.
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
