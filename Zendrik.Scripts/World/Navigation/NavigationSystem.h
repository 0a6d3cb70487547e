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

// Finds ways over the ground of the board. This component must be on the same object as a NavMeshSurface, which does
// the search.
class NavigationSystem : public Engine::Component {
 public:
  // Prepares the search for ways. Must be called after pieces of the ground have been added or removed, because
  // otherwise the search doesn't know of the change.
  void UpdateSurface();
  // Adds a piece of ground at this position. Throws a DuplicateKeyError if there is a piece with this id already.
  void Add(Engine::Mesh* mesh, const Engine::Vector3& position, std::uint64_t id);
  void Remove(std::uint64_t id);
  void Clear();

  // Returns the nearest point on the ground. Throws an ArgumentRangeError if there is no ground within 64 units.
  Engine::Vector3 GetNavMeshPoint(const Engine::Vector3& desiredPoint) const;
  // Returns a way over the ground, as a list of points that are at most about one unit apart. Returns nothing if there
  // is no way.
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

// Returns the point that is reached after a part of the way: 0.5 gives the point after half its length. Throws an
// ArgumentError if the way has no points.
Engine::Vector3 WaypointsPathLerp(std::span<const Engine::Vector3> corners, float share);
// Returns the way without the points at which it turns sharply, so that whoever walks there cuts such corners.
std::vector<Engine::Vector3> SmoothPath(std::span<const Engine::Vector3> corners);

}  // namespace NavigationUtils
}  // namespace Zendrik::Game
