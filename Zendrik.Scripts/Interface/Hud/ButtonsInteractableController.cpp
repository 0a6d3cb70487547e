#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

const Services<UICommander, ButtonsInteractableController> services;

}  // namespace

// Each group of buttons has a bit of its own in `buttonGroups`.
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

// A feature blocks a group of the board's buttons by adding a flag that is false.
void ButtonsInteractableController::Init() {
  using Self = ButtonsInteractableController;
  Clear();
  _subscriptions.push_back(_uiCommander.OnAddInteractableFlagToPathUIButtons.Listen(
      Framework::On<&Self::OnAddInteractableFlagToPathUIButtons>(this)));
  _subscriptions.push_back(_uiCommander.OnRemoveInteractableFlagToPathUIButtons.Listen(
      Framework::On<&Self::OnRemoveInteractableFlagToPathUIButtons>(this)));
}

// The buttons of these groups can't be pressed while the flag is false.
void ButtonsInteractableController::OnAddInteractableFlagToPathUIButtons(Shared::IFlag& flag,
                                                                         ButtonGroup buttonGroups) {
  for (Group* group : GroupsOf(buttonGroups)) group->AddUniqueFlag(flag);
}

void ButtonsInteractableController::OnRemoveInteractableFlagToPathUIButtons(Shared::IFlag& flag,
                                                                            ButtonGroup buttonGroups) {
  for (Group* group : GroupsOf(buttonGroups)) group->RemoveFlag(flag);
}

}  // namespace Zendrik::Game
