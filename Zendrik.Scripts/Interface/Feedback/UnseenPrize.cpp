#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"

#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"

namespace Zendrik::Game {

UnseenPrize::UnseenPrize(IUIFeedbackContext& feedback) : _feedback(feedback) {
  _feedback.GlobalCurrencyFlag.AddFlag(_holds);
}

UnseenPrize::~UnseenPrize() {
  Add(-1);
}

void UnseenPrize::SetAward(const Shared::IAwardResult& award) {
  Shared::ForEach<Shared::CounterReward::Result>(
      award, [this](const Shared::CounterReward::Result& paid) { _amounts[paid.Counter.Id()] += paid.GetLongDiff(); });
  Add(1);
  _feedback.GlobalCurrencyFlag.RemoveFlag(_holds);
}

void UnseenPrize::Add(int sign) {
  if (_amounts.empty()) return;
  for (const auto& [counter, amount] : _amounts) _feedback.Unseen[counter] += sign * amount;
  _feedback.OnUnseenChanged.Call();
}

}  // namespace Zendrik::Game
