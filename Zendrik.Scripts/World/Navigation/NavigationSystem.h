#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "Engine/Physics/Colliders.h"

// The ground of the board's chunks, on which zombies walk and chests land.
namespace Zendrik::Game {

// Stands beside a NavMeshSurface.
class NavigationSystem : public Engine::Component {
 public:
  // What was added and removed counts from this call on.
  void UpdateSurface();
  // Throws for an id that is there already.
  void Add(Engine::Mesh* mesh, const Engine::Vector3& position, std::uint64_t id);
  void Remove(std::uint64_t id);
  void Clear();

  // Throws when there is no ground within 64 units.
  Engine::Vector3 GetNavMeshPoint(const Engine::Vector3& desiredPoint) const;
  // With a point on the ground for each unit of the way.
  std::optional<std::vector<Engine::Vector3>> TryCalculatePath(const Engine::Vector3& start,
                                                               const Engine::Vector3& end) const;

 private:
  void Return(const Engine::Ref<Engine::MeshCollider>& collider);

  std::vector<Engine::Ref<Engine::MeshCollider>> _pool;
  std::map<std::uint64_t, Engine::Ref<Engine::MeshCollider>> _active;
};

namespace NavigationUtils {

// The point at a share of the way's length. Throws without corners.
Engine::Vector3 WaypointsPathLerp(std::span<const Engine::Vector3> corners, float share);
// Without the points at which it turns sharply.
std::vector<Engine::Vector3> SmoothPath(std::span<const Engine::Vector3> corners);

}  // namespace NavigationUtils
}  // namespace Zendrik::Game
