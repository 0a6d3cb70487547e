#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Fields/Fields.h"

// Repeats the action of a button while the player holds it, faster and faster:
//
//   FingerClipHelper _hold{view.FingerClipSettings, scenarios};   // StartHold at a press, Stop at its end
//   Keep(_hold.FireTrigger.Listen(On<&Card::OnUpgradeClick>(this)));
namespace Zendrik::Game {

class IScenario;
class ScenariosService;

// The delays before each repetition, in seconds.
struct FingerClipSetting {
  float StartDelay = 0.45f;  // before the first one
  float MinDelay = 0.2f;     // the shortest delay
  float StepValue = 0.08f;   // how much shorter each delay is than the one before

  using Self = FingerClipSetting;
  static constexpr Framework::Members<&Self::StartDelay, &Self::MinDelay, &Self::StepValue> DeclareFields;
};

// While the player holds the button, the rest of the game waits, just as it waits for a scenario. So call Stop, or
// destroy the helper, when its screen is hidden.
class FingerClipHelper {
 public:
  FingerClipHelper(const FingerClipSetting& settings, ScenariosService& scenarios)
      : _settings(settings), _scenarios(scenarios) {}
  FingerClipHelper(const FingerClipHelper&) = delete;
  ~FingerClipHelper() { Stop(); }

  // Raised whenever the action of the button has to be repeated.
  Framework::Event<> FireTrigger;

  void StartHold();
  void Stop();
  // If the action was repeated during the last hold, letting go of the button isn't a click.
  bool HasRepeated() const { return _counter > 0; }
  bool IsPaused() const { return _isPaused; }
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }

 private:
  void UpdateTick();
  float SecondsToNext() const;

  FingerClipSetting _settings;
  ScenariosService& _scenarios;
  std::shared_ptr<IScenario> _scenario;
  int _counter = 0;     // how often the action was repeated
  float _duration = 0;  // the seconds since the last repetition
  // UpdateTick does nothing in the frame in which the player pressed the button.
  std::int64_t _firstFrame = 0;
  bool _isPaused = false;
};

}  // namespace Zendrik::Game
