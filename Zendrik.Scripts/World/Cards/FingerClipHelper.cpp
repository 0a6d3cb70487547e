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
// repeated. The delay before the next repetition gets shorter each time.
void FingerClipHelper::UpdateTick() {
  // The first frame isn't counted, because its time has passed before the player pressed the button. If it were
  // counted, a listener that starts the hold again in a long frame would be called again at once, without end.
  const bool isFirstFrame = Engine::Time::Frame() == _firstFrame;
  if (_isPaused || isFirstFrame) return;

  // _counter says how often the action was repeated. The first delay is always StartDelay, even if MinDelay is longer.
  _duration += Engine::Time::Delta();
  float delay = _settings.StartDelay - _settings.StepValue * static_cast<float>(_counter);
  if (_counter > 0) delay = std::max(_settings.MinDelay, delay);
  if (_duration <= delay) return;

  ++_counter;
  _duration = 0;
  // The event is raised last, because a listener may stop the hold, start another one, or destroy this helper.
  FireTrigger.Raise();
}

}  // namespace Zendrik::Game
