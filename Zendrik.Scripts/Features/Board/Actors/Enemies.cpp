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
constexpr int AttackVariants = 3;

void PlayZombieSound(AudioManager* audio, const SoundField& sound) {
  if (audio) audio->Play(AudioGroupType::Zombies, sound);
}

std::string PointText(const Vector3& point) {
  return fmt::format("({:.2f}, {:.2f}, {:.2f})", point.X, point.Y, point.Z);
}

}  // namespace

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
  Init();
  // Nothing is left of its last use, and it is not seen before it appears.
  LandingObject().SetActive(false);
  _walk.Stop();
  _pathWaypoints.clear();
  _myDeathAnimationSettings = {};
  _hitVector = _hitVectorLerp = {};

  _audioManager = context.AudioManager;
  _isFirstShowing = context.IsFirstShowing;
  _isBoss = context.IsBoss;
  _targetPosition = context.TargetTransform->Position();
  const auto ahead = [&](float degrees, float distance) {
    const Vector3 forward = context.TargetTransform->Rotation() * Vector3{0, 0, 1};
    return _targetPosition + Engine::Rotation::AboutAxis({0, 1, 0}, degrees) * forward * distance;
  };
  _wayIn = context.WayIn;
  if (_isFirstShowing && !_isBoss && _wayIn.empty()) {
    _wayIn = {ahead(context.SpawnAngle, context.DistanceSpawn * 2), ahead(context.SpawnAngle, context.DistanceSpawn)};
  }
  for (Vector3& point : _wayIn) point = context.NavigationSystem->GetNavMeshPoint(point);
  LandingObjectTransform().SetPosition(
      _wayIn.empty() ? context.NavigationSystem->GetNavMeshPoint(ahead(context.SpawnAngle, context.DistanceSpawn))
                     : _wayIn.front());
  if (_isFirstShowing) {
    PlayZombieSound(_audioManager, _isBoss ? _sounds.BossIntroSound : _sounds.IntroSound);
  } else if (const auto count = static_cast<int>(AnimatorControllers.size())) {
    EnemyAnimator->SetController(AnimatorControllers[Engine::Random::Range(0, count)].Get());
  }
}

void EnemyCommonMono::SetActive(bool state, AudioManager* audioManager, NavigationSystem*) {
  LandingObject().SetActive(state);
  if (!state) return;
  Owner().SetActive(true);  // it leaves its pool switched off
  _ragdollTimer.reset();
  DeathAnimator->StandUp();
  EnemyAnimator->Rebind();  // it stopped in the middle of the fight that felled it
  EnemyAnimator->SetEnabled(true);
  LookTarget(LandingObjectTransform(), _targetPosition);
  if (!_isFirstShowing) {
    PlayZombieSound(audioManager, _sounds.SpawnSound);
    for (const auto& particles : AppearanceParticleSystem) particles->Play();
  } else if (_isBoss) {
    EnemyAnimator->SetTrigger(AnimatorParameters::SpecialAppearance);
  } else {
    Walk(_wayIn, FirstShowingWalkSeconds);
  }
  PlayAppearance(_isFirstShowing ? FirstShowingDurationMultiplier : SpawnDurationMultiplier);
}

void EnemyCommonMono::PlayAppearance(float durationMultiplier) {
  for (std::size_t i = 0; i < AppearanceTweenAnimations.size(); ++i) {
    DataBinding::TweenAnimation& tween = *AppearanceTweenAnimations[i];
    if (i == _appearanceTweenDuration.size()) _appearanceTweenDuration.push_back(tween.Duration);
    tween.Duration = durationMultiplier * _appearanceTweenDuration[i];
    tween.StopAndReset();
    tween.Play();
  }
}

void EnemyCommonMono::Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) {
  const Vector3 start = GetPosition(), end = navigationSystem.GetNavMeshPoint(targetPos);
  const std::optional<std::vector<Vector3>> path = navigationSystem.TryCalculatePath(start, end);
  if (!path) {
    return Engine::Logger::LogError(
        fmt::format("Cannot calculate path between {0} - {1}", PointText(start), PointText(end)));
  }
  Walk(NavigationUtils::SmoothPath(*path), duration);
}

void EnemyCommonMono::Walk(std::vector<Vector3> way, float duration) {
  _pathWaypoints = std::move(way);
  _enemyPathMoveDuration = duration;
  _walk.Stop();
  LookTarget(LandingObjectTransform(), _pathWaypoints.back());
  _walk = StartRoutine(MoveToTarget());
}

Framework::Awaiter<> EnemyCommonMono::MoveToTarget() {
  for (float elapsed = 0;;) {
    elapsed += Engine::Time::Delta();
    const float time = elapsed < _enemyPathMoveDuration ? elapsed / _enemyPathMoveDuration : 1;
    LandingObjectTransform().SetPosition(
        NavigationUtils::WaypointsPathLerp(_pathWaypoints, _isFirstShowing ? time : Curve.At(time)));
    if (time >= 1) break;
    EnemyAnimator->SetFloat(AnimatorParameters::MoveBlend, _isFirstShowing ? 1 : AnimationMovingCurve.At(time));
    co_await Engine::NextFrame();
  }
  EnemyAnimator->SetFloat(AnimatorParameters::MoveBlend, 0);
}

Vector3 EnemyCommonMono::PredictPositionAtTime(float time) const {
  if (_isBoss || _pathWaypoints.empty()) return GetPosition();
  const float share = _enemyPathMoveDuration > 0 ? std::clamp(time / _enemyPathMoveDuration, 0.0f, 1.0f) : 1;
  return NavigationUtils::WaypointsPathLerp(_pathWaypoints, share);
}

void EnemyCommonMono::Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) {
  LookTarget(LandingObjectTransform(), target.GetPosition());
  _isDisabled = false;
  target.SetDeathAnimationSettings(DeathAnimationSettings::AnyOf(EnemyDeathAnimationSettings));
  EnemyAnimator->SetFloat(AnimatorParameters::MoveBlend, 0);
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

void EnemyCommonMono::SetHitProjectile(Engine::Mesh& mesh, Engine::Material& material, const Vector3& targetPos) {
  if (!HitProjectileParticles) return;
  Engine::ParticleSystem& stuck = *HitProjectileParticles;
  stuck.Mesh = mesh;
  stuck.SharedMaterial = material;
  const std::size_t before = stuck.Particles.size();
  stuck.Emit(1);
  if (stuck.Particles.size() == before) return;
  const Vector3 direction = stuck.Owner().Rotation().Inverse() * (targetPos - stuck.Owner().Position());
  stuck.Particles.back().Turn = Engine::Rotation::Looking(direction).ToEuler();
}

void EnemyCommonMono::GetHit(const Vector3& ownerPos, std::int64_t damage, std::int64_t) {
  if (damage <= 0) return;
  const Vector3 away = ownerPos - GetPosition();
  const Vector3 direction = Length(away) > 1e-5f ? Normalized(away) : Vector3();
  if (DamageTween) DamageTween->Play();
  EnemyAnimator->SetFloat(AnimatorParameters::DirectionHit, direction.X + Engine::Random::Range(-0.3f, 0.3f));
  EnemyAnimator->SetTrigger(AnimatorParameters::HitReaction);
  _hitVector = direction * static_cast<float>(ShakePower);
}

void EnemyCommonMono::Death(ICharacterObject*, Shared::SharedAwardResult, AudioManager* audioManager, Engine::Camera*) {
  PlayZombieSound(audioManager, _sounds.DeathSound);
  _walk.Stop();  // or the body would slide on
  EnemyAnimator->SetEnabled(false);
  DeathAnimator->KillCharacter(_myDeathAnimationSettings.Get());
  DisableObject(false);
  _ragdollTimer = RagdollFreezeTime;
}

void EnemyCommonMono::LateUpdate() {
  if (_ragdollTimer && (*_ragdollTimer -= Engine::Time::Delta()) <= 0) {
    _ragdollTimer.reset();
    DeathAnimator->ResetRigidbody();
  }
  TiltSpine();
}

void EnemyCommonMono::TiltSpine() {
  const float sixtieths = Engine::Time::Delta() * 60;
  _hitVector = MoveTowards(_hitVector, {}, sixtieths * static_cast<float>(ReturnRatePower));
  _hitVectorLerp = Lerp(_hitVectorLerp, _hitVector, std::clamp(RateDeviation * sixtieths, 0.0f, 1.0f));
  if (!SpineTransform || Dot(_hitVectorLerp, _hitVectorLerp) <= 0.01f) return;
  // Where no clip has posed the bone since, as in death, the last tilt is replaced and not added to.
  if (SpineTransform->Local().Rotation != _spineTilted) _spinePosed = SpineTransform->Local().Rotation;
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
