#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/Interpolation.h"

namespace Zendrik::Game::PathMovementHelper {

float AngleBetween(const Vector3& a, const Vector3& b) {
  const float lengths = Length(a) * Length(b);
  if (lengths < 1e-15f) return 0;
  return std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * 180 / std::numbers::pi_v<float>;
}

Engine::Rotation GetViewDirectionByTangent(const Vector3& tangent, const PathSceneRoot& scene, bool useCorrection) {
  const auto along = Engine::Rotation::Looking({tangent.X, 0, tangent.Z});
  if (!useCorrection) return along;
  const Engine::Rotation present = scene.Character->LandingObjectTransform().Rotation();
  const PathCharacterAnimationParameters& parameters = *scene.CharacterAnimationParameters;
  if (AngleBetween(present * Forward, along * Forward) <= parameters.AngleToUseViewCorrection) return along;
  return QuaternionLerp(present, along).Evaluate(parameters.ViewCorrectionValue);
}

Engine::Rotation GetCameraTargetRotation(const Vector3& lastVisibleTilePosition, const Vector3& followTargetPosition,
                                         const Vector3& followTargetForward, float compensationDivider) {
  const auto significant = [](float part) { return std::abs(part) > 0.001f ? part : 0; };
  const Vector3 way = lastVisibleTilePosition - followTargetPosition;
  const Vector3 direction = Normalized(Vector3{significant(way.X), significant(way.Y), significant(way.Z)});
  const float weight = ProgressOf(AngleBetween(followTargetForward, direction), compensationDivider);
  const Vector3 blend = Lerp(followTargetForward, direction, weight);
  return Engine::Rotation::Looking({blend.X, 0, blend.Z});
}

Engine::Rotation GetCameraTargetRotation(const PathViewManager& views, const TileViewPtr& tile, const Vector3& position,
                                         const Vector3& forward, const PathCameraAnimationParameters& camera) {
  const TileViewPtr last = views.GetLastVisibleTile(tile, camera.ViewTileOffset);
  if (!last->Tile().AsFork()) {
    return GetCameraTargetRotation(last->Position(), position, forward, camera.CameraCompensationDivider);
  }
  const Vector3 way = GetNextTilePosition(views, *last) - position;
  return Engine::Rotation::Looking({way.X, 0, way.Z});
}

ForkSelectedSide GetForkSelectedSide(const Shared::TileDescription* tile, Shared::IUser& user) {
  if (!tile || !tile->AsFork()) return ForkSelectedSide::None;
  return static_cast<ForkSelectedSide>(user.GetCounter("path_direction").Amount());
}

Vector3 GetNextTilePosition(const PathViewManager& views, const TileView& tile) {
  const std::vector<TileViewPtr> next = views.GetNextTiles(tile);
  if (next.empty()) return tile.Position() + tile.Rotation() * Forward;
  Vector3 sum;
  for (const TileViewPtr& view : next) sum += view->Position();
  return sum / static_cast<float>(next.size());
}

}  // namespace Zendrik::Game::PathMovementHelper
