// What a session does before the game of a new player begins: they make their survivor while the device is measured,
// and see the intro.

#include <fmt/format.h>

#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/FirstLaunch/CustomizeScreen.h"
#include "Zendrik.Scripts/Features/FirstLaunch/IntroVideo.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Analytics/Performance.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"
#include "Zendrik.Scripts/Session/Scenes/SceneManager.h"
#include "Zendrik.Scripts/World/Characters/Looks/CharacterCustomizeBuilderFacade.h"
#include "Zendrik.Scripts/World/Environment/Grass.h"

namespace Zendrik::Game {

struct BenchSceneRoot : Engine::Component {
  Ref<Game::GrassRenderingSystemMono> GrassRenderingSystemMono;

  void OnStarted() override {
    if (GrassRenderingSystemMono) GrassRenderingSystemMono->Init();
  }

  static constexpr Members<&BenchSceneRoot::GrassRenderingSystemMono> DeclareFields{};
};

struct ZendrikFirstLaunchBenchmark {
  // Of the last ten frames of a second.
  static Awaiter<int> GetFpsPercentile(CancellationToken token, int percentile) {
    for (int skipped = 0; skipped < 3; ++skipped) co_await Engine::NextFrame(token);
    FpsStatisticModel rates(10);
    for (float left = 1; left > 0; left -= Engine::Time::Delta()) {
      co_await Engine::NextFrame(token);
      if (const float seconds = Engine::Time::UnscaledDelta(); seconds > 0) rates.AddFps(std::floor(1 / seconds));
    }
    co_return Framework::ToInteger(std::ceil(rates.GetPercentile(percentile)));
  }
};

struct IFirstInitialSessionStep : virtual Service {
  virtual Awaiter<> Execute(CancellationToken token) = 0;
};

class FirstLaunchInitializeStep final : public IFirstInitialSessionStep {
 public:
  FirstLaunchInitializeStep(SceneManager& scenes, CustomizeScreenViewModel& screen,
                            GameLoadingStateProvider& loadingState, DeviceQualitySettingModel& quality,
                            Shared::IUser& user, ClientData& clientData, AnalyticsModel& analytics)
      : _scenes(scenes),
        _screen(screen),
        _loadingState(loadingState),
        _quality(quality),
        _user(user),
        _clientData(clientData),
        _analytics(analytics) {}

  // It is called off only with its session, whose scenes are all closed then.
  Awaiter<> Execute(CancellationToken token) override {
    const SceneContainer bench = co_await _scenes.OpenScene(LoadSceneDescription("Bench"));
    if (token.IsCancelled()) co_return;
    _screen.Show();
    _loadingState.GameLoadingState.SetValue(GameLoadStateType::FirstLaunchInitialize);
    UpdateQualityTier(co_await ZendrikFirstLaunchBenchmark::GetFpsPercentile(token, 50));
    co_await _scenes.CloseSceneAsync(bench);

    // Until it has faded away: what follows takes its scene.
    while (_screen.IsShown() || _screen.HasTemplateInstance()) co_await Engine::NextFrame(token);
    if (token.IsCancelled() || _screen.IsDisposed()) co_return;
    _user.Metadata().Actions.Get("equip_prison_set").Make(_user);
    _clientData.SelfCustomizationBuilder->CharacterBodyPartBuilder.ClearGenderCache();
  }

 private:
  void UpdateQualityTier(int fpsPercentile50) {
    const QualityTier before = _quality.CurrentProfile().QualityTier;
    const QualityTier tier = fpsPercentile50 > 15  ? before
                             : fpsPercentile50 > 7 ? QualityTier::Low
                                                   : QualityTier::UltraLow;
    if (tier != before) {
      Engine::Logger::Log(fmt::format("switch graphic profile to {0}", tier == QualityTier::Low ? "Low" : "UltraLow"),
                          "client");
      _quality.SetQuality(tier);
    }
    _analytics.SendFpsStartAnalytics(tier, tier != before);
  }

  SceneManager& _scenes;
  CustomizeScreenViewModel& _screen;
  GameLoadingStateProvider& _loadingState;
  DeviceQualitySettingModel& _quality;
  Shared::IUser& _user;
  ClientData& _clientData;
  AnalyticsModel& _analytics;
};

class ShowIntroStep final : public IFirstInitialSessionStep {
 public:
  ShowIntroStep(IntroVideoViewModel& intro, UIViewModelService& viewModels) : _intro(intro), _viewModels(viewModels) {}

  Awaiter<> Execute(CancellationToken) override {
    if (StaticOptions::TestEnvironment) co_return;
    const Awaiter<> ended = _intro.WaitForEndOfVideo();
    _intro.Show([&intro = _intro] { intro.Play(); });
    co_await ended;
    co_await _intro.HideAfter(1.5f);
    _viewModels.Destroy(_intro);
  }

 private:
  IntroVideoViewModel& _intro;
  UIViewModelService& _viewModels;
};

class FirstLaunchGameLoader final : public IInitialStepsLoader {
 public:
  FirstLaunchGameLoader(All<IFirstInitialSessionStep> steps, Shared::IUser& user)
      : _steps(std::move(steps)), _user(user) {}

  Awaiter<> Execute(CancellationToken token) override {
    if (_user.GetCounter("first_customization_complete").Amount() != 0) co_return;
    for (IFirstInitialSessionStep& step : _steps) {
      co_await step.Execute(token);
      if (token.IsCancelled()) co_return;
    }
  }

 private:
  const All<IFirstInitialSessionStep> _steps;
  Shared::IUser& _user;
};

namespace {
const Register<BenchSceneRoot> classes;
const Services<FirstLaunchInitializeStep, ShowIntroStep, FirstLaunchGameLoader> services;
}  // namespace

}  // namespace Zendrik::Game
