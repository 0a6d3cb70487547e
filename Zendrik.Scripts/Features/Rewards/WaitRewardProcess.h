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
  // Whoever shows rewards can add a name here, and must remove it afterwards.
  std::vector<std::string> WaitProcessSources;
  // Raised only once: the first time that an animation has to wait.
  mutable Framework::Event<> StartProcess;

  bool IsWaitProcess() const { return !WaitProcessSources.empty(); }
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
