#include <functional>
#include <optional>

#include "Engine/Animation/Animator.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

class MovementSpeedProvider : public IMovementSpeedProvider, public IScopeStarter<PathInstaller>, public IDisposable {
 public:
  MovementSpeedProvider(Shared::IUser& user, ClientData& clientData)
      : _isAuto(clientData.IsAutoDiceRoll),
        _speed(user.GetCounter("movement_speed_multiplier")),
        _autoSpeed(user.GetCounter("auto_movement_speed_multiplier")) {}

  const Tools::Property<float>& MovementSpeedMultiplier() const override { return _multiplier; }

  // The character's speed on the board depends on two counters of the player: one is for auto roll, when the game rolls
  // by itself, and the other for all other times. From now on, the speed follows them.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    _speedObserver.emplace(_speed, [this] { UpdateMultiplier(); });
    _autoSpeedObserver.emplace(_autoSpeed, [this] { UpdateMultiplier(); });
    _autoChanged = _isAuto.Changed.Listen(Framework::On<&MovementSpeedProvider::OnAutoChanged>(this));
    UpdateMultiplier();
    co_return;
  }
  void Dispose() override {
    _speedObserver.reset();
    _autoSpeedObserver.reset();
    _autoChanged = {};
  }

 private:
  void OnAutoChanged(bool, bool) { UpdateMultiplier(); }
  void UpdateMultiplier() {
    Shared::ICounterData& speed = _isAuto.Value() ? _autoSpeed : _speed;
    _multiplier.SetValue(static_cast<float>(speed.DoubleAmount()));
  }

  const Tools::Property<bool>& _isAuto;
  Shared::ICounterData &_speed, &_autoSpeed;
  Tools::Property<float> _multiplier{1};
  std::optional<Shared::SharedDataObserver> _speedObserver, _autoSpeedObserver;
  Framework::Subscription _autoChanged;
};

// Lets the character's running animation play faster when the character moves faster.
class MovementSpeedAnimatorController : public IStateActivatable<PathState> {
 public:
  MovementSpeedAnimatorController(IMovementSpeedProvider& speed, PathSceneProvider& scene)
      : _multiplier(speed.MovementSpeedMultiplier()), _scene(scene) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    using Self = MovementSpeedAnimatorController;
    _changed = _multiplier.Changed.Listen(Framework::On<&Self::OnChanged>(this));
    // The animator forgets the speed when the character dies, so it gets the speed again when the character is revived.
    _revived = _scene.Root()->Character->Revived.Listen(Framework::On<&Self::SetAnimatorSpeed>(this));
    SetAnimatorSpeed();
    co_return;
  }
  void StateDeactivate() override {
    _changed = {};
    _revived = {};
  }

 private:
  void OnChanged(float, float) { SetAnimatorSpeed(); }
  void SetAnimatorSpeed() {
    if (const PathSceneRoot* scene = _scene.Root()) {
      scene->Character->CharacterAnimationMono().Animator->SetFloat("RunningAnimationSpeed", _multiplier.Value());
    }
  }

  const Tools::Property<float>& _multiplier;
  PathSceneProvider& _scene;
  Framework::Subscription _changed, _revived;
};

// Plays the scenarios that move the board's camera. They are not in the ScenariosService, because a step shouldn't have
// to wait for the camera.
class PathAnimationsController : public IPathAnimationsProvider,
                                 public IStateActivatable<PathState>,
                                 public IStateTickable<PathState> {
 public:
  PathAnimationsController(PathSceneProvider& scene, ScenariosService& scenarios)
      : _scene(scene), _scenarios(scenarios) {}

  bool IsSpeedUpped() const override { return _isSpeedUpped; }
  // Called when the player skips what the board shows.
  void SpeedUp() override {
    _isSpeedUpped = true;
    _scenarios.SpeedUp();
    ForCameraScenarios(&ParallelScenario::SpeedUp);
  }
  void EndSpeedUp() override {
    _isSpeedUpped = false;
    _scenarios.EndSpeedUp();
    ForCameraScenarios(&ParallelScenario::EndSpeedUp);
  }

  Awaiter<> StateActivateAsync(CancellationToken) override {
    // Two scenarios move the camera on the board: CameraRootScenario lets it follow the character, and
    // CameraHandScenario adds short moves, such as a shake at a shot.
    PathSceneRoot& scene = *_scene.Root();
    scene.CameraRootScenario = std::make_shared<ParallelScenario>();  // empty; each step brings a new one
    scene.CameraHandScenario = std::make_shared<ParallelScenario>();
    scene.CameraHandScenario->Start();  // from now on, each move that is added to it begins at once

    // Put the camera back to its usual place. After a fight, it moves there by itself, but the player may have left the
    // board before it had arrived.
    scene.CameraSystem->SetLocalPosition({});
    scene.CameraSystem->SetLocalRotation({});
    co_return;
  }
  void StateDeactivate() override {
    ForCameraScenarios(&ParallelScenario::ForceDestroy);
    if (PathSceneRoot* scene = _scene.Root()) {
      scene->CameraHandScenario = nullptr;
      scene->CameraRootScenario = nullptr;
    }
  }

  // CameraRootScenario lets the camera follow the character, and CameraHandScenario adds short moves, such as a shake.
  void StateTick() override {
    PathSceneRoot* const scene = _scene.Root();
    if (!scene) return;

    // While the player skips a walk, each step brings a new CameraRootScenario, which has to be sped up too.
    if (_isSpeedUpped) ForCameraScenarios(&ParallelScenario::SpeedUp);

    const bool hasFinished = PlayFrame(scene->CameraRootScenario);
    if (hasFinished) scene->CameraRootScenario = nullptr;
    PlayFrame(scene->CameraHandScenario);  // it stays when it has finished, because the next shake is added to it
  }

 private:
  static bool PlayFrame(const std::shared_ptr<ParallelScenario>& scenario) {
    // EvaluateTick may replace this scenario in the scene by another one. This copy of the pointer keeps it alive until
    // EvaluateTick has returned.
    const std::shared_ptr<ParallelScenario> played = scenario;
    return played && played->EvaluateTick();
  }
  void ForCameraScenarios(void (ParallelScenario::*function)()) const {
    const PathSceneRoot* const scene = _scene.Root();
    if (!scene) return;
    for (const auto& scenario : {scene->CameraRootScenario, scene->CameraHandScenario}) {
      if (scenario) std::invoke(function, *scenario);
    }
  }

  PathSceneProvider& _scene;
  ScenariosService& _scenarios;
  bool _isSpeedUpped = false;
};

namespace {
const Services<MovementSpeedProvider, MovementSpeedAnimatorController, PathAnimationsController> services;
}  // namespace

}  // namespace Zendrik::Game
