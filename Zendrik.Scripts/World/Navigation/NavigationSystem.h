#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "Engine/Physics/Colliders.h"

// The ground of the board: finds places where chests can land, and ways on which zombies can walk. The board consists
// of pieces (chunks), and each adds its part of the ground.
namespace Zendrik::Game {

// This component must be on the same object as a NavMeshSurface, which does the search.
class NavigationSystem : public Engine::Component {
 public:
  // Must be called after pieces of the ground have been added or removed.
  void UpdateSurface();
  // Adds a piece of ground, which must have an id of its own.
  void Add(Engine::Mesh* mesh, const Engine::Vector3& position, std::uint64_t id);
  void Remove(std::uint64_t id);
  void Clear();

  // Returns the nearest point on the ground. Throws an ArgumentRangeError if there is no ground within 64 units.
  Engine::Vector3 GetNavMeshPoint(const Engine::Vector3& desiredPoint) const;
  // The points of the way are at most about one unit apart.
  std::optional<std::vector<Engine::Vector3>> TryCalculatePath(const Engine::Vector3& start,
                                                               const Engine::Vector3& end) const;

 private:
  void ReturnToPool(const Engine::Ref<Engine::MeshCollider>& collider);
  void AddPointsBetween(const Engine::Vector3& from, const Engine::Vector3& to,
                        std::vector<Engine::Vector3>& points) const;

  std::vector<Engine::Ref<Engine::MeshCollider>> _pool;                // colliders that can be used again
  std::map<std::uint64_t, Engine::Ref<Engine::MeshCollider>> _active;  // the pieces of ground, by their ids
};

namespace NavigationUtils {

// 0.5 gives the point after half the length of the way.
Engine::Vector3 WaypointsPathLerp(std::span<const Engine::Vector3> corners, float share);
// Leaves out the points at which the way turns sharply, so that whoever walks there cuts such corners.
std::vector<Engine::Vector3> SmoothPath(std::span<const Engine::Vector3> corners);

}  // namespace NavigationUtils
}  // namespace Zendrik::Game
