#pragma once

#include <cstdint>
#include <memory>

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// Whatever stands on the board and is played by a scenario: the character, enemies, chests, the effects of tiles. They
// come from pools, so every use begins with Init:
//
//   chest.Init({.TargetTransform = &tile, .AudioManager = &audio, .NavigationSystem = &navigation});
//   chest.PrepareDeath(award, collections);
//   chest.Death(&character, award, &audio, camera);   // and wait while IsCurrentProcess()
namespace Engine {
class Camera;
class Material;
struct Mesh;
class ParticleSystem;
}  // namespace Engine

namespace Zendrik::Shared {
class CollectionsService;
struct IAwardResult;
// For a part of a result: SharedAwardResult(whole, &part).
using SharedAwardResult = std::shared_ptr<const IAwardResult>;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class AudioManager;
struct DeathAnimationSettings;
class ICharacterObject;
class NavigationSystem;

enum class RewardSource { Path, Kill, Quest, Collections };

class ILandingZoneObject : public IProcessableObject {
 public:
  // What is placed and moved.
  virtual Engine::Object& LandingObjectTransform() const = 0;
  // From its position to where hits and damage numbers are aimed.
  virtual Vector3 HitPoint() const = 0;
  // Its end, caused by the target: a chest opens for it, a fighter falls by it. Without audio it is silent.
  virtual void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
                     Engine::Camera* camera) = 0;
};

class IDeathPreparableLandingZoneObject : public virtual ILandingZoneObject {
 public:
  // When the scenario that will end it is built.
  virtual void PrepareDeath(const Shared::IAwardResult& awardResult, const Shared::CollectionsService& collections) = 0;
};

// One who fights.
class ICharacterObject : public virtual ILandingZoneObject {
 public:
  Vector3 GetPosition() const { return LandingObjectTransform().Position(); }
  virtual void Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) = 0;
  virtual void Idle() {}
  virtual void Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) = 0;
  virtual void ApplyReward(const Shared::SharedAwardResult&, RewardSource) {}
  // Showing plays its appearance.
  virtual void SetActive(bool state, AudioManager* audioManager, NavigationSystem* navigationSystem) = 0;
  virtual void PrepareWeapon() {}
  virtual void Greet() {}
  // How it will fall; its attacker chooses.
  virtual void SetDeathAnimationSettings(DeathAnimationSettings* settings) = 0;
  // Leaves a projectile stuck in it, pointing at a place in the world.
  virtual void SetHitProjectile(Engine::Mesh&, Engine::Material&, const Vector3& /*targetPos*/) {}
  virtual void GetHit(const Vector3& ownerPos, std::int64_t damage, std::int64_t currentHealth) = 0;
  // Shows the damage that it has dealt, at a place in the world.
  virtual void SpawnDamageNumbers(const Vector3& /*target*/, std::int64_t /*damageValue*/) {}
};

struct LandingZoneObjectContext {
  Engine::Object* TargetTransform = nullptr;  // mostly a tile
  Game::AudioManager* AudioManager = nullptr;
  Game::NavigationSystem* NavigationSystem = nullptr;
  float DistanceSpawn = 0;
  bool IsFirstShowing = false;  // an enemy in the camera's show of a new kind
  bool IsBoss = false;
  float SpawnAngle = 0;          // in degrees, from the target's forward axis
  std::vector<Vector3> WayIn{};  // on which a new kind walks into the show; empty: straight to the target

  bool operator==(const LandingZoneObjectContext&) const = default;
};

struct CustomTransform {
  Vector3 Position;
  Vector3 Rotation;  // in degrees

  static constexpr Members<&CustomTransform::Position, &CustomTransform::Rotation> DeclareFields{};
};

class LandingZoneObject : public Engine::Component, public virtual ILandingZoneObject {
 public:
  // What is shown and hidden; like what is placed, it is the component's own object unless content names another.
  Engine::Object& LandingObject() const { return _landingObject ? *_landingObject : Owner(); }
  Engine::Object& LandingObjectTransform() const override {
    return _landingObjectTransform ? *_landingObjectTransform : Owner();
  }
  Vector3 HitPoint() const override { return _hitPoint; }

  // A new use, where it stands.
  virtual void Init() { _isDisabled = false; }
  // A new use, at its offset from the target.
  virtual void Init(const LandingZoneObjectContext& context);
  // Ends its process.
  virtual void DisableObject(bool /*immediately*/) { _isDisabled = true; }

  static void DeclareFields(Framework::Fields<LandingZoneObject> fields);

 protected:
  Ref<Engine::ParticleSystem> HitProjectileParticles;
  bool _isDisabled = false;

 private:
  Ref<Engine::Object> _landingObject, _landingObjectTransform;
  CustomTransform _offsetObject;
  Vector3 _hitPoint;
};

// Turns the object towards the point, about the vertical axis only; not at all where the point is right above or below.
void LookTarget(Engine::Object& object, const Vector3& targetPos);
// Straight on by at most the distance.
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float distance);

}  // namespace Zendrik::Game
