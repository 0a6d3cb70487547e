#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/BindingViewModel.h"

namespace Zendrik::Game {
namespace {

void AddMenuTargets(Engine::ScopeBuilder& session) {
  for (const Engine::ServiceClass* service : Engine::ServiceClass::Registered()) {
    if (service->IsDerivedFrom(typeid(MenuTarget))) session.Add(*service);
  }
}

// An installer is a list of the services that a session has. The name "MenuTargets" in this list stands for all menu
// targets, so a new one needn't be added there.
const Engine::ServiceGroup menuTargets("MenuTargets", AddMenuTargets, /*covers=*/&typeid(MenuTarget));

}  // namespace

// CoversChanged tells the menu when the window is shown or hidden (`covers`).
MenuTarget::MenuTarget(std::string name, BindingViewModel& window) : MenuTarget(std::move(name)) {
  _window = &window;
  Listen(window.OnShowedStatusChanged, [this](bool covers, BindingViewModel&) { CoversChanged.Raise(covers); });
}

MenuTarget::MenuTarget(std::string name, const Tools::Property<bool>& isShown) : MenuTarget(std::move(name)) {
  Listen(isShown.Changed, [this](const bool&, const bool& covers) { CoversChanged.Raise(covers); });
}

bool MenuTarget::IsLoaded() const {
  return !_window || _window->HasTemplateInstance();
}

std::unique_ptr<NotifyViewModelWithCollector> MenuTarget::MakeBadge(MoreNotifyAggregator& aggregator) {
  return std::make_unique<NotifyViewModelWithCollector>(aggregator);
}

}  // namespace Zendrik::Game
