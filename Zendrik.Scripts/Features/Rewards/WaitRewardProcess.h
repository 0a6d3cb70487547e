#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Zendrik::Game {

// Holds a scenario back while rewards are still to be shown.
class WaitRewardProcess : public IProcessableObject {
 public:
  // An id for each of those who hold the wait.
  std::vector<std::string> WaitProcessSources;
  // Once in its life: when it is first found waiting.
  mutable Framework::Event<> StartProcess;

  bool IsWaitProcess() const { return !WaitProcessSources.empty(); }
  bool IsCurrentProcess() const override {
    if (IsWaitProcess() && !std::exchange(_isStarted, true)) StartProcess.Raise();
    return IsWaitProcess();
  }
  // It can't be hurried.
  void SpeedUp() override {}

 private:
  mutable bool _isStarted = false;
};

}  // namespace Zendrik::Game
