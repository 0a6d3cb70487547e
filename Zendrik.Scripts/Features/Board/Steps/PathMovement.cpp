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

ForkSelectedSide GetForkSelectedSide(const Shared::TileDescription* tile, Shared::IUser& user) {
  if (!tile || !tile->AsFork()) return ForkSelectedSide::None;
  return static_cast<ForkSelectedSide>(user.GetCounter("path_direction").Amount());
}

Vector3 GetNextTilePosition(Shared::IUser& user, PathViewManager& views) {
  Vector3 sum;
  float count = 0;
  for (const Shared::TileAhead& next : user.CurrentPath().GraphData.GetTilesForwardWithDistance(1)) {
    const TileViewPtr view = views.TryGetTileView(next.TileId);
    if (!view) continue;
    sum += view->Position();
    ++count;
  }
  if (count > 0) return sum / count;
  const TileViewPtr current = views.GetCurrentTileView();
  return current->Position() + current->Rotation() * Forward;
}

}  // namespace Zendrik::Game::PathMovementHelper
