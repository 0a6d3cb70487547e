#pragma once

#include <vector>

#include "Engine/Objects/Object.h"
#include "Engine/Physics/RigidBody.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// How a blow throws its victim.
struct DeathAnimationSettings : DataAsset {
  // The velocity that each part of the body gets, relative to how the victim is turned.
  std::vector<Vector3> DirectionVector = std::vector<Vector3>(11);

  // A random one, or null if there are none.
  static DeathAnimationSettings* AnyOf(const std::vector<Ref<DeathAnimationSettings>>& variants);
  static constexpr Members<&DeathAnimationSettings::DirectionVector> DeclareFields{};
};

// The physics only move the bodies of a falling figure, and don't turn them. So this class also tips each body over, in
// the direction in which it flies.
class DeathAnimatorMono : public Engine::Component {
 public:
  Ref<Engine::Object> PlaceHolderTransform;  // an object that stands on the ground; if it is null, the figure itself
  std::vector<Ref<Engine::RigidBody>> Rigidbodies;
  // Head, arms and legs. They stay at the body, and only swing. DirectionVector lists the velocities of the Rigidbodies
  // first, and then those of the Limbs.
  std::vector<Ref<Engine::Object>> Limbs;

  // If `settings` is null, the figure just drops.
  void KillCharacter(const DeathAnimationSettings* settings);
  // Ends the fall. The figure stays as it lies.
  void ResetRigidbody();
  void StandUp();

  using Self = DeathAnimatorMono;
  static constexpr Members<&Self::PlaceHolderTransform, &Self::Rigidbodies, &Self::Limbs> DeclareFields{};

 private:
  void NotePlaces();
  std::vector<Engine::Rotation> ThrowBodies(const DeathAnimationSettings* settings) const;
  void ShowShadow(bool isShown) const;
  Framework::Awaiter<> Fall(std::vector<Engine::Rotation> lying, std::vector<Vector3> limbPushes);
  void SwingLimbs(const std::vector<Vector3>& pushes, float seconds) const;

  Engine::Routine _fall;
  // Where the parts were before the fall: first all Rigidbodies, then all Limbs. Empty while the figure stands.
  std::vector<Engine::Placement> _placesBeforeFall;
};

}  // namespace Zendrik::Game
