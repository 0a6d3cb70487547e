// What the states of the raider's animator do. An animator calls OnStateMove in every frame of its current state.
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

Curve Always(float value) {
  return {{{0, value, 0, 0}}};
}

// Remembers where a foot of the raider stands. An animation moves the foot, but a foot that carries weight must not
// slide over the ground. So the whole raider is moved back by what the foot has slipped.
class LandedFoot {
 public:
  LandedFoot() = default;
  explicit LandedFoot(const Ref<Engine::Object>& foot) : _foot(foot), _landed(foot->Position()) {}

  Vector3 Slip() const {
    Vector3 slip = _landed - _foot->Position();
    slip.Y = 0;
    return slip;
  }

 private:
  Ref<Engine::Object> _foot;
  Vector3 _landed;
};

}  // namespace

// Keeps the raider's feet on the step before the door, instead of in it.
struct RaidDoorstepStateBehaviour : Engine::StateBehaviour {
  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);
    const Engine::Spline step = raider.MyHolder->RaidingRoom().RaidDoorstepSplineContainer->InWorld();
    Vector3 position = raider.CharacterMotionRoot->Position();
    position.Y = step.Position(step.NearestShare(raider.CharacterSkeletonLocator->Position())).Y;
    raider.CharacterMotionRoot->SetPosition(position);
  }
};

// The raider kicks in the door.
struct RaidDoorKickOutStateBehaviour : RaidDoorstepStateBehaviour {
  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
    RaiderOf(animator).CharacterAnimationDoorEvent.Raise();
  }
};

// The raider goes into the room. Then the raid can go on.
struct RaidAfterDoorKickOutStateBehaviour : RaidDoorstepStateBehaviour {
  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
    RaiderOf(animator).IsCharacterRaidReady = true;
  }
};

// Moves the raider along a path, to the chest or away from it, and sets the animator's trigger "FreePathWalkComplete"
// at the path's end. The raider first sneaks, then runs, and sneaks again before the chest.
class RaidCharacterMovementStateBehaviour : public Engine::StateBehaviour {
 public:
  float MovementSpeed = 1, MovementSpeedRun = 3;
  float PredictionDistance = 1;  // how far ahead on the path is the point that the raider heads for
  float RotationSpeedMin = 4, RotationSpeedMax = 14;  // radians in a second
  float LookAtRotationMultiplier = 2;                 // how much faster the head turns than the body
  float DistancePassedToBeginRun = 1, DistanceLeftToBeginWalk = 1, AfterDistancePassedToBeginSimpleRun = 1;
  float DistanceLeftToShowRewardScreen = 0, DistanceToCheckForComplete = 0.3f;
  bool IsExitRaid = false;  // if true, the raider runs on beyond the path's end, and the raid ends a while later
  Curve DirectionInfluenceToSpeedCurve = Curve::Linear(), DirectionInfluenceToTurnSpeedCurve = Curve::Linear();
  // While this state fades into or out of another one, these curves say how much of its movement, turning and looking
  // the raider does, and how firmly the feet stand on the ground. Their time is the share of the fade that is over.
  Curve InTransitionMoveCurve = Always(1), OutTransitionMoveCurve = Always(1);
  Curve InTransitionTurnCurve = Always(1), OutTransitionTurnCurve = Always(1);
  Curve InTransitionLookAtCurve = Always(1), OutTransitionLookAtCurve = Always(1);
  Curve InTransitionFootLockCurve = Always(0), OutTransitionFootLockCurve = Always(0);

  void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);
    _path = raider.FreeMoveHelperPath;
    _run = {};
    _myStateName = state.Name;
    _lookAt = ForwardOf(*raider.CharacterMotionRoot);
    Land(raider);
    animator.ResetTrigger("FreePathWalkComplete");
  }

  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    RaidCharacterProviderMono& raider = RaiderOf(animator);
    if (!_run.IsComplete) return Follow(animator, raider);
    const float step = IsExitRaid ? MovementSpeedRun * Engine::Time::Delta() : 0;
    Step(animator, raider, step);
    if (!IsExitRaid) return;
    animator.SetFloat("FreePathSneakyToSimpleRunBlend", Share(_run.After += step, AfterDistancePassedToBeginSimpleRun));
    _run.ExitTimer += Engine::Time::Delta();
    if (_run.ExitTimer <= raider.MyHolder->RaidAnimationInfo.RaidLastPhaseTimeSecondsBeforeExit) return;
    if (std::exchange(_run.IsExitInvoked, true)) return;
    animator.SetTrigger("Exit");
    raider.ExitRaidEvent.Raise();
  }

  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
    if (Engine::Object* const head = animator.Bone("Head")) head->SetLocalRotation({});
    animator.SetTrigger("RaidChest");
    animator.ResetTrigger("FreePathWalkComplete");
  }

  using Self = RaidCharacterMovementStateBehaviour;
  static constexpr Members<
      &Self::MovementSpeed, &Self::MovementSpeedRun, &Self::PredictionDistance, &Self::RotationSpeedMin,
      &Self::RotationSpeedMax, &Self::DistancePassedToBeginRun, &Self::DistanceLeftToBeginWalk,
      &Self::DistanceLeftToShowRewardScreen, &Self::AfterDistancePassedToBeginSimpleRun,
      &Self::DistanceToCheckForComplete, &Self::IsExitRaid, &Self::DirectionInfluenceToSpeedCurve,
      &Self::DirectionInfluenceToTurnSpeedCurve, &Self::LookAtRotationMultiplier, &Self::InTransitionMoveCurve,
      &Self::OutTransitionMoveCurve, &Self::InTransitionTurnCurve, &Self::OutTransitionTurnCurve,
      &Self::InTransitionLookAtCurve, &Self::OutTransitionLookAtCurve, &Self::InTransitionFootLockCurve,
      &Self::OutTransitionFootLockCurve>
      DeclareFields;

 private:
  float Factor(Animator& animator, const Curve& in, const Curve& out, float otherwise) const {
    if (!animator.IsInTransition()) return otherwise;
    const bool isFadingIn = animator.NextState().Name == _myStateName;
    return std::clamp((isFadingIn ? in : out).At(animator.TransitionTime()), 0.0f, 1.0f);
  }

  void Land(const RaidCharacterProviderMono& raider) {
    const bool isRightLower = raider.LeftFootTransform->Position().Y > raider.RightFootTransform->Position().Y;
    _landedFoot = LandedFoot(isRightLower ? raider.RightFootTransform : raider.LeftFootTransform);
  }

  void Step(Animator& animator, const RaidCharacterProviderMono& raider, float length) {
    Engine::Object& root = *raider.CharacterMotionRoot;
    const Vector3 step = ForwardOf(root) * length;
    const float lock = Factor(animator, InTransitionFootLockCurve, OutTransitionFootLockCurve, 0);
    root.SetPosition(root.Position() + step + (_landedFoot.Slip() - step) * lock);
    Land(raider);
  }

  // It turns by at most so many degrees.
  static float Towards(const Vector3& from, const Vector3& to, float most) {
    return std::clamp(AngleOnGround(from, to), -most, most);
  }

  // Ahead of the body, and level however the body bends.
  void LookAhead(const Animator& animator, const Vector3& direction, float most) {
    _lookAt = Engine::Rotation::FromEuler({0, Towards(_lookAt, direction, most), 0}) * _lookAt;
    if (Engine::Object* const head = animator.Bone("Head")) head->SetRotation(FacingOnGround(_lookAt));
  }

  void Follow(Animator& animator, RaidCharacterProviderMono& raider) {
    Engine::Object& root = *raider.CharacterMotionRoot;
    const float seconds = Engine::Time::Delta(), share = _path.NearestShare(root.Position());
    const Vector3 nearest = _path.Position(share), end = _path.Position(1);
    const Vector3 ahead = _path.Position(std::min(share + PredictionDistance / _path.Length(), 1.0f));
    const Vector3 direction = FacingOnGround((nearest + ahead) / 2 - root.Position()) * Vector3{0, 0, 1};

    const float angle = AngleOnGround(ForwardOf(root), direction), off = std::abs(angle) / 180;
    const float rate = std::lerp(RotationSpeedMin, DirectionInfluenceToTurnSpeedCurve.At(off) * RotationSpeedMax, off);
    const float most = rate * seconds * 180 / std::numbers::pi_v<float>;
    const float turn = Factor(animator, InTransitionTurnCurve, OutTransitionTurnCurve, 1);
    const float look = Factor(animator, InTransitionLookAtCurve, OutTransitionLookAtCurve, 1);
    root.SetRotation(root.Rotation() *
                     Engine::Rotation::FromEuler({0, Towards(ForwardOf(root), direction, most * turn), 0}));
    LookAhead(animator, direction, most * look * LookAtRotationMultiplier);

    // However long the frame, it does not step past the end.
    const float speed = std::lerp(MovementSpeed, MovementSpeedRun, _run.Blend) *
                        Factor(animator, InTransitionMoveCurve, OutTransitionMoveCurve, 1) *
                        DirectionInfluenceToSpeedCurve.At(std::max(Engine::Dot(ForwardOf(root), direction), 0.0f));
    const float step = std::min(speed * seconds, Engine::Distance(root.Position(), end));
    Step(animator, raider, step);
    Vector3 position = root.Position();
    position.Y = nearest.Y;
    root.SetPosition(position);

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
  std::string _myStateName;
  Vector3 _lookAt;
  LandedFoot _landedFoot;
  struct {
    float Passed, After, Blend, ExitTimer;
    bool IsComplete, IsRewardShown, IsExitInvoked;
  } _run{};
};

// The raider opens the chest, and is happy or frightened. The fields say which events this state raises.
struct RaidOnChestOpenStateBehaviour : Engine::StateBehaviour {
  bool SkipChestOpen = false, SkipRunaway = false, ShowAlert = false, HideAlert = false, HideAlertOnExit = false;
  bool FootLockLeft = false, FootLockRight = false;

  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);
    if (FootLockLeft || FootLockRight)
      _landedFoot.emplace(FootLockRight ? raider.RightFootTransform : raider.LeftFootTransform);
    if (!SkipChestOpen) raider.ChestOpenEvent.Raise();
    if (!SkipRunaway) raider.RunawayEvent.Raise();
    if (ShowAlert) raider.AlertShowEvent.Raise();
    if (HideAlert) raider.AlertHideEvent.Raise();
  }
  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    Engine::Object& root = *RaiderOf(animator).CharacterMotionRoot;
    if (_landedFoot) root.SetPosition(root.Position() + _landedFoot->Slip());
  }
  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
    if (HideAlertOnExit) RaiderOf(animator).AlertHideEvent.Raise();
  }

  using Self = RaidOnChestOpenStateBehaviour;
  static constexpr Members<&Self::SkipChestOpen, &Self::SkipRunaway, &Self::ShowAlert, &Self::HideAlert,
                           &Self::HideAlertOnExit, &Self::FootLockLeft, &Self::FootLockRight>
      DeclareFields;

 private:
  std::optional<LandedFoot> _landedFoot;
};

// The raider runs straight on until the camera doesn't see them any more. Then the animator's trigger "Exit" is set.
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
