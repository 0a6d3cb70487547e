#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Engine/Log/Logger.h"
#include "Engine/Navigation/NavMeshSurface.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Mesh.h"

namespace Zendrik::Game {
namespace {

using Engine::Vector3;

const Engine::Register<NavigationSystem> classes;

constexpr float PathSegmentLength = 1;  // the distance between two points of a way
constexpr float SkipPointAngle = 45;    // a turn by more than these degrees is sharp

}  // namespace

void NavigationSystem::UpdateSurface() {
  if (auto* const surface = Owner().Find<Engine::NavMeshSurface>()) surface->Rebuild();
}

void NavigationSystem::Add(Engine::Mesh* mesh, const Vector3& position, std::uint64_t id) {
  if (_active.contains(id)) throw Framework::DuplicateKeyError();

  // Each piece of the ground, on which characters walk, needs a collider. Take one that isn't used any more.
  if (_pool.empty()) _pool.push_back(Owner().AddChild("Ground").Add<Engine::MeshCollider>());
  const Engine::Ref<Engine::MeshCollider> collider = _pool.back();
  _pool.pop_back();
  _active[id] = collider;

  collider->SharedMesh = mesh;
  collider->Owner().SetPosition(position);
  collider->Owner().SetActive(true);
}

void NavigationSystem::ReturnToPool(const Engine::Ref<Engine::MeshCollider>& collider) {
  if (!collider) return;
  collider->SharedMesh = nullptr;
  collider->Owner().SetActive(false);
  _pool.push_back(collider);
}

void NavigationSystem::Remove(std::uint64_t id) {
  const auto removed = _active.extract(id);
  if (removed) {
    ReturnToPool(removed.mapped());
  } else {
    Engine::Logger::LogWarning(fmt::format("Attempt to remove non-existent navmesh: {}", id));
  }
}

void NavigationSystem::Clear() {
  for (const auto& [id, collider] : std::exchange(_active, {})) ReturnToPool(collider);
}

Vector3 NavigationSystem::GetNavMeshPoint(const Vector3& desiredPoint) const {
  constexpr float smallestRadius = 0.5f, largestRadius = 64;
  auto* const surface = Owner().Find<Engine::NavMeshSurface>();
  for (float radius = smallestRadius; surface && radius <= largestRadius; radius *= 2) {
    if (const std::optional<Vector3> point = surface->NearestPoint(desiredPoint, radius)) return *point;
  }
  const auto [x, y, z] = desiredPoint;
  throw Framework::ArgumentRangeError(fmt::format("desiredPoint is out of navmesh: ({:.2f}, {:.2f}, {:.2f})", x, y, z));
}

std::optional<std::vector<Vector3>> NavigationSystem::TryCalculatePath(const Vector3& start, const Vector3& end) const {
  auto* const surface = Owner().Find<Engine::NavMeshSurface>();
  const std::vector<Vector3> corners = surface ? surface->FindPath(start, end) : std::vector<Vector3>();
  if (corners.empty()) return std::nullopt;

  // FindPath only returns the corners of the way. Add points between them, so that whoever walks there goes up and down
  // with the ground.
  std::vector<Vector3> points{corners.front()};
  for (std::size_t i = 1; i < corners.size(); ++i) {
    AddPointsBetween(corners[i - 1], corners[i], points);
    points.push_back(corners[i]);
  }
  return points;
}

// Adds a point for each unit of the way between two corners, because the ground may rise or sink there. The caller adds
// the corners themselves.
void NavigationSystem::AddPointsBetween(const Vector3& from, const Vector3& to, std::vector<Vector3>& points) const {
  const float length = Length(to - from);
  if (length <= PathSegmentLength) return;

  // If the length is a whole number, this also adds `to`, which is then in the list twice. That does no harm.
  for (float walked = PathSegmentLength; walked <= length; walked += PathSegmentLength) {
    points.push_back(GetNavMeshPoint(from + (to - from) * (walked / length)));
  }
}

Vector3 NavigationUtils::WaypointsPathLerp(std::span<const Vector3> corners, float share) {
  if (corners.empty()) throw Framework::ArgumentError("A path has at least one point.");
  if (share <= 0) return corners.front();
  if (share >= 1) return corners.back();

  float length = 0;
  for (std::size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);

  float left = length * share;
  for (std::size_t i = 1; i < corners.size(); ++i) {
    const float segment = Distance(corners[i - 1], corners[i]);
    if (left < segment) return Lerp(corners[i - 1], corners[i], left / segment);
    left -= segment;
  }
  return corners.back();
}

// Leaves out the points at which a way turns sharply, so that whoever walks there cuts these corners. This takes them
// hardly off the way, because its points are at most about one unit apart. On straight parts, all points stay, for the
// ground may rise or sink there.
std::vector<Vector3> NavigationUtils::SmoothPath(std::span<const Vector3> corners) {
  if (corners.empty()) return {};
  std::vector<Vector3> kept{corners.front()};
  for (std::size_t i = 1; i + 1 < corners.size(); ++i) {
    const Vector3 before = corners[i] - corners[i - 1];
    const Vector3 after = corners[i + 1] - corners[i];
    const float lengths = Length(before) * Length(after);

    // If two points are the same, there is no direction, and so no turn.
    const bool hasDirection = lengths >= 1e-15f;
    const float turn = hasDirection ? std::acos(std::clamp(Dot(before, after) / lengths, -1.0f, 1.0f)) : 0;
    const float degrees = turn * 180 / std::numbers::pi_v<float>;
    if (degrees <= SkipPointAngle) kept.push_back(corners[i]);  // at a sharp turn, the corner is cut
  }
  kept.push_back(corners.back());
  return kept;
}

}  // namespace Zendrik::Game
