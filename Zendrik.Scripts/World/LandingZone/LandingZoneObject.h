#pragma once

#include <cstdint>
#include <memory>

#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

// The things on the board that scenarios (World/Scenarios/Scenario.h) make do something: the character, enemies,
// chests, the effects of tiles. They are used again and again, so each use begins with Init. A chest is opened like
// this:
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
// What an action has given to the player. SharedAwardResult(whole, &part) points to a part of the result, and keeps the
// whole result in memory.
using SharedAwardResult = std::shared_ptr<const IAwardResult>;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class AudioManager;
struct DeathAnimationSettings;
class ICharacterObject;
class NavigationSystem;

enum class RewardSource { Path, Kill, Quest, Collections };

// A thing on the board, such as a chest or an enemy.
class ILandingZoneObject : public IProcessableObject {
 public:
  // The object that is placed and moved.
  virtual Engine::Object& LandingObjectTransform() const = 0;
  // Where others aim, relative to the position of the object. Damage is shown there too.
  virtual Vector3 HitPoint() const = 0;
  // Shows the end of this thing: a chest opens and shows its reward, and a fighter falls. `target` is the character
  // that has opened or beaten it. If `audioManager` is null, there is no sound.
  virtual void Death(ICharacterObject* target, Shared::SharedAwardResult awardResult, AudioManager* audioManager,
                     Engine::Camera* camera) = 0;
};

class IDeathPreparableLandingZoneObject : public virtual ILandingZoneObject {
 public:
  // A chest loads the icons of the award, which will float out of it. Must be called some time before Death, with the
  // same award.
  virtual void PrepareDeath(const Shared::IAwardResult& awardResult, const Shared::CollectionsService& collections) = 0;
};

// Anybody who can fight: the player's character, an enemy, or another player.
class ICharacterObject : public virtual ILandingZoneObject {
 public:
  Vector3 GetPosition() const { return LandingObjectTransform().Position(); }
  virtual void Attack(ICharacterObject& target, bool skipAnimation, AudioManager* audioManager) = 0;
  virtual void Idle() {}
  virtual void Move(NavigationSystem& navigationSystem, const Vector3& targetPos, float duration) = 0;
  virtual void ApplyReward(const Shared::SharedAwardResult&, RewardSource) {}
  // An enemy appears with an animation.
  virtual void SetActive(bool state, AudioManager* audioManager, NavigationSystem* navigationSystem) = 0;
  virtual void PrepareWeapon() {}
  virtual void Greet() {}
  // The attacker calls this, because the fall depends on the attacker's weapon.
  virtual void SetDeathAnimationSettings(DeathAnimationSettings* settings) = 0;
  // Shows an arrow or another projectile that stays stuck in this fighter, and points to `targetPos` in the world.
  virtual void SetHitProjectile(Engine::Mesh&, Engine::Material&, const Vector3& /*targetPos*/) {}
  // `ownerPos` is where the attacker stands.
  virtual void GetHit(const Vector3& ownerPos, std::int64_t damage, std::int64_t currentHealth) = 0;
  // Shows the damage that this fighter has done to somebody at the position `target`.
  virtual void SpawnDamageNumbers(const Vector3& /*target*/, std::int64_t /*damageValue*/) {}
};

// Where and how a thing appears on the board.
struct LandingZoneObjectContext {
  Engine::Object* TargetTransform = nullptr;  // where it appears; mostly a tile
  Game::AudioManager* AudioManager = nullptr;
  Game::NavigationSystem* NavigationSystem = nullptr;
  float DistanceSpawn = 0;      // how far from the target an enemy appears; it then walks there
  bool IsFirstShowing = false;  // true for a boss or an enemy that looks new, which the camera introduces
  bool IsBoss = false;
  float SpawnAngle = 0;          // on which side of the target it appears: the angle in degrees from the target's front
  std::vector<Vector3> WayIn{};  // the way on which an enemy that looks new comes; if it is empty, it comes straight

  bool operator==(const LandingZoneObjectContext&) const = default;
};

// Relative to another object, such as a weapon to the hand.
struct CustomTransform {
  Vector3 Position;
  Vector3 Rotation;  // in degrees

  static constexpr Members<&CustomTransform::Position, &CustomTransform::Rotation> DeclareFields{};
};

// What all things on the board have in common.
class LandingZoneObject : public Engine::Component, public virtual ILandingZoneObject {
 public:
  // This object is shown and hidden, and LandingObjectTransform is placed and moved.
  Engine::Object& LandingObject() const { return _landingObject ? *_landingObject : Owner(); }
  Engine::Object& LandingObjectTransform() const override {
    return _landingObjectTransform ? *_landingObjectTransform : Owner();
  }
  Vector3 HitPoint() const override { return _hitPoint; }

  // Begins a new use of the object, which stays where it is.
  virtual void Init() { _isDisabled = false; }
  // Begins a new use, and places the object at `context.TargetTransform`.
  virtual void Init(const LandingZoneObjectContext& context);
  // Ends the use that Init has begun.
  virtual void DisableObject(bool /*immediately*/) { _isDisabled = true; }

  static void DeclareFields(Framework::Fields<LandingZoneObject> fields);

 protected:
  Ref<Engine::ParticleSystem> HitProjectileParticles;
  bool _isDisabled = false;  // true after this use has ended; most scenarios wait for the object until then

 private:
  Ref<Engine::Object> _landingObject, _landingObjectTransform;
  CustomTransform _offsetObject;  // where the object is placed, relative to the target
  Vector3 _hitPoint;
};

// Turns the object towards the point, but neither up nor down.
void LookTarget(Engine::Object& object, const Vector3& targetPos);
// Never goes further than to `to`.
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float distance);

}  // namespace Zendrik::Game
