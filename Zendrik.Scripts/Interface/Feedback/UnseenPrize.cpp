/*
 * Holds the HUD's currency counters still until an award is known, then lets them move while the
 * shared tally Unseen carries its amounts, which the destructor takes out again.
 */
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"

namespace Zendrik::Game {

UnseenPrize::UnseenPrize(IUIFeedbackContext& feedback) : _feedback(feedback) {
  Expect();
}

UnseenPrize::~UnseenPrize() {
  // Without SetAward nothing went into Unseen, so there is no change to announce.
  if (_amounts.empty()) return;
  for (const auto& [counter, amount] : _amounts) _feedback.Unseen[counter] -= amount;
  _feedback.OnUnseenChanged.Call();
}

void UnseenPrize::Expect() {
  _feedback.GlobalCurrencyFlag.AddFlag(_holds);
}

void UnseenPrize::SetAward(const Shared::IAwardResult& award) {
  Shared::ForEach<Shared::CounterReward::Result>(award, [this](const Shared::CounterReward::Result& paid) {
    _amounts[paid.Counter.Id()] += paid.GetLongDiff();
    _feedback.Unseen[paid.Counter.Id()] += paid.GetLongDiff();
  });
  _feedback.OnUnseenChanged.Call();
  // Released last, because counters freed before Unseen is filled could show the prize too early.
  _feedback.GlobalCurrencyFlag.RemoveFlag(_holds);
}

}  // namespace Zendrik::Game
