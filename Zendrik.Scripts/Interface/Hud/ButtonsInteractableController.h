#pragma once

#include <array>
#include <vector>

#include "Zendrik.Scripts/Interface/Hud/UICommander.h"

// Blocks groups of the board's buttons, such as those of the bottom panel. Features decide by flags which groups are
// blocked, and give these flags to the UICommander. Each button is added to its group, and leaves it when it is
// destroyed:
//
//   _buttons.Add(ButtonGroup::GoButton, View()->Go->Interactable);   // Go is a FlaggedButton
namespace Zendrik::Game {

class ButtonsInteractableController {
 public:
  explicit ButtonsInteractableController(UICommander& uiCommander) : _uiCommander(uiCommander) {}

  void Add(ButtonGroup buttonGroups, Shared::AndFlag& interactable);

  void Init();
  void Clear() { _subscriptions.clear(); }

 private:
  struct Group : Shared::AndFlag {
    Group() : AndFlag(true) {}
  };

  std::vector<Group*> GroupsOf(ButtonGroup buttonGroups);
  void OnAddInteractableFlagToPathUIButtons(Shared::IFlag& flag, ButtonGroup buttonGroups);
  void OnRemoveInteractableFlagToPathUIButtons(Shared::IFlag& flag, ButtonGroup buttonGroups);

  UICommander& _uiCommander;
  std::array<Group, 7> _groups;  // in the order of ButtonGroup, from PathBottomPanel to GoButton
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Zendrik::Game
