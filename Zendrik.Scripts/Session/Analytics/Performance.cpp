#include "Zendrik.Scripts/Session/Analytics/Performance.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

class BuilderState;
class PathState;

void FpsStatisticModel::AddFps(float fps) {
  if (_lastFps.empty()) return;
  _lastFps[_currentIndex] = fps;
  _currentIndex = (_currentIndex + 1) % _lastFps.size();
}

float FpsStatisticModel::GetAverageFps() const {
  if (_lastFps.empty()) return 0;
  return std::accumulate(_lastFps.begin(), _lastFps.end(), 0.f) / static_cast<float>(_lastFps.size());
}

float FpsStatisticModel::GetPercentile(double level) const {
  if (_lastFps.empty()) return 0;
  std::vector<float> sorted = _lastFps;
  std::ranges::sort(sorted);
  const auto index = static_cast<std::size_t>(static_cast<double>(sorted.size()) / 100 * level);
  return sorted[std::min(index, sorted.size() - 1)];
}

bool AnalyticsConfig::IsTestBuilder(const std::string& builderId) const {
  return std::ranges::count(PerfomanceTestBuilders, builderId) > 0;
}

void AnalyticsConfig::DeclareFields(Framework::Fields<AnalyticsConfig> fields) {
  Framework::Members<&AnalyticsConfig::PerfomanceTestBuilders>()(fields);
}

// Measures the frame rate while the player stays on the board or in a listed base, and reports it. A measurement begins
// in the tick after the player has arrived, and stands still while the game is paused.
class StatesPerformanceAnalyticsController final : public IScopeStarter<SessionInstaller>,
                                                   public IScopeTickable<SessionInstaller>,
                                                   public IDisposable {
 public:
  StatesPerformanceAnalyticsController(Shared::IUser& user, const GameStateMachineModel& states,
                                       AnalyticsModel& analytics, const AnalyticsConfig* config,
                                       const DeviceQualitySettingModel* quality, BuilderCloseButton& builderScreen)
      : _user(user),
        _states(states),
        _analytics(analytics),
        _config(config),
        _quality(quality),
        _builderScreen(builderScreen) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    using Self = StatesPerformanceAnalyticsController;
    _switches = _states.OnGameStateChange.Listen(Framework::On<&Self::OnGameStateChanged>(this));
    _closes = _builderScreen.OnClickCloseTrigger.OnCall.Listen(Framework::On<&Self::OnBuilderClosed>(this));
    return Framework::ToAsync();
  }

  void ScopeTick() override {
    if (std::exchange(_hasSwitched, false)) {
      EndStay();
      BeginStay();
    }
    if (!_stay) return;
    if (const float frame = Engine::Time::UnscaledDelta(); frame > 0) _stay->Fps.AddFps(std::trunc(1 / frame));
    _stay->ExpiredTime += Engine::Time::Delta();
    if (_stay->ExpiredTime < SendInterval) return;
    SendFpsAnalytics();
    _stay->ExpiredTime = 0;
  }

  void Dispose() override {
    _switches = {};
    EndStay();
  }

 private:
  static constexpr float SendInterval = 60;

  struct Stay {
    bool IsInBase;
    bool IsSentOnClose = false;
    float ExpiredTime = 0;
    FpsStatisticModel Fps{100};
  };

  void OnGameStateChanged(IState*, IState&) { _hasSwitched = true; }

  void OnBuilderClosed() {
    if (!_stay || !_stay->IsInBase) return;
    SendFpsAnalytics();
    _stay->IsSentOnClose = true;
  }

  void BeginStay() {
    if (!_quality) return;
    const bool isInTestBase =
        _states.IsIn<BuilderState>() && _config && _config->IsTestBuilder(AnalyticsHelper::CurrentBuilderId(_user));
    if (isInTestBase || _states.IsIn<PathState>()) _stay = Stay{isInTestBase};
  }

  void EndStay() {
    if (_stay && _stay->IsInBase && !_stay->IsSentOnClose) SendFpsAnalytics();
    _stay.reset();
  }

  void SendFpsAnalytics() {
    const auto up = [](float fps) { return static_cast<int>(std::ceil(fps)); };
    const FpsStatisticModel& fps = _stay->Fps;
    _analytics.SendFpsAnalytics(
        _stay->IsInBase ? AnalyticsHelper::CurrentBuilderId(_user) : AnalyticsHelper::CurrentPathId(_user),
        _quality->CurrentProfile().QualityTier, up(fps.GetAverageFps()), up(fps.GetPercentile(10)),
        up(fps.GetPercentile(50)), up(fps.GetPercentile(90)));
  }

  Shared::IUser& _user;
  const GameStateMachineModel& _states;
  AnalyticsModel& _analytics;
  const AnalyticsConfig* _config;
  const DeviceQualitySettingModel* _quality;
  BuilderCloseButton& _builderScreen;
  bool _hasSwitched = true;
  std::optional<Stay> _stay;
  Framework::Subscription _switches, _closes;
};

const Engine::Register<AnalyticsConfig> classes;
const Services<BuilderCloseButton, StatesPerformanceAnalyticsController> services;

}  // namespace Zendrik::Game
