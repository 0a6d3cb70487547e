#include "Zendrik.Scripts/World/Cards/FingerClipHelper.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// Starts to repeat the action of the button, until Stop is called.
void FingerClipHelper::StartHold() {
  if (_scenario) return;  // the button is already held
  _counter = 0;
  _duration = 0;
  _firstFrame = Engine::Time::Frame();

  // This scenario never finishes by itself. As long as it is played, UpdateTick is called in each frame, and the game
  // waits.
  const auto update = [this] {
    UpdateTick();
    return false;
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
  // The time of the first frame has passed before the player pressed the button.
  const bool isFirstFrame = Engine::Time::Frame() == _firstFrame;
  if (_isPaused || isFirstFrame) return;

  _duration += Engine::Time::Delta();  // the seconds since the last repetition
  if (_duration <= SecondsToNext()) return;
  _duration = 0;
  ++_counter;  // how often the action was repeated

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
