#include "Zendrik.Scripts/World/Cards/FingerClipHelper.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

void FingerClipHelper::StartHold() {
  if (_scenario) return;
  _counter = 0;
  _duration = 0;
  _firstFrame = Engine::Time::Frame();
  _scenario = std::make_shared<CustomScenario>([this] { return UpdateTick(), false; }, true);
  _scenarios.Add(_scenario);
}

void FingerClipHelper::Stop() {
  if (const ScenarioPtr scenario = std::exchange(_scenario, nullptr)) scenario->ForceDestroy();
}

void FingerClipHelper::UpdateTick() {
  // What the frame in which it begins has lasted was before the hold. A listener that began it anew in a long one would
  // be called without end.
  if (_isPaused || Engine::Time::Frame() == _firstFrame) return;
  _duration += Engine::Time::Delta();
  const float delay = _settings.StartDelay - _settings.StepValue * static_cast<float>(_counter);
  if (_duration <= (_counter == 0 ? delay : std::max(_settings.MinDelay, delay))) return;
  ++_counter;
  _duration = 0;
  // Last, for a listener may stop the hold, start another or destroy the helper.
  FireTrigger.Raise();
}

}  // namespace Zendrik::Game
