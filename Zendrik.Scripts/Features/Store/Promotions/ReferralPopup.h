#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Shows the popup that promises the player energy if they invite friends. The store needs this popup, but the popup
// belongs to the friends' feature, which implements this interface.
class IReferralPopup {
 public:
  // Returns when the player has closed the popup.
  virtual Framework::Awaiter<> ShowReferralPopup() = 0;

 protected:
  ~IReferralPopup() = default;
};

}  // namespace Zendrik::Game
