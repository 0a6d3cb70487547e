// What a new player sees before the game begins. First, they choose how their character looks. Meanwhile, the game
// measures how fast the device is, and chooses the quality of the graphics. Then they see the intro.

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

// The root of a scene that is only drawn to measure how fast the device is.
struct BenchSceneRoot : Engine::Component {
  Ref<Game::GrassRenderingSystemMono> GrassRenderingSystemMono;

  void OnStarted() override {
    if (GrassRenderingSystemMono) GrassRenderingSystemMono->Init();
  }

  static constexpr Members<&BenchSceneRoot::GrassRenderingSystemMono> DeclareFields{};
};

struct ZendrikFirstLaunchBenchmark {
  // Lets the game run for a second. If `percentile` is 50, returns the median of the last ten frame rates.
  static Awaiter<int> GetFpsPercentile(CancellationToken token, int percentile) {
    constexpr int framesToSkip = 3;  // the first frames take longer, because the scene has just been loaded
    for (int skipped = 0; skipped < framesToSkip; ++skipped) co_await Engine::NextFrame(token);

    FpsStatisticModel rates(10);
    for (float secondsLeft = 1; secondsLeft > 0; secondsLeft -= Engine::Time::Delta()) {
      co_await Engine::NextFrame(token);
      const float frameSeconds = Engine::Time::UnscaledDelta();
      if (frameSeconds > 0) rates.AddFps(std::floor(1 / frameSeconds));
    }
    co_return Framework::ToInteger(std::ceil(rates.GetPercentile(percentile)));
  }
};

// One of the things that a new player sees before the game begins, such as the intro.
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

  // The player chooses how their character looks. Meanwhile, the game measures how fast the device is.
  Awaiter<> Execute(CancellationToken token) override {
    const SceneContainer bench = co_await _scenes.OpenScene(LoadSceneDescription("Bench"));  // only to measure it
    if (token.IsCancelled()) co_return;  // the session ends, and closes the scene

    _screen.Show();
    // Report that the player can use the game, although it isn't fully loaded.
    _loadingState.GameLoadingState.SetValue(GameLoadStateType::FirstLaunchInitialize);

    const int medianFps = co_await ZendrikFirstLaunchBenchmark::GetFpsPercentile(token, 50);
    UpdateQualityTier(medianFps);
    co_await _scenes.CloseSceneAsync(bench);

    // Wait until the player has closed the screen, and until it has faded out: the intro comes next, and would hide the
    // character behind the screen too early.
    while (_screen.IsShown() || _screen.HasTemplateInstance()) co_await Engine::NextFrame(token);
    const bool hasSessionEnded = token.IsCancelled() || _screen.IsDisposed();
    if (!hasSessionEnded) FinishCharacter();  // so that the player isn't asked again at the next start
  }

 private:
  // Called when the player has chosen how the character looks.
  void FinishCharacter() {
    // This action remembers that the player has a character now, so that this screen isn't shown at the next start.
    // Despite its name, it changes no clothes.
    _user.Metadata().Actions.Get("equip_prison_set").Make(_user);

    // While the player was choosing, parts of the body were loaded for both genders. Forget those that aren't needed.
    _clientData.SelfCustomizationBuilder->CharacterBodyPartBuilder.ClearGenderCache();
  }

  void UpdateQualityTier(int fpsPercentile50) {
    const QualityTier before = _quality.CurrentProfile().QualityTier;
    QualityTier tier = before;
    if (fpsPercentile50 <= 15) tier = QualityTier::Low;
    if (fpsPercentile50 <= 7) tier = QualityTier::UltraLow;

    const bool hasChanged = tier != before;
    if (hasChanged) {
      Engine::Logger::Log(fmt::format("switch graphic profile to {0}", tier == QualityTier::Low ? "Low" : "UltraLow"),
                          "client");
      _quality.SetQuality(tier);
    }
    _analytics.SendFpsStartAnalytics(tier, hasChanged);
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

    // Play may end the film at once, if it can't be played. So begin to wait before that.
    const Awaiter<> ended = _intro.WaitForEndOfVideo();
    _intro.Show([&intro = _intro] { intro.Play(); });
    co_await ended;
    co_await _intro.HideAfter(/*seconds=*/1.5f);  // after the film, a last word is shown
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
    if (_user.GetCounter("first_customization_complete").Amount() != 0) co_return;  // not a new player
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
