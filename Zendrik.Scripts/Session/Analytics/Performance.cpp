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

// Measures the frame rate while the player stays on the board, or in one of the bases that AnalyticsConfig lists.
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

  // `_stay` is the present visit to the board or a base. It is empty in places where nothing is measured.
  void ScopeTick() override {
    // The player has gone from one place to another, such as from the board to the base.
    if (_hasSwitched) {
      _hasSwitched = false;
      EndStay();
      BeginStay();
    }
    if (!_stay) return;

    const float frameSeconds = Engine::Time::UnscaledDelta();
    if (frameSeconds > 0) _stay->Fps.AddFps(std::trunc(1 / frameSeconds));

    _stay->SecondsSinceReport += Engine::Time::Delta();
    if (_stay->SecondsSinceReport < SendInterval) return;
    SendFpsAnalytics();
    _stay->SecondsSinceReport = 0;
  }

  void Dispose() override {
    _switches = {};
    EndStay();
  }

 private:
  static constexpr float SendInterval = 60;  // seconds

  // One visit to the board or a base, while the frame rate is measured.
  struct Stay {
    bool IsInBase;
    bool IsSentOnClose = false;  // whether the last report of this visit has already been sent
    float SecondsSinceReport = 0;
    FpsStatisticModel Fps{100};
  };

  void OnGameStateChanged(IState*, IState&) { _hasSwitched = true; }

  // The last report is sent at once, so that it doesn't count the frames in which the player leaves the base.
  void OnBuilderClosed() {
    if (!_stay || !_stay->IsInBase) return;
    SendFpsAnalytics();
    _stay->IsSentOnClose = true;
  }

  void BeginStay() {
    if (!_quality) return;  // the reports contain the quality setting
    const bool isInListedBase =
        _states.IsIn<BuilderState>() && _config && _config->IsTestBuilder(AnalyticsHelper::CurrentBuilderId(_user));
    if (isInListedBase || _states.IsIn<PathState>()) _stay = Stay{.IsInBase = isInListedBase};
  }

  // Players often leave a base sooner than the next report would come, so it is sent now.
  void EndStay() {
    const bool needsReport = _stay && _stay->IsInBase && !_stay->IsSentOnClose;
    if (needsReport) SendFpsAnalytics();
    _stay.reset();
  }

  // The percentile of 10, for instance, is the frame rate that the slowest 10 percent of the frames don't exceed.
  void SendFpsAnalytics() {
    const std::string location =
        _stay->IsInBase ? AnalyticsHelper::CurrentBuilderId(_user) : AnalyticsHelper::CurrentPathId(_user);
    const auto roundUp = [](float fps) { return static_cast<int>(std::ceil(fps)); };
    const FpsStatisticModel& fps = _stay->Fps;
    _analytics.SendFpsAnalytics(location, _quality->CurrentProfile().QualityTier, roundUp(fps.GetAverageFps()),
                                roundUp(fps.GetPercentile(10)), roundUp(fps.GetPercentile(50)),
                                roundUp(fps.GetPercentile(90)));
  }

  Shared::IUser& _user;
  const GameStateMachineModel& _states;
  AnalyticsModel& _analytics;
  const AnalyticsConfig* _config;
  const DeviceQualitySettingModel* _quality;
  BuilderCloseButton& _builderScreen;
  bool _hasSwitched = true;   // whether the game state has changed since the last tick
  std::optional<Stay> _stay;  // empty where nothing is measured
  Framework::Subscription _switches, _closes;
};

const Engine::Register<AnalyticsConfig> classes;
const Services<BuilderCloseButton, StatesPerformanceAnalyticsController> services;

}  // namespace Zendrik::Game
