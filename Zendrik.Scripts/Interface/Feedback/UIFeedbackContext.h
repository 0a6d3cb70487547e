#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Orvane.Tools/Reactive/Trigger.h"

namespace Zendrik::Game {

// Where screens announce that something plays for which the HUD has to wait. The load scope has one, the lobby another.
struct IUIFeedbackContext {
  // The counters of the currencies stay at what they show.
  Shared::OrFlag GlobalCurrencyFlag{false};
  // They show the present values once, although they are held.
  Tools::Trigger ShowIntermediateValue;
  // So much supply lay on a reward screen that has been collected, and goes.
  Tools::Trigger1<std::int64_t> OnSupplyCollected;

  // What the player has, but has not been shown yet, by counter: the counters leave it out. An UnseenPrize tells it.
  using Amounts = std::map<std::string, std::int64_t, std::less<>>;
  Amounts Unseen;
  Tools::Trigger OnUnseenChanged;

  // No widget comes up: a blocking screen is shown.
  Shared::OrFlag GlobalWidgetsFlag{false};
  Tools::Trigger OnWidgetEnqueue, OnWidgetsQueueComplete;
  bool WidgetsQueueIsActive = false;

  // Notifications wait.
  Shared::OrFlag GlobalNotificationsFlag{false};
};
using PlugUIFeedbackContext = IUIFeedbackContext;

}  // namespace Zendrik::Game
