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
  // Lists who is showing rewards now. Whoever shows rewards can add a name, and must remove it afterwards. The
  // animations of the base wait until the list is empty.
  std::vector<std::string> WaitProcessSources;
  // Raised only once: the first time that an animation has to wait.
  mutable Framework::Event<> StartProcess;

  bool IsWaitProcess() const { return !WaitProcessSources.empty(); }
  // Returns whether rewards are being shown, so that the animations of the base have to wait. The first time that this
  // is so, also raises StartProcess.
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
