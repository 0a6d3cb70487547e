// The steps that load the screens and scenes when a session starts.

#include "Orvane.Framework/Promises/Together.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Interface/Hud/UIStateMachine.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Running/SessionSteps.h"
#include "Zendrik.Scripts/Session/Scenes/SceneProvider.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/Start/Loading/LoadProgressModel.h"

namespace Zendrik::Game {
namespace {

// `name` is, for example, "PathSceneProvider".
template <class Base>
Base& ServiceCalled(Engine::Scope& scope, std::string_view name) {
  const Engine::ServiceClass* const service = Engine::ServiceClass::Find(name);
  if (!service) throw Framework::KeyNotFoundError("There is no service " + std::string(name) + ".");
  return scope.Resolve<Base>(*service);
}

}  // namespace

class InitUIElementsStep final : public IInitialSessionStep {
 public:
  explicit InitUIElementsStep(Engine::Scope& session) : _session(session) {}

  // Loads the views of these screens now, so that the player needn't wait when they first open one.
  Awaiter<> Execute(CancellationToken) override {
    std::vector<Awaiter<>> loads;
    for (const char* name : {"TrophyCongratulationsPopupUIPresenter", "BuilderScreenUIPresenter",
                             "CompletedBuilderScreenUIPresenter", "WeaponScreenUIPresenter", "ChatUIPresenter",
                             "CollectionWindowUIPresenter", "PveEventPopUpWindowUIPresenter", "TopPanelUIPresenter"}) {
      loads.push_back(Instantiate(ServiceCalled<SingletonUIPresenterBase>(_session, name)));
    }
    return Framework::AllOf(std::move(loads));
  }

 private:
  Awaiter<> Instantiate(SingletonUIPresenterBase& presenter) { co_await presenter.CreateInstanceIfRequiredAsync({}); }

  Engine::Scope& _session;
};

class LoadScenesStep final : public IInitialSessionStep {
 public:
  LoadScenesStep(Engine::Scope& session, ZendrikStateMachine& stateMachine, GameManager& manager,
                 LoadProgressModel& progress, ClientData& clientData, Shared::IUser& user, UIStateMachine& interface)
      : _session(session), _progress(progress), _clientData(clientData), _user(user), _interface(interface) {
    manager.ZendrikStateMachine = &stateMachine;
  }

  // One of the first steps of a session: loads the scenes of the game, such as the board and the base.
  Awaiter<> Execute(CancellationToken) override {
    // The intro later hides the scene in which new players create their character, and finds it by this pointer.
    _clientData.CharacterCustomizationProvider = &ServiceCalled<ISceneProvider>(_session, CustomizationScene);

    // In the state Default, the HUD hides and shows screens by itself, such as when the player enters the base.
    _interface.SwitchState(UIStateID::Default);
    return LoadAll();
  }

 private:
  // The scene in which a new player makes their survivor, by the class that loads it.
  static constexpr std::string_view CustomizationScene = "CharacterCustomizationSceneProvider";

  Awaiter<> LoadAll() {
    std::vector<Awaiter<>> loads;
    for (const std::string_view scene : LoadProgressModel::MainScenes) loads.push_back(Load(scene));

    // New players first create their character, in a scene of its own.
    const bool hasCharacter = _user.GetCounter("first_customization_complete").Amount() != 0;
    if (hasCharacter) {
      _progress.TryRemoveSceneProgress(CustomizationScene);  // the progress bar must not wait for this scene
    } else {
      loads.push_back(Load(CustomizationScene));
    }
    return Framework::AllOf(std::move(loads));
  }

  // `scene` is the name of the class that loads the scene, such as "PathSceneProvider".
  Awaiter<> Load(std::string_view scene) {
    ISceneProvider& provider = ServiceCalled<ISceneProvider>(_session, scene);
    _progress.TryAddSceneProgress(scene);
    const LoadProgress report = _progress.ReporterOf(scene);
    co_await provider.Load(report);
    constexpr float allLoaded = 1;           // PercentProgress goes from 0 to 1
    report({.PercentProgress = allLoaded});  // the loader may not have reported anything
  }

  Engine::Scope& _session;
  LoadProgressModel& _progress;
  ClientData& _clientData;
  Shared::IUser& _user;
  UIStateMachine& _interface;
};

// Checks whether the tutorial is complete, but does nothing with the result.
class TutorialInitStep final : public IInitialSessionStep {
 public:
  explicit TutorialInitStep(Shared::IUser& user) : _user(user) {}

  Awaiter<> Execute(CancellationToken) override {
    Shared::TutorialCompleteRequirement().IsMet(_user);
    co_return;
  }

 private:
  Shared::IUser& _user;
};

// Queues the popups that the player sees at the start of a session, such as the daily gift.
class InitialPopUpStep final : public IInitialSessionStep {
 public:
  InitialPopUpStep(Shared::IUser& user, PopupManager& popups, All<ICanShowAtStartSessionUI> screens)
      : _user(user), _popups(popups), _screens(std::move(screens)) {}

  Awaiter<> Execute(CancellationToken) override {
    if (_user.GetStoryLine("tutorial").TryGetActiveStep()) co_return;
    for (ICanShowAtStartSessionUI& screen : _screens) {
      if (auto popup = screen.GetPopupExecutor()) _popups.AddRootPopup(std::move(popup));
    }
  }

 private:
  Shared::IUser& _user;
  PopupManager& _popups;
  const All<ICanShowAtStartSessionUI> _screens;
};

const Services<InitUIElementsStep, LoadScenesStep, TutorialInitStep, InitialPopUpStep> services;

}  // namespace Zendrik::Game
