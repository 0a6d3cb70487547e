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

// A zombie. One use: InitAudio and Init place it, SetActive lets it appear, it fights, and Death fells it. It is a
// process from Init to Death.
class EnemyCommonMono : public LandingZoneObject, public ICharacterObject {
 public:
  static constexpr float RagdollFreezeTime = 2;

  Ref<Engine::Animator> EnemyAnimator;  // the one on its own object, unless content names another
  std::vector<Ref<Engine::AnimatorController>> AnimatorControllers;  // one of them for each spawn
  // Over the share of a walk's time: the share of its way, and how much the legs move.
  Engine::Curve Curve = Engine::Curve::Linear();
  Engine::Curve AnimationMovingCurve;
  Ref<DeathAnimatorMono> DeathAnimator;
  Ref<Engine::Object> SpineTransform;
  int ShakePower = 30;         // degrees by which a hit tilts the spine
  int ReturnRatePower = 4;     // degrees by which the tilt eases in 1/60 s
  float RateDeviation = 0.4f;  // the share of the tilt that the spine follows in 1/60 s
  Ref<DataBinding::TweenAnimation> DamageTween;
  std::vector<Ref<DeathAnimationSettings>> EnemyDeathAnimationSettings;  // for its victims
  std::vector<Ref<DataBinding::TweenAnimation>> AppearanceTweenAnimations;
  float SpawnDurationMultiplier = 1, FirstShowingDurationMultiplier = 0.5f;  // of those tweens
  std::vector<Ref<Engine::ParticleSystem>> AppearanceParticleSystem;

  void InitAudio(const ZombieVariantAudioDescription& audioDescription) { _sounds = audioDescription; }
  using LandingZoneObject::Init;
  void Init(const LandingZoneObjectContext& context) override;
  // So many seconds into its walk; where it stands if it has none.
  Vector3 PredictPositionAtTime(float time) const;

  void SetActive(bool state, AudioManager* audioManager, NavigationSystem* navigationSystem) override;
  void Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) override;
  void Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) override;
  void SetDeathAnimationSettings(DeathAnimationSettings* settings) override;
  void SetHitProjectile(Engine::Mesh& mesh, Engine::Material& material, const Vector3& targetPos) override;
  void GetHit(const Vector3& ownerPos, std::int64_t damage, std::int64_t currentHealth) override;
  void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
             Engine::Camera* camera) override;
  bool IsCurrentProcess() const override { return !_isDisabled; }
  void SpeedUp() override {}

  // For clips.
  void PlaySoundStep();

  void OnCreated() override;
  void LateUpdate() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<EnemyCommonMono> fields);
  static void DeclareMethods(Engine::Methods<EnemyCommonMono> methods);

 protected:
  virtual void PlayAttackEffect(int /*attackIndex*/) {}

 private:
  void Walk(std::vector<Vector3> way, float duration);
  void PlayAppearance(float durationMultiplier);
  Framework::Awaiter<> MoveToTarget();
  void TiltSpine();

  ZombieVariantAudioDescription _sounds;
  AudioManager* _audioManager = nullptr;
  bool _isFirstShowing = false, _isBoss = false;
  Vector3 _targetPosition;                      // the tile of the fight
  std::vector<Vector3> _wayIn;                  // in a first showing
  std::vector<float> _appearanceTweenDuration;  // as authored

  std::vector<Vector3> _pathWaypoints;
  float _enemyPathMoveDuration = 0;
  Engine::Routine _walk;

  Vector3 _hitVector, _hitVectorLerp;  // the tilt that the spine goes for, and the one that it has
  Engine::Rotation _spinePosed, _spineTilted;

  Ref<DeathAnimationSettings> _myDeathAnimationSettings;
  std::optional<float> _ragdollTimer;  // while it falls
};

class EnemyFatMono : public EnemyCommonMono {
 public:
  Ref<Engine::ParticleSystem> SpecialAttackEffect;
  int SpecialAttackIndex = 0;  // the attack that shows it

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
