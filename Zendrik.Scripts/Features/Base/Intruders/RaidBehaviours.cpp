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

  // Returns the movement along the ground that puts the foot back to where it landed.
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
  // A spline runs along the top of the step before the door. The raider is lifted or lowered to its height.
  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);
    const Engine::Spline step = raider.MyHolder->RaidingRoom().RaidDoorstepSplineContainer->InWorld();

    // The animation moves the raider's body away from CharacterMotionRoot. So look for the ground below the body.
    const Vector3 body = raider.CharacterSkeletonLocator->Position();
    const Vector3 ground = step.Position(step.NearestShare(body));
    Vector3 position = raider.CharacterMotionRoot->Position();
    position.Y = ground.Y;
    raider.CharacterMotionRoot->SetPosition(position);
  }
};

struct RaidDoorKickOutStateBehaviour : RaidDoorstepStateBehaviour {
  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
    RaiderOf(animator).CharacterAnimationDoorEvent.Raise();
  }
};

// The state in which the raider goes into the room. At its end, the player can pick a chest.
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
  // When the raider begins or stops walking, the animator fades into this state (In) or out of it (Out). During this
  // fade, the curves say how strongly the raider moves, turns and looks around, and how firmly the foot on the ground
  // keeps its place.
  Curve InTransitionMoveCurve = Always(1), OutTransitionMoveCurve = Always(1);
  Curve InTransitionTurnCurve = Always(1), OutTransitionTurnCurve = Always(1);
  Curve InTransitionLookAtCurve = Always(1), OutTransitionLookAtCurve = Always(1);
  Curve InTransitionFootLockCurve = Always(0), OutTransitionFootLockCurve = Always(0);

  void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);
    _path = raider.FreeMoveHelperPath;                 // leads to a chest or away from it
    _run = {};                                         // the raider has not gone any of the way yet
    _myStateName = state.Name;                         // FadeFactor reads this
    _lookAt = ForwardOf(*raider.CharacterMotionRoot);  // at first, the head looks straight ahead
    RememberLandedFoot(raider);                        // Step keeps the lower foot from sliding
    animator.ResetTrigger("FreePathWalkComplete");     // an earlier path may have left it set
  }

  // Moves the raider on in each frame.
  void OnStateMove(Animator& animator, const AnimatorStateInfo&, int) override {
    RaidCharacterProviderMono& raider = RaiderOf(animator);
    const bool isAtEnd = _run.IsComplete;
    if (!isAtEnd) {
      FollowPath(animator, raider);
    } else if (IsExitRaid) {
      RunOn(animator, raider);  // the raider escapes, and the raid ends
    } else {
      // The raider has arrived, but the animation of their walk is still fading out and moves the feet. `Step` keeps
      // the foot on the ground from sliding.
      Step(animator, raider, /*length=*/0);
    }
  }

  void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
    Engine::Object* const head = animator.Bone("Head");
    if (head) head->SetLocalRotation({});  // the head looks where the body does again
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
  // When the raider begins or stops walking, the animator fades into this state or out of it. Returns the present value
  // of the curve for this fade (`in` or `out`). If there is no fade now, returns `outsideOfFades`.
  float FadeFactor(Animator& animator, const Curve& in, const Curve& out, float outsideOfFades) const {
    if (!animator.IsInTransition()) return outsideOfFades;
    const bool isFadingIn = animator.NextState().Name == _myStateName;
    const Curve& curve = isFadingIn ? in : out;
    return std::clamp(curve.At(animator.TransitionTime()), 0.0f, 1.0f);
  }

  void RememberLandedFoot(const RaidCharacterProviderMono& raider) {
    const bool isRightLower = raider.LeftFootTransform->Position().Y > raider.RightFootTransform->Position().Y;
    _landedFoot = LandedFoot(isRightLower ? raider.RightFootTransform : raider.LeftFootTransform);
  }

  void Step(Animator& animator, const RaidCharacterProviderMono& raider, float length) {
    Engine::Object& root = *raider.CharacterMotionRoot;
    const Vector3 step = ForwardOf(root) * length;

    // `footLock` is above 0 while the raider begins or stops walking. At 0, the raider makes the whole `step`. At 1,
    // they only move so far that the foot on the ground keeps its place.
    const Vector3 stepThatKeepsFoot = _landedFoot.Slip();
    const float footLock =
        FadeFactor(animator, InTransitionFootLockCurve, OutTransitionFootLockCurve, /*outsideOfFades=*/0);
    root.SetPosition(root.Position() + step + (stepThatKeepsFoot - step) * footLock);
    RememberLandedFoot(raider);  // for the next frame
  }

  // Moves the raider along the path, as far as they get in one frame.
  void FollowPath(Animator& animator, RaidCharacterProviderMono& raider) {
    Engine::Object& root = *raider.CharacterMotionRoot;

    // `share` says where on the path the raider is: 0 is the beginning of the path, and 1 its end.
    const float share = _path.NearestShare(root.Position());
    const Vector3 nearest = _path.Position(share);
    const Vector3 direction = DirectionAlongPath(root.Position(), nearest, share);
    TurnTo(direction, animator, root);

    const Vector3 end = _path.Position(1);
    const float distanceLeft = Engine::Distance(root.Position(), end);
    const float distanceInFrame = SpeedTo(direction, animator, root) * Engine::Time::Delta();
    const float step = std::min(distanceInFrame, distanceLeft);
    Step(animator, raider, step);

    // Put the raider on the ground, which is as high as the path.
    Vector3 position = root.Position();
    position.Y = nearest.Y;
    root.SetPosition(position);

    _run.DistancePassed += step;
    UpdateProgress(Engine::Distance(position, end), animator, raider);
  }

  // `nearest` is the point of the path that is nearest to the raider, and `share` says where on the path it lies.
  Vector3 DirectionAlongPath(const Vector3& raider, const Vector3& nearest, float share) const {
    // Head for a point between `nearest` and a point further ahead. This makes the turns smooth.
    const Vector3 ahead = _path.Position(std::min(share + PredictionDistance / _path.Length(), 1.0f));
    const Vector3 target = (nearest + ahead) / 2;
    return FacingOnGround(target - raider) * Vector3{0, 0, 1};  // neither up nor down
  }

  // Returns by how many degrees the raider can turn in this frame. The further they have to turn, the faster they turn:
  // from RotationSpeedMin straight ahead to RotationSpeedMax for half a turn. The curve adjusts the speeds in between.
  float MaxTurnInFrame(const Vector3& direction, const Engine::Object& root) const {
    const float shareToTurn = std::abs(AngleOnGround(ForwardOf(root), direction)) / 180;  // 0.5 is a quarter turn
    const float fastest = DirectionInfluenceToTurnSpeedCurve.At(shareToTurn) * RotationSpeedMax;
    const float radiansPerSecond = std::lerp(RotationSpeedMin, fastest, shareToTurn);
    const float radians = radiansPerSecond * Engine::Time::Delta();
    return radians * 180 / std::numbers::pi_v<float>;
  }

  // Turns the raider's body towards this direction, and their head faster than that.
  void TurnTo(const Vector3& direction, Animator& animator, Engine::Object& root) {
    const float maxDegrees = MaxTurnInFrame(direction, root);  // the further there is to turn, the more

    // While the raider begins to walk, the curves can make both turn more slowly.
    const float body = FadeFactor(animator, InTransitionTurnCurve, OutTransitionTurnCurve, /*outsideOfFades=*/1);
    const float head = FadeFactor(animator, InTransitionLookAtCurve, OutTransitionLookAtCurve, /*outsideOfFades=*/1);
    root.SetRotation(root.Rotation() * TurnOnGround(ForwardOf(root), direction, maxDegrees * body));
    TurnHead(direction, animator, maxDegrees * head * LookAtRotationMultiplier);
  }

  static Engine::Rotation TurnOnGround(const Vector3& from, const Vector3& to, float maxDegrees) {
    return Engine::Rotation::FromEuler({0, std::clamp(AngleOnGround(from, to), -maxDegrees, maxDegrees), 0});
  }

  // `_lookAt` is the direction in which the head has looked so far. The head stays upright, even when the body bends.
  void TurnHead(const Vector3& direction, const Animator& animator, float maxDegrees) {
    _lookAt = TurnOnGround(_lookAt, direction, maxDegrees) * _lookAt;
    Engine::Object* const head = animator.Bone("Head");
    if (head) head->SetRotation(FacingOnGround(_lookAt));
  }

  // A raider who doesn't look in this direction yet is slower.
  float SpeedTo(const Vector3& direction, Animator& animator, const Engine::Object& root) const {
    const float fullSpeed = std::lerp(MovementSpeed, MovementSpeedRun, _run.RunShare);  // between sneaking and running

    // While the raider begins to walk, the curve can make them slower.
    const float fade = FadeFactor(animator, InTransitionMoveCurve, OutTransitionMoveCurve, /*outsideOfFades=*/1);

    const float facing = std::max(Engine::Dot(ForwardOf(root), direction), 0.0f);
    return fullSpeed * fade * DirectionInfluenceToSpeedCurve.At(facing);
  }

  // RunShare is 0 if the raider sneaks, and 1 if they run. On the way to a chest, they slow down before they reach it.
  void SneakOrRun(float distanceLeft, Animator& animator) {
    _run.RunShare = Share(_run.DistancePassed, DistancePassedToBeginRun);
    const bool goesToChest = !IsExitRaid;
    if (goesToChest) _run.RunShare *= Share(distanceLeft, DistanceLeftToBeginWalk);
    animator.SetFloat("FreePathWalkToRunBlend", _run.RunShare);
  }

  void UpdateProgress(float distanceLeft, Animator& animator, RaidCharacterProviderMono& raider) {
    SneakOrRun(distanceLeft, animator);

    if (distanceLeft < DistanceToCheckForComplete) {
      _run.IsComplete = true;
      raider.CharacterMotionRoot->SetRotation(FacingOnGround(_path.Tangent(1)));
      animator.SetTrigger("FreePathWalkComplete");
    }

    // After a success, OutgoingRaidController hears this event, and shows what the raid has brought.
    if (distanceLeft < DistanceLeftToShowRewardScreen && !_run.IsRewardShown) {
      _run.IsRewardShown = true;
      raider.ShowRewardEvent.Raise();
    }
  }

  // After the end of the path, the raider runs straight on for a while, and then the raid ends.
  void RunOn(Animator& animator, RaidCharacterProviderMono& raider) {
    const float step = MovementSpeedRun * Engine::Time::Delta();
    Step(animator, raider, step);

    // An animator can use this to mix a sneaky run (0) with a simple one (1).
    _run.DistanceBeyondEnd += step;
    animator.SetFloat("FreePathSneakyToSimpleRunBlend",
                      Share(_run.DistanceBeyondEnd, AfterDistancePassedToBeginSimpleRun));

    _run.SecondsBeyondEnd += Engine::Time::Delta();
    const float secondsToRunOn = raider.MyHolder->RaidAnimationInfo.RaidLastPhaseTimeSecondsBeforeExit;
    if (_run.SecondsBeyondEnd > secondsToRunOn) EndRaid(animator, raider);
  }

  // The raider may run on for some frames, in which this is called again.
  void EndRaid(Animator& animator, RaidCharacterProviderMono& raider) {
    if (_run.IsExitInvoked) return;
    _run.IsExitInvoked = true;
    animator.SetTrigger("Exit");
    raider.ExitRaidEvent.Raise();
  }

  Engine::Spline _path;
  std::string _myStateName;
  Vector3 _lookAt;  // the direction in which the head looks
  LandedFoot _landedFoot;

  struct {
    float DistancePassed;
    float DistanceBeyondEnd, SecondsBeyondEnd;
    float RunShare;   // 0 while the raider sneaks, 1 while they run
    bool IsComplete;  // the raider has reached the path's end
    bool IsRewardShown, IsExitInvoked;
  } _run{};
};

// For the states in which the raider stands at the chest: opens it, cheers, or is blown off their feet. The fields say
// which events a state raises.
struct RaidOnChestOpenStateBehaviour : Engine::StateBehaviour {
  bool SkipChestOpen = false, SkipRunaway = false, ShowAlert = false, HideAlert = false, HideAlertOnExit = false;
  bool FootLockLeft = false, FootLockRight = false;

  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
    const RaidCharacterProviderMono& raider = RaiderOf(animator);

    // In some states, one foot has to stay where it is now. OnStateMove keeps it there.
    if (FootLockLeft || FootLockRight) {
      _landedFoot.emplace(FootLockRight ? raider.RightFootTransform : raider.LeftFootTransform);
    }

    if (!SkipChestOpen) raider.ChestOpenEvent.Raise();  // opens the chest
    if (!SkipRunaway) raider.RunawayEvent.Raise();      // sends the raider away from the chest
    if (ShowAlert) raider.AlertShowEvent.Raise();       // sounds the alarm
    if (HideAlert) raider.AlertHideEvent.Raise();
  }
  // If this state holds one of the raider's feet in its place, moves the raider so that this foot doesn't slide.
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
    // The animator also calls this function while it fades into this state or out of it. The raider doesn't run then.
    const Engine::Camera* const camera = Engine::Camera::Main();
    if (animator.IsInTransition() || !camera) return;
    Engine::Object& root = *RaiderOf(animator).CharacterMotionRoot;
    root.SetPosition(root.Position() + ForwardOf(root) * (MovementSpeedRun * Engine::Time::Delta()));

    // On the screen, both coordinates go from 0 to 1. An arm of a raider who stands just beyond the edge may still be
    // seen. So the raider counts as seen until they are further away than this margin.
    constexpr float margin = 0.1f;
    const Vector3 onScreen = camera->WorldToViewportPoint(root.Position());
    const bool isSeen = std::min(onScreen.X, onScreen.Y) >= -margin && std::max(onScreen.X, onScreen.Y) <= 1 + margin;
    if (isSeen) return;
    const Vector3 farAway{0, 1000, 0};
    root.SetPosition(farAway);
    animator.SetTrigger("Exit");
  }

  static constexpr Members<&RaidRunOffscreenStateBehaviour::MovementSpeedRun> DeclareFields;
};

const Engine::Register<RaidDoorKickOutStateBehaviour, RaidAfterDoorKickOutStateBehaviour,
                       RaidCharacterMovementStateBehaviour, RaidOnChestOpenStateBehaviour,
                       RaidRunOffscreenStateBehaviour>
    classes;

}  // namespace Zendrik::Game
