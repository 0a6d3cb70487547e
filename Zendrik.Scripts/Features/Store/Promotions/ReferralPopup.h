#pragma once

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// The popup that promises energy for invited friends, as the store sees it. A service of the session.
class IReferralPopup {
 public:
  virtual Framework::Awaiter<> ShowReferralPopup() = 0;

 protected:
  ~IReferralPopup() = default;
};

}  // namespace Zendrik::Game
