#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game {

// Makes the scenarios of the base wait while rewards are being shown. A scenario is something that is played there,
// such as an animation.
class WaitRewardProcess : public IProcessableObject {
 public:
  // Whoever shows rewards can add an id here, and must remove it afterwards. The scenarios wait until the list is
  // empty.
  std::vector<std::string> WaitProcessSources;
  // Raised only once: the first time that a scenario has to wait.
  mutable Framework::Event<> StartProcess;

  bool IsWaitProcess() const { return !WaitProcessSources.empty(); }
  // Called by the base's scenarios again and again. Returns whether they have to wait now. The first time that they
  // have to, this also raises StartProcess.
  bool IsCurrentProcess() const override {
    const bool isFirstWait = IsWaitProcess() && !_isStarted;
    if (isFirstWait) {
      _isStarted = true;
      StartProcess.Raise();
    }
    return IsWaitProcess();
  }
  // The player can't shorten the wait.
  void SpeedUp() override {}

 private:
  mutable bool _isStarted = false;
};

}  // namespace Zendrik::Game
