#pragma once

#include "Engine/Geometry/Placement.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Tools/Reactive/Property.h"

// How fast and which way the character and the camera move on the board.
namespace Zendrik::Game {

class PathSceneRoot;
class PathViewManager;

// Left and Right are also the positions among a fork's children.
enum class ForkSelectedSide { None = -1, Left, Right };

// These two are services of the board's scope.
class IMovementSpeedProvider {
 public:
  virtual ~IMovementSpeedProvider() = default;

  virtual const Tools::Property<float>& MovementSpeedMultiplier() const = 0;
  float TimeMultiplier() const { return 1 / MovementSpeedMultiplier().Value(); }
};

// Skips what the board shows, from SpeedUp to EndSpeedUp.
class IPathAnimationsProvider {
 public:
  virtual ~IPathAnimationsProvider() = default;

  virtual bool IsSpeedUpped() const = 0;
  virtual void SpeedUp() = 0;
  virtual void EndSpeedUp() = 0;
};

namespace PathMovementHelper {

inline constexpr Engine::Vector3 Forward{0, 0, 1};

// In degrees; 0 where one has no length.
float AngleBetween(const Engine::Vector3& a, const Engine::Vector3& b);

// Level along the tangent. With the correction, a sharp turn is made only in part from where the character faces now.
Engine::Rotation GetViewDirectionByTangent(const Engine::Vector3& tangent, const PathSceneRoot& scene,
                                           bool useCorrection);
// Between the way that the target faces and the way to the tile: the further they part, the nearer to the tile.
Engine::Rotation GetCameraTargetRotation(const Engine::Vector3& lastVisibleTilePosition,
                                         const Engine::Vector3& followTargetPosition,
                                         const Engine::Vector3& followTargetForward, float compensationDivider);
// None for what is no fork.
ForkSelectedSide GetForkSelectedSide(const Shared::TileDescription* tile, Shared::IUser& user);
// At a fork, the middle of the two. At the end of the path, straight ahead.
Engine::Vector3 GetNextTilePosition(Shared::IUser& user, PathViewManager& views);

}  // namespace PathMovementHelper
}  // namespace Zendrik::Game
