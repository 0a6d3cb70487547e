#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

const Services<UICommander, ButtonsInteractableController> services;

}  // namespace

// Returns the groups of buttons that are combined in `buttonGroups`. Each group has a bit of its own there: the first
// group has the lowest.
std::vector<ButtonsInteractableController::Group*> ButtonsInteractableController::GroupsOf(ButtonGroup buttonGroups) {
  std::vector<Group*> groups;
  for (std::size_t bit = 0; bit < _groups.size(); ++bit) {
    const int group = 1 << bit;
    const bool isIncluded = (static_cast<int>(buttonGroups) & group) != 0;
    if (isIncluded) groups.push_back(&_groups[bit]);
  }
  return groups;
}

void ButtonsInteractableController::Add(ButtonGroup buttonGroups, Shared::AndFlag& interactable) {
  for (Group* group : GroupsOf(buttonGroups)) interactable.AddUniqueFlag(*group);
}

// Begins to listen to features that want to block groups of the board's buttons. The buttons of a group can only be
// pressed while all flags of the group are true. So a feature blocks a group by adding a flag that is false.
void ButtonsInteractableController::Init() {
  using Self = ButtonsInteractableController;
  Clear();
  _subscriptions.push_back(_uiCommander.OnAddInteractableFlagToPathUIButtons.Listen(
      Framework::On<&Self::OnAddInteractableFlagToPathUIButtons>(this)));
  _subscriptions.push_back(_uiCommander.OnRemoveInteractableFlagToPathUIButtons.Listen(
      Framework::On<&Self::OnRemoveInteractableFlagToPathUIButtons>(this)));
}

// Called when a feature wants to block groups of buttons. Their buttons can't be pressed while the flag is false.
void ButtonsInteractableController::OnAddInteractableFlagToPathUIButtons(Shared::IFlag& flag,
                                                                         ButtonGroup buttonGroups) {
  for (Group* group : GroupsOf(buttonGroups)) group->AddUniqueFlag(flag);
}

void ButtonsInteractableController::OnRemoveInteractableFlagToPathUIButtons(Shared::IFlag& flag,
                                                                            ButtonGroup buttonGroups) {
  for (Group* group : GroupsOf(buttonGroups)) group->RemoveFlag(flag);
}

}  // namespace Zendrik::Game
