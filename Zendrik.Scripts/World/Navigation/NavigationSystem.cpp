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

constexpr float PathSegmentLength = 1;
constexpr float SkipPointAngle = 45;

}  // namespace

void NavigationSystem::UpdateSurface() {
  if (auto* const surface = Owner().Find<Engine::NavMeshSurface>()) surface->Rebuild();
}

void NavigationSystem::Add(Engine::Mesh* mesh, const Vector3& position, std::uint64_t id) {
  if (_active.contains(id)) throw Framework::DuplicateKeyError();
  if (_pool.empty()) _pool.push_back(Owner().AddChild("Ground").Add<Engine::MeshCollider>());
  Engine::MeshCollider& collider = *(_active[id] = _pool.back());
  _pool.pop_back();
  collider.SharedMesh = mesh;
  collider.Owner().SetPosition(position);
  collider.Owner().SetActive(true);
}

void NavigationSystem::Return(const Engine::Ref<Engine::MeshCollider>& collider) {
  if (!collider) return;
  collider->SharedMesh = nullptr;
  collider->Owner().SetActive(false);
  _pool.push_back(collider);
}

void NavigationSystem::Remove(std::uint64_t id) {
  if (const auto removed = _active.extract(id)) return Return(removed.mapped());
  Engine::Logger::LogWarning(fmt::format("Attempt to remove non-existent navmesh: {}", id));
}

void NavigationSystem::Clear() {
  for (const auto& [id, collider] : std::exchange(_active, {})) Return(collider);
}

Vector3 NavigationSystem::GetNavMeshPoint(const Vector3& desiredPoint) const {
  auto* const surface = Owner().Find<Engine::NavMeshSurface>();
  for (float radius = 0.5f; surface && radius <= 64; radius *= 2) {
    if (const std::optional<Vector3> point = surface->NearestPoint(desiredPoint, radius)) return *point;
  }
  const auto [x, y, z] = desiredPoint;
  throw Framework::ArgumentRangeError(fmt::format("desiredPoint is out of navmesh: ({:.2f}, {:.2f}, {:.2f})", x, y, z));
}

std::optional<std::vector<Vector3>> NavigationSystem::TryCalculatePath(const Vector3& start, const Vector3& end) const {
  auto* const surface = Owner().Find<Engine::NavMeshSurface>();
  const std::vector<Vector3> corners = surface ? surface->FindPath(start, end) : std::vector<Vector3>();
  if (corners.empty()) return std::nullopt;
  std::vector<Vector3> points{corners.front()};
  for (std::size_t i = 1; i < corners.size(); ++i) {
    const Vector3 way = corners[i] - corners[i - 1];
    const float length = Length(way);
    for (float along = PathSegmentLength; length > PathSegmentLength && along <= length; along += PathSegmentLength) {
      points.push_back(GetNavMeshPoint(corners[i - 1] + way * (along / length)));
    }
    points.push_back(corners[i]);
  }
  return points;
}

Vector3 NavigationUtils::WaypointsPathLerp(std::span<const Vector3> corners, float share) {
  if (corners.empty()) throw Framework::ArgumentError("A path has at least one point.");
  if (share <= 0) return corners.front();
  float length = 0;
  for (std::size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);
  float left = length * share;
  for (std::size_t i = 1; share < 1 && i < corners.size(); ++i) {
    const float segment = Distance(corners[i - 1], corners[i]);
    if (left < segment) return Lerp(corners[i - 1], corners[i], left / segment);
    left -= segment;
  }
  return corners.back();
}

std::vector<Vector3> NavigationUtils::SmoothPath(std::span<const Vector3> corners) {
  if (corners.empty()) return {};
  std::vector<Vector3> kept{corners.front()};
  for (std::size_t i = 1; i + 1 < corners.size(); ++i) {
    const Vector3 in = corners[i] - corners[i - 1], out = corners[i + 1] - corners[i];
    const float lengths = Length(in) * Length(out);
    const float angle = lengths < 1e-15f ? 0 : std::acos(std::clamp(Dot(in, out) / lengths, -1.0f, 1.0f));
    if (angle * 180 / std::numbers::pi_v<float> <= SkipPointAngle) kept.push_back(corners[i]);
  }
  kept.push_back(corners.back());
  return kept;
}

}  // namespace Zendrik::Game
