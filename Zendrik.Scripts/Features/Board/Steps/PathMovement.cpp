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
  const float cosine = std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f);  // rounding can make it slightly larger than 1
  return std::acos(cosine) * 180 / std::numbers::pi_v<float>;
}

Engine::Rotation GetViewDirectionByTangent(const Vector3& tangent, const PathSceneRoot& scene, bool useCorrection) {
  // Leave out the tangent's height, so that the character stays upright where the path goes up or down.
  const auto alongPath = Engine::Rotation::Looking({tangent.X, 0, tangent.Z});
  if (!useCorrection) return alongPath;

  const PathCharacterAnimationParameters& settings = *scene.CharacterAnimationParameters;
  const Engine::Rotation present = scene.Character->LandingObjectTransform().Rotation();
  const float angle = AngleBetween(present * Forward, alongPath * Forward);
  if (angle <= settings.AngleToUseViewCorrection) return alongPath;

  // The character would have to turn a lot at once, so it makes only a part of the turn in this frame.
  return QuaternionLerp(present, alongPath).Evaluate(settings.ViewCorrectionValue);
}

Engine::Rotation GetCameraTargetRotation(const Vector3& lastVisibleTilePosition, const Vector3& followTargetPosition,
                                         const Vector3& followTargetForward, float compensationDivider) {
  // On a straight path, rounding may put the last visible tile 0.0001 to the side. Such a small distance counts as 0.
  const auto withoutRounding = [](float distance) { return std::abs(distance) > 0.001f ? distance : 0; };
  const Vector3 way = lastVisibleTilePosition - followTargetPosition;
  const Vector3 toTile = Normalized(Vector3{withoutRounding(way.X), withoutRounding(way.Y), withoutRounding(way.Z)});

  // If the tile lies at least `compensationDivider` degrees to the side, the camera looks straight at it. For smaller
  // angles, the camera looks between the tile and the character's direction.
  const float degreesToSide = AngleBetween(followTargetForward, toTile);
  const Vector3 view = Lerp(followTargetForward, toTile, ProgressOf(degreesToSide, compensationDivider));
  return Engine::Rotation::Looking({view.X, 0, view.Z});
}

ForkSelectedSide GetForkSelectedSide(const Shared::TileDescription* tile, Shared::IUser& user) {
  const bool isFork = tile && tile->AsFork();
  if (!isFork) return ForkSelectedSide::None;
  // The counter "path_direction" has the same values as ForkSelectedSide: -1 until the player has chosen, then 0 or 1.
  return static_cast<ForkSelectedSide>(user.GetCounter("path_direction").Amount());
}

Vector3 GetNextTilePosition(Shared::IUser& user, PathViewManager& views) {
  const std::optional<Vector3> next = views.GetNextPosition(user.CurrentPath().GraphData.CurrentTileId());
  if (next) return *next;

  // At the end of the path there is no next tile.
  const TileViewPtr current = views.GetCurrentTileView();
  return current->Position() + current->Rotation() * Forward;
}

}  // namespace Zendrik::Game::PathMovementHelper
