#pragma once

#include "Engine/Geometry/Placement.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Reactive/Property.h"

// The speed and the directions in which the character and the camera move on the board.
namespace Zendrik::Game {

class PathSceneRoot;
class PathViewManager;

// Left and Right are also the indexes of these ways in the Children of the fork's tile.
enum class ForkSelectedSide { None = -1, Left, Right };

class IMovementSpeedProvider {
 public:
  virtual ~IMovementSpeedProvider() = default;

  virtual const Tools::Property<float>& MovementSpeedMultiplier() const = 0;
  float TimeMultiplier() const { return 1 / MovementSpeedMultiplier().Value(); }
};

// From SpeedUp to EndSpeedUp, the player skips what the board shows, also what only starts in the meantime.
class IPathAnimationsProvider {
 public:
  virtual ~IPathAnimationsProvider() = default;

  virtual bool IsSpeedUpped() const = 0;
  virtual void SpeedUp() = 0;
  virtual void EndSpeedUp() = 0;
};

namespace PathMovementHelper {

inline constexpr Engine::Vector3 Forward{0, 0, 1};

// In degrees. Returns 0 if a direction has no length.
float AngleBetween(const Engine::Vector3& a, const Engine::Vector3& b);

// Returns how the character has to be turned to look along its path. `tangent` is the direction of the path. If
// `useCorrection` is true and the character would have to turn a lot, the result is only a part of the turn, so that
// the character turns smoothly over several frames.
Engine::Rotation GetViewDirectionByTangent(const Engine::Vector3& tangent, const PathSceneRoot& scene,
                                           bool useCorrection);
// Returns how the camera behind the character (`followTarget`) has to be turned, so that the player sees where the path
// leads.
Engine::Rotation GetCameraTargetRotation(const Engine::Vector3& lastVisibleTilePosition,
                                         const Engine::Vector3& followTargetPosition,
                                         const Engine::Vector3& followTargetForward, float compensationDivider);
// Returns None if the tile isn't a fork, or if the player hasn't chosen yet.
ForkSelectedSide GetForkSelectedSide(const Shared::TileDescription* tile, Shared::IUser& user);
Engine::Vector3 GetNextTilePosition(Shared::IUser& user, PathViewManager& views);

}  // namespace PathMovementHelper
}  // namespace Zendrik::Game
