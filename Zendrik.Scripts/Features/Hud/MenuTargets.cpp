#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"

namespace Zendrik::Game {
namespace {

const Engine::ServiceGroup menuTargets(
    "MenuTargets",
    [](Engine::ScopeBuilder& builder) {
      for (const Engine::ServiceClass* service : Engine::ServiceClass::Registered()) {
        if (service->IsDerivedFrom(typeid(MenuTarget))) builder.Add(*service);
      }
    },
    &typeid(MenuTarget));

}  // namespace

std::unique_ptr<NotifyViewModelWithCollector> MenuTarget::MakeBadge(MoreNotifyAggregator& aggregator) {
  return std::make_unique<NotifyViewModelWithCollector>(aggregator);
}

void MenuTarget::CoverWhile(const Tools::Property<bool>& isShown) {
  Listen(isShown.Changed, [this](const bool&, const bool& covers) { (covers ? Covering : Uncovered).Raise(); });
}

}  // namespace Zendrik::Game
