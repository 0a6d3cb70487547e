#pragma once

#include <cstdint>
#include <memory>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Fields/Fields.h"

// Repeats a button's action while the finger stays on it, faster and faster:
//
//   FingerClipHelper _hold{view.FingerClipSettings, scenarios};   // StartHold at a press, Stop at its end
//   Keep(_hold.FireTrigger.Listen(On<&Card::OnUpgradeClick>(this)));
namespace Zendrik::Game {

class IScenario;
class ScenariosService;

// In seconds.
struct FingerClipSetting {
  float StartDelay = 0.45f;
  float MinDelay = 0.2f;
  float StepValue = 0.08f;  // by which each repeat shortens the delay

  using Self = FingerClipSetting;
  static constexpr Framework::Members<&Self::StartDelay, &Self::MinDelay, &Self::StepValue> DeclareFields;
};

// A hold is a scenario that the game waits for, so its owner stops it, or lets it go, when its screen is hidden.
class FingerClipHelper {
 public:
  FingerClipHelper(const FingerClipSetting& settings, ScenariosService& scenarios)
      : _settings(settings), _scenarios(scenarios) {}
  FingerClipHelper(const FingerClipHelper&) = delete;
  ~FingerClipHelper() { Stop(); }

  Framework::Event<> FireTrigger;

  // Nothing changes for a hold that is running.
  void StartHold();
  void Stop();
  // Also after its end, until the next: the release of such a press is no click.
  bool HasRepeated() const { return _counter > 0; }
  bool IsPaused() const { return _isPaused; }
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }

 private:
  void UpdateTick();

  FingerClipSetting _settings;
  ScenariosService& _scenarios;
  std::shared_ptr<IScenario> _scenario;
  int _counter = 0;
  float _duration = 0;
  std::int64_t _firstFrame = 0;
  bool _isPaused = false;
};

}  // namespace Zendrik::Game
