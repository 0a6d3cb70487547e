#pragma once

#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetExecutor.h"

// A short panel on the board which tells the player that they have met another survivor.
namespace Zendrik::Game {

struct PvpNotifyWidgetViewModel : ViewModel<> {};

struct PvpNotifyWidgetUIComponent : ViewComponent {};

struct PvpNotifyWidgetView : ActivationView<PvpNotifyWidgetViewModel, PvpNotifyWidgetUIComponent> {
  using ActivationView::ActivationView;
  void BindViewModel() override {}
};

struct PvpNotifyWidgetUIFactory
    : ViewFactory<PvpNotifyWidgetUIComponent, PvpNotifyWidgetViewModel, PvpNotifyWidgetView> {};

struct PvpNotifyWidgetExecutor : BaseWidgetExecutor {
  PvpNotifyWidgetExecutor(IUIFeedbackContext& feedback, PvpNotifyWidgetViewModel& viewModel);
};

}  // namespace Zendrik::Game
