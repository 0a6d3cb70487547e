#pragma once

#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

namespace Zendrik::Game {

// The error bus: every failure that must stop the player goes through here. It keeps nothing, so an error that comes
// while nobody listens is lost.
class ExceptionsModel {
 public:
  void Process(const ExceptionParameters& error) { _received.Call(error); }
  const Tools::Trigger1<ExceptionParameters>& ExceptionReceived() const { return _received; }

 private:
  Tools::Trigger1<ExceptionParameters> _received;
};

}  // namespace Zendrik::Game
