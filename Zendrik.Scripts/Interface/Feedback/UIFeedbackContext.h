#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Zendrik::Game {

// Features tell the HUD by these flags and events when it has to wait. Several features can use the same flag (see
// Flags.h). There are two such objects: one while the game is being loaded, and another one afterwards.
struct IUIFeedbackContext {
  // While this is true, the counters of energy, supplies and so on don't change.
  Shared::OrFlag GlobalCurrencyFlag{false};
  // Call this to let the counters show the present values once, although GlobalCurrencyFlag is true.
  Tools::Trigger ShowIntermediateValue;

  // While this is true, no widget comes up. Widgets are the panels that appear over the HUD for a few seconds.
  Shared::OrFlag GlobalWidgetsFlag{false};
  Tools::Trigger OnWidgetEnqueue, OnWidgetsQueueComplete;
  bool WidgetsQueueIsActive = false;

  // While this is true, the badges on the buttons of the bottom panel keep their numbers.
  Shared::OrFlag GlobalNotificationsFlag{false};
};
using PlugUIFeedbackContext = IUIFeedbackContext;

}  // namespace Zendrik::Game
