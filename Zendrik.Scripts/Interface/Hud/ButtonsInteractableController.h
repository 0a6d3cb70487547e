#pragma once

#include <array>
#include <vector>

#include "Zendrik.Scripts/Interface/Hud/UICommander.h"

// Takes the flags of the UICommander to the buttons of the groups. A button joins its group once, whenever its view is
// there, and is blocked at once if the group is; it leaves by ending:
//
//   _buttons.Add(ButtonGroup::GoButton, View()->Go->Interactable);   // of a FlaggedButton
namespace Zendrik::Game {

class ButtonsInteractableController {
 public:
  explicit ButtonsInteractableController(UICommander& uiCommander) : _uiCommander(uiCommander) {}

  void Add(ButtonGroup buttonGroups, Shared::AndFlag& interactable);

  // Begin and end listening to the commander.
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
  std::array<Group, 7> _groups;  // by the number of their bit
  std::vector<Framework::Subscription> _subscriptions;
};

}  // namespace Zendrik::Game
