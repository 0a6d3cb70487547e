#include "Zendrik.Scripts/Interface/Hud/ViewGroupsController.h"

#include <algorithm>
#include <optional>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

// Returns the group of screens that is shown in a game state, such as on the board (PathState) or in the base
// (BuilderState). Returns nothing for the inventory and for the repair of the base, which have no group.
std::optional<ViewModelGroup> GroupOf(const IState* state) {
  using enum ViewModelGroup;
  static const std::pair<Engine::ServiceKey, ViewModelGroup> groups[] = {
      {Engine::KeyOf<EmptyState>(), Empty},     {Engine::KeyOf<PathState>(), Path},
      {Engine::KeyOf<BuilderState>(), Builder}, {Engine::KeyOf<GlobalMapState>(), GlobalMap},
      {Engine::KeyOf<PvpState>(), Pvp},         {Engine::KeyOf<RaidState>(), Raid},
      {Engine::KeyOf<HeistState>(), Heist},     {Engine::KeyOf<CharacterCustomizationState>(), CharacterCustomization},
      {Engine::KeyOf<EquipState>(), Equip},     {Engine::KeyOf<CompletedBuilderState>(), CompletedBuilder},
  };
  for (const auto& [type, group] : groups) {
    if (state && state->Is(type)) return group;
  }
  return std::nullopt;
}

}  // namespace

// Begins to listen to changes of the game state. Each game state, such as the board or the base, has a group of screens
// that are only shown there. Also listens to features that add screens to the groups or remove them. Views and
// presenters are two kinds of screens.
void ViewGroupsController::Init() {
  using Self = ViewGroupsController;
  _subscriptions.clear();
  _subscriptions.push_back(_gameStateMachineModel.OnGameStateChange.Listen(On<&Self::OnSceneStateChanged>(this)));
  _subscriptions.push_back(_uiCommander.OnGroupedViewAdd.Listen(On<&Self::TryAddViewToGroup>(this)));
  _subscriptions.push_back(_uiCommander.OnGroupedViewRemove.Listen(On<&Self::TryRemoveViewFromGroup>(this)));
  _subscriptions.push_back(_uiCommander.OnGroupedPresenterAdd.Listen(On<&Self::TryAddPresenterToGroup>(this)));
  _subscriptions.push_back(_uiCommander.OnGroupedPresenterRemove.Listen(On<&Self::TryRemovePresenterFromGroup>(this)));
}

void ViewGroupsController::Clear() {
  _views = _presenters = {};
  _subscriptions.clear();
}

// Called when the game has gone from one state to another, for example from the board to the base. Hides the screens
// that belong to the state that was left, and shows those of the one that was entered.
void ViewGroupsController::OnSceneStateChanged(IState* previous, IState& next) {
  const std::optional<ViewModelGroup> leftGroup = GroupOf(previous);
  const std::optional<ViewModelGroup> enteredGroup = GroupOf(&next);
  for (Screens* screens : {&_views, &_presenters}) {  // the two kinds of screens, which are kept apart
    if (leftGroup) screens->HideGroup(*leftGroup);
    if (enteredGroup) screens->ShowGroup(*enteredGroup);
  }
}

void ViewGroupsController::TryAddViewToGroup(BindingViewModel& viewModel, ViewModelGroup group) {
  if (_views.TryAdd({viewModel, group})) return;
  Engine::Logger::LogWarning("ViewGroupsController already contains " + Framework::TypeName(typeid(viewModel)));
}

// Adds a screen to a group. Returns false if the screen is in a group already.
bool ViewGroupsController::Screens::TryAdd(Member member) {
  std::erase_if(Grouped, [](const Member& known) { return known.Screen.IsGone(); });
  if (std::ranges::find(Grouped, member) != Grouped.end()) return false;
  Grouped.push_back(std::move(member));
  return true;
}

void ViewGroupsController::Screens::Remove(const Member& member) {
  std::erase(Grouped, member);
  std::erase(Hidden, member);
}

// Hides the screens of a group that are shown, and remembers them for ShowGroup.
void ViewGroupsController::Screens::HideGroup(ViewModelGroup group) {
  for (const Member& member : std::vector(Grouped)) {  // a copy, because hiding a screen may remove it from its group
    if (member.Group != group || !member.Screen.IsShown()) continue;

    // Some presenters leave their group when they are hidden, and this also removes them from `Hidden`. So hide the
    // screen first, and add it to `Hidden` after that.
    member.Screen.SetShown(false, /*isAnimated=*/true);
    Hidden.push_back(member);
  }
}

// Shows the screens of a group again that HideGroup has hidden.
void ViewGroupsController::Screens::ShowGroup(ViewModelGroup group) {
  // Forget the screens before they are shown, for showing one may change the list.
  const std::vector<Member> hidden = Hidden;
  std::erase_if(Hidden, [&](const Member& member) { return member.Group == group; });
  for (const Member& member : hidden) {
    if (member.Group == group) member.Screen.SetShown(true, /*isAnimated=*/true);
  }
}

}  // namespace Zendrik::Game
