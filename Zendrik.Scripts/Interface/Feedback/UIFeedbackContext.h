#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Zendrik::Game {

// Where screens announce that something plays for which the HUD has to wait. The load scope has one, the lobby another.
struct IUIFeedbackContext {
  // The counters of the currencies stay at what they show.
  Shared::OrFlag GlobalCurrencyFlag{false};
  // They show the present values once, although they are held.
  Tools::Trigger ShowIntermediateValue;

  // No widget comes up: a blocking screen is shown.
  Shared::OrFlag GlobalWidgetsFlag{false};
  Tools::Trigger OnWidgetEnqueue, OnWidgetsQueueComplete;
  bool WidgetsQueueIsActive = false;

  // Notifications wait.
  Shared::OrFlag GlobalNotificationsFlag{false};
};
using PlugUIFeedbackContext = IUIFeedbackContext;

}  // namespace Zendrik::Game
