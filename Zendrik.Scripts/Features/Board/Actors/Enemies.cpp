#include "Zendrik.Scripts/Features/Board/Actors/Enemies.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Log/Logger.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/World/LandingZone/AnimatorParameters.h"
#include "Zendrik.Scripts/World/LandingZone/DeathAnimatorMono.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<EnemyCommonMono, EnemyFatMono, EnemyVomiterMono> classes;

constexpr float FirstShowingWalkSeconds = 2.25f;
constexpr int AttackVariants = 3;  // how many attack clips each enemy has

void PlayZombieSound(AudioManager* audio, const SoundField& sound) {
  if (audio) audio->Play(AudioGroupType::Zombies, sound);
}

std::string PointText(const Vector3& point) {
  return fmt::format("({:.2f}, {:.2f}, {:.2f})", point.X, point.Y, point.Z);
}

// Returns the point on the ground at this distance from the tile, on the side from which the enemy comes.
Vector3 GroundAt(const LandingZoneObjectContext& context, float distance) {
  const Engine::Object& tile = *context.TargetTransform;
  const Vector3 forward = tile.Rotation() * Vector3{0, 0, 1};
  const Vector3 toEnemy = Engine::Rotation::AboutAxis({0, 1, 0}, context.SpawnAngle) * forward;
  return context.NavigationSystem->GetNavMeshPoint(tile.Position() + toEnemy * distance);
}

// Returns no points if the enemy just appears next to the tile.
std::vector<Vector3> FindWayIn(const LandingZoneObjectContext& context) {
  // The caller may have found a way along the road.
  if (!context.WayIn.empty()) {
    std::vector<Vector3> way = context.WayIn;
    for (Vector3& point : way) point = context.NavigationSystem->GetNavMeshPoint(point);
    return way;
  }

  const bool walksIn = context.IsFirstShowing && !context.IsBoss;
  if (!walksIn) return {};
  return {GroundAt(context, context.DistanceSpawn * 2), GroundAt(context, context.DistanceSpawn)};
}

}  // namespace

// The JSON files can set the fields of the base class, LandingZoneObject, and then these members.
void EnemyCommonMono::DeclareFields(Framework::Fields<EnemyCommonMono> fields) {
  using Self = EnemyCommonMono;
  MembersAfter<LandingZoneObject, &Self::EnemyAnimator, &Self::AnimatorControllers, &Self::Curve,
               &Self::AnimationMovingCurve, &Self::DeathAnimator, &Self::SpineTransform, &Self::ShakePower,
               &Self::ReturnRatePower, &Self::RateDeviation, &Self::DamageTween, &Self::EnemyDeathAnimationSettings,
               &Self::AppearanceTweenAnimations, &Self::SpawnDurationMultiplier, &Self::FirstShowingDurationMultiplier,
               &Self::AppearanceParticleSystem>()(fields);
}

void EnemyCommonMono::DeclareMethods(Engine::Methods<EnemyCommonMono> methods) {
  methods("PlaySoundStep", &EnemyCommonMono::PlaySoundStep);
}

void EnemyCommonMono::OnCreated() {
  if (!EnemyAnimator) EnemyAnimator = Owner().Find<Engine::Animator>();
}

void EnemyCommonMono::PlaySoundStep() {
  PlayZombieSound(_audioManager, _sounds.SprintSound);
}

void EnemyCommonMono::Init(const LandingZoneObjectContext& context) {
  if (!context.TargetTransform || !context.NavigationSystem) throw Framework::NullArgumentError("context");
  Init();  // of the base class: begins a new use of this object
  ForgetLastFight();

  _audioManager = context.AudioManager;
  _isFirstShowing = context.IsFirstShowing;
  _isBoss = context.IsBoss;
  _targetPosition = context.TargetTransform->Position();
  Place(context);

  if (_isFirstShowing) {
    PlayZombieSound(_audioManager, _isBoss ? _sounds.BossIntroSound : _sounds.IntroSound);
  } else if (!AnimatorControllers.empty()) {
    // An enemy that is introduced moves in the usual way of its kind. Each of the others gets one of several ways, so
    // that they don't all move alike.
    const int count = static_cast<int>(AnimatorControllers.size());
    EnemyAnimator->SetController(AnimatorControllers[Engine::Random::Range(0, count)].Get());
  }
}

// The enemy comes from a pool, so it may have fought before.
void EnemyCommonMono::ForgetLastFight() {
  LandingObject().SetActive(false);  // the enemy stays hidden until it appears
  _walk.Stop();
  _pathWaypoints.clear();
  _myDeathAnimationSettings = {};
  _hitVector = _hitVectorLerp = {};
}

// If the enemy walks in, SetActive will let it start from here.
void EnemyCommonMono::Place(const LandingZoneObjectContext& context) {
  _wayIn = FindWayIn(context);
  const bool walksIn = !_wayIn.empty();
  LandingObjectTransform().SetPosition(walksIn ? _wayIn.front() : GroundAt(context, context.DistanceSpawn));
}

// Lets the enemy appear, or hides it.
void EnemyCommonMono::SetActive(bool state, AudioManager* audioManager, NavigationSystem*) {
  LandingObject().SetActive(state);
  if (!state) return;
  StandUp();

  LookTarget(LandingObjectTransform(), _targetPosition);
  if (!_isFirstShowing) {  // the camera doesn't introduce it
    PlayZombieSound(audioManager, _sounds.SpawnSound);
    for (const auto& particles : AppearanceParticleSystem) particles->Play();
  } else if (_isBoss) {
    EnemyAnimator->SetTrigger(AnimatorParameters::SpecialAppearance);
  } else {
    Walk(_wayIn, FirstShowingWalkSeconds);
  }

  // In all three cases, the enemy also rises from the ground, even while it is already walking.
  PlayAppearance(_isFirstShowing ? FirstShowingDurationMultiplier : SpawnDurationMultiplier);
}

// The enemy may have fallen in an earlier fight.
void EnemyCommonMono::StandUp() {
  Owner().SetActive(true);
  _ragdollTimer.reset();
  DeathAnimator->StandUp();
  EnemyAnimator->Rebind();
  EnemyAnimator->SetEnabled(true);
}

void EnemyCommonMono::PlayAppearance(float durationMultiplier) {
  for (std::size_t i = 0; i < AppearanceTweenAnimations.size(); ++i) {
    DataBinding::TweenAnimation& tween = *AppearanceTweenAnimations[i];

    // The tween's own duration is overwritten below.
    const bool isFirstTime = i == _appearanceTweenDuration.size();
    if (isFirstTime) _appearanceTweenDuration.push_back(tween.Duration);

    tween.Duration = durationMultiplier * _appearanceTweenDuration[i];
    tween.StopAndReset();
    tween.Play();
  }
}

void EnemyCommonMono::Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) {
  const Vector3 start = GetPosition();
  const Vector3 end = navigationSystem.GetNavMeshPoint(targetPos);
  const std::optional<std::vector<Vector3>> path = navigationSystem.TryCalculatePath(start, end);
  if (!path) {
    Engine::Logger::LogError(fmt::format("Cannot calculate path between {0} - {1}", PointText(start), PointText(end)));
    return;
  }
  Walk(NavigationUtils::SmoothPath(*path), duration);
}

// The enemy turns towards the end of the way, and walks there within `duration` seconds.
void EnemyCommonMono::Walk(std::vector<Vector3> way, float duration) {
  _pathWaypoints = std::move(way);
  _enemyPathMoveDuration = duration;
  _walk.Stop();
  LookTarget(LandingObjectTransform(), _pathWaypoints.back());
  _walk = StartRoutine(MoveToTarget());
}

// Lets the enemy walk along _pathWaypoints. If the camera introduces the enemy (_isFirstShowing), it walks
// at a constant speed, so that PredictPositionAtTime can tell the camera where it will be.
Framework::Awaiter<> EnemyCommonMono::MoveToTarget() {
  // `time` runs from 0 at the start of the walk to 1 at its end.
  const auto moveTo = [this](float time) {
    const float covered = _isFirstShowing ? time : Curve.At(time);
    LandingObjectTransform().SetPosition(NavigationUtils::WaypointsPathLerp(_pathWaypoints, covered));
  };

  float elapsed = Engine::Time::Delta();
  while (elapsed < _enemyPathMoveDuration) {
    const float time = elapsed / _enemyPathMoveDuration;
    moveTo(time);
    EnemyAnimator->SetFloat(AnimatorParameters::MoveBlend, _isFirstShowing ? 1 : AnimationMovingCurve.At(time));
    co_await Engine::NextFrame();
    elapsed += Engine::Time::Delta();
  }
  moveTo(1);
  EnemyAnimator->SetFloat(AnimatorParameters::MoveBlend, 0);
}

Vector3 EnemyCommonMono::PredictPositionAtTime(float time) const {
  const bool isWalking = !_isBoss && !_pathWaypoints.empty();
  if (!isWalking) return GetPosition();
  const float covered = _enemyPathMoveDuration > 0 ? std::clamp(time / _enemyPathMoveDuration, 0.0f, 1.0f) : 1;
  return NavigationUtils::WaypointsPathLerp(_pathWaypoints, covered);
}

// Only shows the attack. If it hits, the target's own function GetHit shows that.
void EnemyCommonMono::Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) {
  LookTarget(LandingObjectTransform(), target.GetPosition());
  BeginFighting();  // until `Death`

  target.SetDeathAnimationSettings(DeathAnimationSettings::AnyOf(EnemyDeathAnimationSettings));  // if this kills it
  EnemyAnimator->SetFloat(AnimatorParameters::MoveBlend, 0);  // the enemy stands still
  PlayZombieSound(audioManager, _sounds.AttackSound);
  if (skipAnimation) return;

  const int variant = Engine::Random::Range(0, AttackVariants);
  EnemyAnimator->SetInteger(AnimatorParameters::RandomAttackIndex, variant);
  EnemyAnimator->SetTrigger(AnimatorParameters::Attack);
  PlayAttackEffect(variant);
}

void EnemyCommonMono::SetDeathAnimationSettings(DeathAnimationSettings* settings) {
  _myDeathAnimationSettings = settings;
}

// Leaves a projectile, such as an arrow, stuck in the body. It is a particle that points at targetPos.
void EnemyCommonMono::SetHitProjectile(Engine::Mesh& mesh, Engine::Material& material, const Vector3& targetPos) {
  if (!HitProjectileParticles) return;
  Engine::ParticleSystem& projectiles = *HitProjectileParticles;
  projectiles.Mesh = mesh;
  projectiles.SharedMaterial = material;

  // The particle system may refuse to emit another particle, for example when it has too many.
  const std::size_t countBefore = projectiles.Particles.size();
  projectiles.Emit(1);
  const bool wasEmitted = projectiles.Particles.size() != countBefore;
  if (!wasEmitted) return;

  // The particle moves with the body, so its direction has to be given relative to the body, not in the world.
  const Engine::Object& body = projectiles.Owner();
  const Vector3 direction = body.Rotation().Inverse() * (targetPos - body.Position());
  projectiles.Particles.back().Turn = Engine::Rotation::Looking(direction).ToEuler();
}

// Shows that an attack has hit the enemy.
void EnemyCommonMono::GetHit(const Vector3& attackerPosition, std::int64_t damage, std::int64_t) {
  if (damage <= 0) return;
  const Vector3 toAttacker = attackerPosition - GetPosition();
  const Vector3 direction = Length(toAttacker) > 1e-5f ? Normalized(toAttacker) : Vector3();
  if (DamageTween) DamageTween->Play();

  // DirectionHit lets the enemy flinch to the left (-1) or to the right (1).
  EnemyAnimator->SetFloat(AnimatorParameters::DirectionHit, direction.X + Engine::Random::Range(-0.3f, 0.3f));
  EnemyAnimator->SetTrigger(AnimatorParameters::HitReaction);

  // The spine also twitches for a moment. TiltSpine simply takes X, Y and Z of this vector as angles, of up to
  // ShakePower degrees. This isn't exact, but each direction looks different.
  _hitVector = direction * static_cast<float>(ShakePower);
}

// Lets the enemy fall, in the way that its attacker has chosen by SetDeathAnimationSettings.
void EnemyCommonMono::Death(ICharacterObject*, Shared::SharedAwardResult, AudioManager* audioManager, Engine::Camera*) {
  PlayZombieSound(audioManager, _sounds.DeathSound);
  _walk.Stop();  // otherwise the body would slide on
  EnemyAnimator->SetEnabled(false);
  DeathAnimator->KillCharacter(_myDeathAnimationSettings.Get());
  EndFighting();                      // the fight needn't wait until the body has fallen
  _ragdollTimer = RagdollFreezeTime;  // when it has run out, LateUpdate lets the body lie still
}

// Called in each frame, after the animations have moved the enemy's body.
void EnemyCommonMono::LateUpdate() {
  // `Death` starts this timer. When it has run out, the fallen body lies still.
  if (_ragdollTimer) {
    *_ragdollTimer -= Engine::Time::Delta();
    if (*_ragdollTimer <= 0) {
      _ragdollTimer.reset();
      DeathAnimator->ResetRigidbody();
    }
  }

  // For a moment after a hit, the enemy's spine is tilted.
  FadeTilt();
  TiltSpine();
}

// GetHit sets `_hitVector`, which then goes back to 0 little by little. The tilt that the player sees is
// `_hitVectorLerp`, which follows `_hitVector` smoothly.
void EnemyCommonMono::FadeTilt() {
  // ReturnRatePower and RateDeviation say how much the tilt changes in 1/60 s.
  const float sixtieths = Engine::Time::Delta() * 60;
  _hitVector = MoveTowards(_hitVector, {}, sixtieths * static_cast<float>(ReturnRatePower));
  _hitVectorLerp = Lerp(_hitVectorLerp, _hitVector, std::clamp(RateDeviation * sixtieths, 0.0f, 1.0f));
}

// Tilts the spine of an enemy that was hit a moment ago.
void EnemyCommonMono::TiltSpine() {
  const bool isTilted = Dot(_hitVectorLerp, _hitVectorLerp) > 0.01f;
  if (!SpineTransform || !isTilted) return;

  // In each frame, the enemy's animation gives the spine a new rotation (_spinePosed), to which the tilt is added. A
  // dead enemy isn't animated, so its spine still has the rotation of the frame before (_spineTilted). Then keep the
  // old _spinePosed, because otherwise the tilts would add up.
  const Engine::Rotation present = SpineTransform->Local().Rotation;
  const bool isStillTilted = present == _spineTilted;
  if (!isStillTilted) _spinePosed = present;

  _spineTilted = _spinePosed * Engine::Rotation::FromEuler(_hitVectorLerp);
  SpineTransform->SetLocalRotation(_spineTilted);
}

void EnemyCommonMono::OnDisabled() {
  if (DeathAnimator) DeathAnimator->ResetRigidbody();
  _walk.Stop();
}

void EnemyFatMono::DeclareFields(Framework::Fields<EnemyFatMono> fields) {
  MembersAfter<EnemyCommonMono, &EnemyFatMono::SpecialAttackEffect, &EnemyFatMono::SpecialAttackIndex>()(fields);
}

void EnemyFatMono::PlayAttackEffect(int attackIndex) {
  if (SpecialAttackEffect && attackIndex == SpecialAttackIndex) SpecialAttackEffect->Play();
}

void EnemyVomiterMono::DeclareFields(Framework::Fields<EnemyVomiterMono> fields) {
  MembersAfter<EnemyCommonMono, &EnemyVomiterMono::AttackEffect>()(fields);
}

void EnemyVomiterMono::PlayAttackEffect(int) {
  if (AttackEffect) AttackEffect->Play();
}

}  // namespace Zendrik::Game
