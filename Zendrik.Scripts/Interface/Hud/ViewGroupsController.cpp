#include "Zendrik.Scripts/Interface/Hud/ViewGroupsController.h"

#include <algorithm>
#include <optional>

#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

// Most game states, such as the board or the base, have a group of screens, which are shown only there. The inventory
// and the repair of the base have none.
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

// Most game states, such as the board or the base, have a group of screens. They are hidden when the player leaves the
// state, and shown again when the player comes back. Views and presenters are two kinds of screens.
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

// ShowGroup shows these screens again.
void ViewGroupsController::Screens::HideGroup(ViewModelGroup group) {
  for (const Member& member : std::vector(Grouped)) {  // a copy, because hiding a screen may remove it from its group
    if (member.Group != group || !member.Screen.IsShown()) continue;

    // Some presenters leave their group when they are hidden, and this also removes them from `Hidden`. So hide the
    // screen first, and add it to `Hidden` after that.
    member.Screen.SetShown(false, /*isAnimated=*/true);
    Hidden.push_back(member);
  }
}

// Shows the screens again that HideGroup has hidden.
void ViewGroupsController::Screens::ShowGroup(ViewModelGroup group) {
  // Forget the screens before they are shown, for showing one may change the list.
  const std::vector<Member> hidden = Hidden;
  std::erase_if(Hidden, [&](const Member& member) { return member.Group == group; });
  for (const Member& member : hidden) {
    if (member.Group == group) member.Screen.SetShown(true, /*isAnimated=*/true);
  }
}

}  // namespace Zendrik::Game
