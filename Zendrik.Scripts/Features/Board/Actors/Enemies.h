#pragma once

#include <vector>

#include "Zendrik.Scripts/Common/Audio/AudioDescriptions.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

namespace DataBinding {
class TweenAnimation;
}
namespace Engine {
class Animator;
struct AnimatorController;
}  // namespace Engine

namespace Zendrik::Game {

class DeathAnimatorMono;

// A zombie on the board. It comes from a pool, so each fight begins with InitAudio and Init. Then SetActive lets it
// appear.
class EnemyCommonMono : public LandingZoneObject, public ICharacterObject {
 public:
  static constexpr float RagdollFreezeTime = 2;  // seconds after which a body that has fallen lies still

  Ref<Engine::Animator> EnemyAnimator;  // the animator on the enemy's own object, unless the content names another one
  std::vector<Ref<Engine::AnimatorController>> AnimatorControllers;  // one is chosen at random for each fight
  // How the enemy walks. Both curves run from the start of the walk (0) to its end (1). `Curve` says which part of the
  // way is covered, and `AnimationMovingCurve` how much the legs move.
  Engine::Curve Curve = Engine::Curve::Linear();
  Engine::Curve AnimationMovingCurve;
  Ref<DeathAnimatorMono> DeathAnimator;
  Ref<Engine::Object> SpineTransform;
  int ShakePower = 30;         // how far a hit tilts the spine, in degrees
  int ReturnRatePower = 4;     // how far the tilt goes back in 1/60 s, in degrees
  float RateDeviation = 0.4f;  // how much of the way to the wanted tilt the spine covers in 1/60 s
  Ref<DataBinding::TweenAnimation> DamageTween;
  std::vector<Ref<DeathAnimationSettings>> EnemyDeathAnimationSettings;  // how a victim of this enemy may fall
  std::vector<Ref<DataBinding::TweenAnimation>> AppearanceTweenAnimations;
  float SpawnDurationMultiplier = 1, FirstShowingDurationMultiplier = 0.5f;  // multiply the durations of these tweens
  std::vector<Ref<Engine::ParticleSystem>> AppearanceParticleSystem;

  void InitAudio(const ZombieVariantAudioDescription& audioDescription) { _sounds = audioDescription; }
  using LandingZoneObject::Init;
  void Init(const LandingZoneObjectContext& context) override;
  // Returns where the enemy will be this many seconds after the start of its walk.
  Vector3 PredictPositionAtTime(float time) const;

  void SetActive(bool state, AudioManager* audioManager, NavigationSystem* navigationSystem) override;
  void Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) override;
  void Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) override;
  void SetDeathAnimationSettings(DeathAnimationSettings* settings) override;
  void SetHitProjectile(Engine::Mesh& mesh, Engine::Material& material, const Vector3& targetPos) override;
  void GetHit(const Vector3& attackerPosition, std::int64_t damage, std::int64_t currentHealth) override;
  void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
             Engine::Camera* camera) override;
  bool IsCurrentProcess() const override { return !_isDisabled; }
  void SpeedUp() override {}

  // Called by the walking clips at each step.
  void PlaySoundStep();

  void OnCreated() override;
  void LateUpdate() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<EnemyCommonMono> fields);
  static void DeclareMethods(Engine::Methods<EnemyCommonMono> methods);

 protected:
  virtual void PlayAttackEffect(int /*attackIndex*/) {}

 private:
  void ForgetLastFight();
  void Place(const LandingZoneObjectContext& context);
  void Walk(std::vector<Vector3> way, float duration);
  void StandUp();
  void PlayAppearance(float durationMultiplier);
  Framework::Awaiter<> MoveToTarget();
  void FadeTilt();
  void TiltSpine();
  // Between these two calls, IsCurrentProcess returns true.
  void BeginFighting() { _isDisabled = false; }
  void EndFighting() { DisableObject(/*immediately=*/false); }

  ZombieVariantAudioDescription _sounds;
  AudioManager* _audioManager = nullptr;
  bool _isFirstShowing = false, _isBoss = false;
  Vector3 _targetPosition;                      // the tile on which the fight takes place
  std::vector<Vector3> _wayIn;                  // the points through which the enemy walks in; empty if it doesn't
  std::vector<float> _appearanceTweenDuration;  // of each tween, before it is multiplied

  std::vector<Vector3> _pathWaypoints;
  float _enemyPathMoveDuration = 0;
  Engine::Routine _walk;

  // After a hit, the spine tilts towards `_hitVector`. `_hitVectorLerp` is its tilt at the moment. Both are angles in
  // degrees.
  Vector3 _hitVector, _hitVectorLerp;
  Engine::Rotation _spinePosed, _spineTilted;  // the spine's rotation without the tilt, and with it

  Ref<DeathAnimationSettings> _myDeathAnimationSettings;
  std::optional<float> _ragdollTimer;  // seconds until the fallen body lies still; empty if it doesn't fall
};

class EnemyFatMono : public EnemyCommonMono {
 public:
  Ref<Engine::ParticleSystem> SpecialAttackEffect;
  int SpecialAttackIndex = 0;  // the number of the attack clip that shows this effect

  static void DeclareFields(Framework::Fields<EnemyFatMono> fields);

 private:
  void PlayAttackEffect(int attackIndex) override;
};

class EnemyVomiterMono : public EnemyCommonMono {
 public:
  Ref<Engine::ParticleSystem> AttackEffect;

  static void DeclareFields(Framework::Fields<EnemyVomiterMono> fields);

 private:
  void PlayAttackEffect(int attackIndex) override;
};

}  // namespace Zendrik::Game
