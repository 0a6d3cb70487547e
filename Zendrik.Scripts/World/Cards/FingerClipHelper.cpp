#include "Zendrik.Scripts/World/Cards/FingerClipHelper.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// While the player holds a button, its action is repeated.
void FingerClipHelper::StartHold() {
  if (_scenario) return;  // the button is already held
  _counter = 0;
  _duration = 0;
  _firstFrame = Engine::Time::Frame();

  // A scenario is called in each frame, and because of needWait, the game waits meanwhile. This one lasts until Stop
  // ends it.
  const auto update = [this] {
    UpdateTick();
    return false;  // the scenario hasn't finished
  };
  _scenario = std::make_shared<CustomScenario>(update, /*needWait=*/true);
  _scenarios.Add(_scenario);
}

void FingerClipHelper::Stop() {
  const ScenarioPtr scenario = std::exchange(_scenario, nullptr);
  if (scenario) scenario->ForceDestroy();
}

// Called in each frame while the player holds a button. Repeats the action of the button, faster and faster.
void FingerClipHelper::UpdateTick() {
  // Delta returns the seconds since the frame before, when the player hadn't pressed the button yet.
  const bool isFirstFrame = Engine::Time::Frame() == _firstFrame;
  if (_isPaused || isFirstFrame) return;

  // _duration holds the seconds since the last repetition.
  _duration += Engine::Time::Delta();
  if (_duration <= SecondsToNext()) return;
  _duration = 0;
  ++_counter;  // SecondsToNext returns less after each repetition

  // The event is raised last, because a listener may stop the hold, start another one, or destroy this helper.
  FireTrigger.Raise();
}

// With the default settings, these are 0.45, 0.37, 0.29, 0.21, and then always 0.2.
float FingerClipHelper::SecondsToNext() const {
  const bool isFirst = _counter == 0;
  if (isFirst) return _settings.StartDelay;
  return std::max(_settings.MinDelay, _settings.StartDelay - _settings.StepValue * static_cast<float>(_counter));
}

}  // namespace Zendrik::Game
