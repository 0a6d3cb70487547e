#pragma once

#include "Orvane.Tools/Reactive/Trigger.h"
#include "Zendrik.Scripts/Session/Errors/ExceptionParameters.h"

namespace Zendrik::Game {

// Every error that must stop the game is passed to Process, and a dialog shows it to the player.
class ExceptionsModel {
 public:
  void Process(const ExceptionParameters& error) { _received.Call(error); }
  const Tools::Trigger1<ExceptionParameters>& ExceptionReceived() const { return _received; }

 private:
  Tools::Trigger1<ExceptionParameters> _received;
};

}  // namespace Zendrik::Game
