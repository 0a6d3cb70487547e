#pragma once

#include <functional>
#include <string>

#include "Orvane.Framework/Promises/Awaiter.h"

namespace Zendrik::Game {

// Calls back after so many seconds in place of a clip's event that has not come by then.
class AnimationCallbackWatcher {
 public:
  AnimationCallbackWatcher(float seconds, std::function<void()> callback, std::string label = "UnknownCallback");

  // For the event. False when the time has run out before, and the owner has gone on already.
  bool CompleteFromAnimation();

 private:
  Framework::Awaiter<> Watch(float seconds, std::function<void()> callback);

  std::string _label;
  bool _invoked = false;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
