#include "Zendrik.Scripts/World/Cards/FingerClipHelper.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Called when the player presses a button and holds it. From now on, the action of the button is repeated, until Stop
// is called.
void FingerClipHelper::StartHold() {
  if (_scenario) return;  // the button is already held
  _counter = 0;
  _duration = 0;
  _firstFrame = Engine::Time::Frame();

  // Add a scenario that calls UpdateTick in each frame, and lasts until Stop ends it. Because of needWait, the player
  // makes no step on the board meanwhile.
  const auto update = [this] {
    UpdateTick();
    return false;  // the scenario hasn't finished
  };
  _scenario = std::make_shared<CustomScenario>(update, /*needWait=*/true);
  _scenarios.Add(_scenario);
}

// Called when the player lets go of the button. Its action isn't repeated any more, and the game no longer waits.
void FingerClipHelper::Stop() {
  const ScenarioPtr scenario = std::exchange(_scenario, nullptr);
  if (scenario) scenario->ForceDestroy();
}

// Called in each frame while the player holds the button. Raises FireTrigger whenever the button's action has to be
// repeated.
void FingerClipHelper::UpdateTick() {
  // Don't count the time in the first frame. Delta returns the seconds since the frame before, and the player hadn't
  // pressed the button yet.
  const bool isFirstFrame = Engine::Time::Frame() == _firstFrame;
  if (_isPaused || isFirstFrame) return;

  // Wait until the next repetition is due. _duration holds the seconds since the last one.
  _duration += Engine::Time::Delta();
  if (_duration <= SecondsToNext()) return;
  _duration = 0;
  ++_counter;  // counts the repetitions, which follow each other faster and faster

  // The event is raised last, because a listener may stop the hold, start another one, or destroy this helper.
  FireTrigger.Raise();
}

// Returns how many seconds lie between the last repetition and the next one. They become fewer each time. With the
// default settings, they are 0.45, 0.37, 0.29, 0.21, and then always 0.2.
float FingerClipHelper::SecondsToNext() const {
  const bool isFirst = _counter == 0;
  if (isFirst) return _settings.StartDelay;
  return std::max(_settings.MinDelay, _settings.StartDelay - _settings.StepValue * static_cast<float>(_counter));
}

}  // namespace Zendrik::Game
