#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"

namespace Zendrik::Shared {
struct IAwardResult;
}

namespace Zendrik::Game {

// A prize whose screen may have to wait. The HUD counts it in when that comes up, however much is played meanwhile:
//
//   auto unseen = std::make_shared<UnseenPrize>(_feedback);  // from here on no counter moves ...
//   const Shared::IMakeResult made = action.Make(_user);
//   if (made.IsLeft()) return;
//   unseen->SetAward(*made.AsRight().AwardResult);           // ... and from here on all do, but without the prize
//   co_await _rewardScreen.ShowAward(*made.AsRight().AwardResult, {.TitleKey = "gift_title"}, std::move(unseen));
//
// Awards that share a screen share one of these, or it would count all but the last in as it comes up.
class UnseenPrize {
 public:
  explicit UnseenPrize(IUIFeedbackContext& feedback);
  ~UnseenPrize();
  UnseenPrize(const UnseenPrize&) = delete;
  UnseenPrize& operator=(const UnseenPrize&) = delete;

  // Once more for each further award, before it is paid.
  void Expect();
  void SetAward(const Shared::IAwardResult& award);

 private:
  IUIFeedbackContext& _feedback;
  Shared::ConstFlag _holds{true};
  IUIFeedbackContext::Amounts _amounts;
};

}  // namespace Zendrik::Game
