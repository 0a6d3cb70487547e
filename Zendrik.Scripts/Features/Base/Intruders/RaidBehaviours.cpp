// What the states of the raider's animator do.
#include <numbers>

#include "Engine/Frames/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Features/Base/Intruders/RaidCharacter.h"
#include "Zendrik.Scripts/Features/Base/People/NpcBehaviours.h"

namespace Zendrik::Game {
namespace {

using Engine::Animator;
using Engine::AnimatorStateInfo;

RaidCharacterProviderMono& RaiderOf(const Animator& animator) {
  return *animator.Owner().FindInParents<RaidCharacterProviderMono>();
}

Vector3 ForwardOf(const Engine::Object& object) {
  return object.Rotation() * Vector3{0, 0, 1};
}

float Share(float part, float whole) {
  return whole > 0 ? std::clamp(part / whole, 0.0f, 1.0f) : 1;
}

}  // namespace

// Keeps the raider's feet on the step before the door.
struct RaidDoorstepStateBehaviour : Engine::StateBehaviour {
  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);
    const Engine::Spline step = raider.MyHolder->RaidingRoom().RaidDoorstepSplineContainer->InWorld();
    Vector3 position = raider.CharacterMotionRoot->Position();
    position.Y = step.Position(step.NearestShare(raider.CharacterSkeletonLocator->Position())).Y;
    raider.CharacterMotionRoot->SetPosition(position);
  }
};

struct RaidDoorKickOutStateBehaviour : RaidDoorstepStateBehaviour {
  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
    RaiderOf(animator).CharacterAnimationDoorEvent.Raise();
  }
};

struct RaidAfterDoorKickOutStateBehaviour : RaidDoorstepStateBehaviour {
  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
    RaiderOf(animator).IsCharacterRaidReady = true;
  }
};

// Steers along the raider's path, to the chest or away from it, and sets "FreePathWalkComplete" at its end.
class RaidCharacterMovementStateBehaviour : public Engine::StateBehaviour {
 public:
  float MovementSpeed = 1, MovementSpeedRun = 3;
  float PredictionDistance = 1;                       // how far ahead on the path it heads for
  float RotationSpeedMin = 4, RotationSpeedMax = 14;  // radians in a second
  float DistancePassedToBeginRun = 1, DistanceLeftToBeginWalk = 1, AfterDistancePassedToBeginSimpleRun = 1;
  float DistanceLeftToShowRewardScreen = 0, DistanceToCheckForComplete = 0.3f;
  bool IsExitRaid = false;  // it runs on beyond the end, and the raid is over a while later
  Curve DirectionInfluenceToSpeedCurve = Curve::Linear(), DirectionInfluenceToTurnSpeedCurve = Curve::Linear();

  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
    _path = RaiderOf(animator).FreeMoveHelperPath;
    _run = {};
    animator.ResetTrigger("FreePathWalkComplete");
  }

  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    RaidCharacterProviderMono& raider = RaiderOf(animator);
    if (!_run.IsComplete) return Follow(animator, raider);
    if (!IsExitRaid) return;
    Engine::Object& root = *raider.CharacterMotionRoot;
    const float step = MovementSpeedRun * Engine::Time::Delta();
    root.SetPosition(root.Position() + ForwardOf(root) * step);
    animator.SetFloat("FreePathSneakyToSimpleRunBlend", Share(_run.After += step, AfterDistancePassedToBeginSimpleRun));
    _run.ExitTimer += Engine::Time::Delta();
    if (_run.ExitTimer <= raider.MyHolder->RaidAnimationInfo.RaidLastPhaseTimeSecondsBeforeExit) return;
    if (std::exchange(_run.IsExitInvoked, true)) return;
    animator.SetTrigger("Exit");
    raider.ExitRaidEvent.Raise();
  }

  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
    animator.SetTrigger("RaidChest");
    animator.ResetTrigger("FreePathWalkComplete");
  }

  using Self = RaidCharacterMovementStateBehaviour;
  static constexpr Members<&Self::MovementSpeed, &Self::MovementSpeedRun, &Self::PredictionDistance,
                           &Self::RotationSpeedMin, &Self::RotationSpeedMax, &Self::DistancePassedToBeginRun,
                           &Self::DistanceLeftToBeginWalk, &Self::DistanceLeftToShowRewardScreen,
                           &Self::AfterDistancePassedToBeginSimpleRun, &Self::DistanceToCheckForComplete,
                           &Self::IsExitRaid, &Self::DirectionInfluenceToSpeedCurve,
                           &Self::DirectionInfluenceToTurnSpeedCurve>
      DeclareFields;

 private:
  void Follow(Animator& animator, RaidCharacterProviderMono& raider) {
    Engine::Object& root = *raider.CharacterMotionRoot;
    const float seconds = Engine::Time::Delta(), share = _path.NearestShare(root.Position());
    const Vector3 nearest = _path.Position(share), end = _path.Position(1);
    const Vector3 ahead = _path.Position(std::min(share + PredictionDistance / _path.Length(), 1.0f));
    const Vector3 direction = FacingOnGround((nearest + ahead) / 2 - root.Position()) * Vector3{0, 0, 1};

    const float angle = AngleOnGround(ForwardOf(root), direction), off = std::abs(angle) / 180;
    const float rate = std::lerp(RotationSpeedMin, DirectionInfluenceToTurnSpeedCurve.At(off) * RotationSpeedMax, off);
    const float most = rate * seconds * 180 / std::numbers::pi_v<float>;
    root.SetRotation(root.Rotation() * Engine::Rotation::FromEuler({0, std::clamp(angle, -most, most), 0}));

    // However long the frame, it does not step past the end.
    const float speed = std::lerp(MovementSpeed, MovementSpeedRun, _run.Blend) *
                        DirectionInfluenceToSpeedCurve.At(std::max(Engine::Dot(ForwardOf(root), direction), 0.0f));
    const float step = std::min(speed * seconds, Engine::Distance(root.Position(), end));
    Vector3 position = root.Position() + ForwardOf(root) * step;
    position.Y = nearest.Y;
    root.SetPosition(position);
    if (raider.LookAtTransform) raider.LookAtTransform->SetPosition(position + direction);

    const float left = Engine::Distance(position, end);
    _run.Blend = Share(_run.Passed += step, DistancePassedToBeginRun);
    if (!IsExitRaid) _run.Blend *= Share(left, DistanceLeftToBeginWalk);
    animator.SetFloat("FreePathWalkToRunBlend", _run.Blend);
    if (left < DistanceToCheckForComplete) {
      _run.IsComplete = true;
      root.SetRotation(FacingOnGround(_path.Tangent(1)));
      animator.SetTrigger("FreePathWalkComplete");
    }
    if (left < DistanceLeftToShowRewardScreen && !std::exchange(_run.IsRewardShown, true))
      raider.ShowRewardEvent.Raise();
  }

  Engine::Spline _path;
  struct {
    float Passed, After, Blend, ExitTimer;
    bool IsComplete, IsRewardShown, IsExitInvoked;
  } _run{};
};

struct RaidOnChestOpenStateBehaviour : Engine::StateBehaviour {
  bool SkipChestOpen = false, SkipRunaway = false, ShowAlert = false, HideAlert = false, HideAlertOnExit = false;

  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);
    if (!SkipChestOpen) raider.ChestOpenEvent.Raise();
    if (!SkipRunaway) raider.RunawayEvent.Raise();
    if (ShowAlert) raider.AlertShowEvent.Raise();
    if (HideAlert) raider.AlertHideEvent.Raise();
  }
  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
    if (HideAlertOnExit) RaiderOf(animator).AlertHideEvent.Raise();
  }

  using Self = RaidOnChestOpenStateBehaviour;
  static constexpr Members<&Self::SkipChestOpen, &Self::SkipRunaway, &Self::ShowAlert, &Self::HideAlert,
                           &Self::HideAlertOnExit>
      DeclareFields;
};

// Runs straight on until it is out of sight, and sets "Exit".
struct RaidRunOffscreenStateBehaviour : Engine::StateBehaviour {
  float MovementSpeedRun = 3;

  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    const Engine::Camera* const camera = Engine::Camera::Main();
    if (animator.IsInTransition() || !camera) return;
    Engine::Object& root = *RaiderOf(animator).CharacterMotionRoot;
    root.SetPosition(root.Position() + ForwardOf(root) * (MovementSpeedRun * Engine::Time::Delta()));
    const Vector3 seen = camera->WorldToViewportPoint(root.Position());
    if (std::min(seen.X, seen.Y) >= -0.1f && std::max(seen.X, seen.Y) <= 1.1f) return;
    root.SetPosition({0, 1000, 0});
    animator.SetTrigger("Exit");
  }

  static constexpr Members<&RaidRunOffscreenStateBehaviour::MovementSpeedRun> DeclareFields;
};

const Engine::Register<RaidDoorKickOutStateBehaviour, RaidAfterDoorKickOutStateBehaviour,
                       RaidCharacterMovementStateBehaviour, RaidOnChestOpenStateBehaviour,
                       RaidRunOffscreenStateBehaviour>
    classes;

}  // namespace Zendrik::Game
