// Screens are services: objects that live as long as the game or one of its states, such as a session. This file puts
// them into groups, together with the objects that all screens need. The tables in Start/Installers/ add a whole group
// by its name.
#include <set>

#include "Engine/Scopes/Scope.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

using Engine::As;
using Engine::ScopeBuilder;
using Engine::ServiceClass;
using Engine::ServiceGroup;

// Adds screens to the services of a scope, such as a session. `rows` come from Content/Screens/, and each names the
// class of a screen. `base` says which are added: view models or presenters.
void AddScreensOfRows(ScopeBuilder& builder, const std::vector<const ScreenRow*>& rows, const std::type_info& base) {
  std::set<const ServiceClass*> added;
  for (const ScreenRow* row : rows) {
    const ServiceClass* const screen = ServiceClass::FindIgnoringCase(row->Class);  // null if there is no such class
    if (!screen || !screen->IsDerivedFrom(base)) continue;

    // A MultipleUIPresenter is for the items of a list. Code makes as many of them as it needs, so they are not
    // services.
    if (screen->IsDerivedFrom(typeid(MultipleUIPresenterBase))) continue;

    const bool isFirstRowOfClass = added.insert(screen).second;   // a screen with several templates has several rows
    if (isFirstRowOfClass) builder.Add(*screen, As::EntryPoint);  // it is created together with the scope
  }
}

const ServiceGroup screenContext("ScreenContext", [](ScopeBuilder& builder) {
  ScreenContext& context = builder.AddOwned(std::make_unique<ScreenContext>());
  builder.AddInstance(context.Layers(), As::Itself);
  builder.AddInstance<IScreenPlane>(context.Layers(), As::Itself);
  builder.AddInstance(context.BackButton, As::Itself);
  builder.AddInstance(context.Popups, As::Itself);
  builder.AddInstance(context.ViewModels(), As::Itself);
  builder.AddInstance(context.Presenters(), As::Itself);
});

const ServiceGroup primaryViewModels("PrimaryViewModels", [](ScopeBuilder& builder) {
  AddScreensOfRows(builder, ScreenContext::Current().Rows.Primary(), typeid(SingletonViewModelBase));
});

const ServiceGroup blurServices("BlurServices", [](ScopeBuilder& builder) {
  builder.Add<PlugUIFeedbackContext>();
  builder.Add<BlurBackgroundService>();
  builder.Add<BlurController>();
});

const ServiceGroup singleViewModels(
    "SingleViewModels",
    [](ScopeBuilder& builder) {
      AddScreensOfRows(builder, ScreenContext::Current().Rows.Rows(), typeid(SingletonViewModelBase));
    },
    &typeid(BindingViewModel));

const ServiceGroup singlePresenters(
    "SinglePresenters",
    [](ScopeBuilder& builder) {
      AddScreensOfRows(builder, ScreenContext::Current().Rows.Rows(), typeid(UIViewPresenterBase));
    },
    &typeid(UIViewPresenterBase));

// These services create the presenters for the items of lists.
const ServiceGroup multiplePresenters("MultiplePresenters", [](ScopeBuilder& builder) {
  builder.Add<MultipleUIPresenterFactory>();
  builder.Add<MultipleUIPresenterPoolFactory>();
});

}  // namespace
}  // namespace Zendrik::Game
