#pragma once

#include <vector>

#include "Engine/Objects/Object.h"
#include "Engine/Physics/RigidBody.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// How a blow throws its victim: a velocity for each body, in the victim's own axes.
struct DeathAnimationSettings : DataAsset {
  std::vector<Vector3> DirectionVector = std::vector<Vector3>(11);

  // Null for an empty list.
  static DeathAnimationSettings* AnyOf(const std::vector<Ref<DeathAnimationSettings>>& variants);
  static constexpr Members<&DeathAnimationSettings::DirectionVector> DeclareFields{};
};

// Lets a figure fall. Bodies have neither joints nor shapes, so each is also tipped over, the way that it flies.
class DeathAnimatorMono : public Engine::Component {
 public:
  Ref<Engine::Object> PlaceHolderTransform;  // stands on the ground; the own object without one
  std::vector<Ref<Engine::RigidBody>> Rigidbodies;
  // These hang on their joints, and are flung about by the pushes that follow those of the bodies.
  std::vector<Ref<Engine::Object>> Limbs;

  // Nothing happens to an inactive figure. Without settings it only falls.
  void KillCharacter(const DeathAnimationSettings* settings);
  // The bodies stay where they are.
  void ResetRigidbody();
  // And go back to where they were before the fall.
  void StandUp();

  using Self = DeathAnimatorMono;
  static constexpr Members<&Self::PlaceHolderTransform, &Self::Rigidbodies, &Self::Limbs> DeclareFields{};

 private:
  void ShowShadow(bool isShown) const;
  Framework::Awaiter<> Fall(std::vector<Engine::Rotation> lying, std::vector<Vector3> flings);

  Engine::Routine _fall;
  std::vector<Engine::Placement> _standing;  // while it lies: of the bodies, then of the limbs
};

}  // namespace Zendrik::Game
