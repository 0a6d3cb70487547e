#include "Engine/Navigation/NavMeshSurface.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"
#include "Engine/Physics/Colliders.h"
#include "Engine/Rendering/Mesh.h"

namespace Engine {
namespace {

const Register<NavMeshSurface> classes;

// Recast, the library that finds paths, divides the ground into cells. NavMeshSurface::CellSize says how wide a cell
// is, and CellHeight how high.
constexpr float CellHeight = 0.05f;
constexpr float SteepestSlope = 45;  // in degrees; nobody can walk on what is steeper
constexpr int Headroom = 30;         // how many cells of free height a character needs
constexpr int HighestStep = 8;       // how many cells a character can step up
constexpr int CornersOfPolygon = 6;  // at most
constexpr int LongestPath = 256;     // how many polygons a path can cross, and how many corners it can have
constexpr float ReachOfEnds = 4;     // how far the ends of a path may be away from the ground

static_assert(sizeof(Vector3) == 3 * sizeof(float));  // Recast gets vectors as pointers to three numbers

template <class T>
auto Owned(T* made, void (*release)(T*)) {
  return std::unique_ptr<T, void (*)(T*)>(made, release);
}
using WalkablePolygons = std::unique_ptr<rcPolyMesh, void (*)(rcPolyMesh*)>;

// Finds out where characters can walk, and describes this ground by polygons. `triangles` has three numbers for each
// triangle: the indices of its corners in `vertices`.
WalkablePolygons FindWalkable(const std::vector<Vector3>& vertices, const std::vector<int>& triangles, float cellSize) {
  const float* const numbers = &vertices.front().X;
  const int vertexCount = static_cast<int>(vertices.size()), triangleCount = static_cast<int>(triangles.size() / 3);
  float min[3], max[3];
  int width = 0, depth = 0;
  rcCalcBounds(numbers, vertexCount, min, max);
  max[1] += 1;  // leaves some room above the highest point
  rcCalcGridSize(min, max, cellSize, &width, &depth);

  rcContext context(false);  // without a log
  std::vector<unsigned char> areas(triangleCount);
  rcMarkWalkableTriangles(&context, SteepestSlope, numbers, vertexCount, triangles.data(), triangleCount, areas.data());

  // Recast works in four steps. It finds the solid cells, then the free space above them, then the outlines of
  // connected areas, and at last the polygons inside these outlines.
  constexpr int smallestArea = 0, mergedArea = 400;  // in cells; no area is too small, and small ones are joined
  constexpr float outlineError = 1.3f;               // how many cells the outlines may be away from the real border
  constexpr int border = 0, longestEdge = 0;         // nothing is cut off at the edge, and edges can have any length
  const auto solid = Owned(rcAllocHeightfield(), rcFreeHeightField);
  const auto open = Owned(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
  const auto contours = Owned(rcAllocContourSet(), rcFreeContourSet);
  WalkablePolygons polygons = Owned(rcAllocPolyMesh(), rcFreePolyMesh);
  const bool isBuilt =
      rcCreateHeightfield(&context, *solid, width, depth, min, max, cellSize, CellHeight) &&
      rcRasterizeTriangles(&context, numbers, vertexCount, triangles.data(), areas.data(), triangleCount, *solid) &&
      rcBuildCompactHeightfield(&context, Headroom, HighestStep, *solid, *open) &&
      rcBuildRegionsMonotone(&context, *open, border, smallestArea, mergedArea) &&
      rcBuildContours(&context, *open, outlineError, longestEdge, *contours) &&
      rcBuildPolyMesh(&context, *contours, CornersOfPolygon, *polygons);
  if (!isBuilt) polygons.reset();
  return polygons;
}

// Converts the polygons that FindWalkable has made into the form in which Recast searches for paths.
bool Bake(const rcPolyMesh& polygons, float cellSize, dtNavMesh& baked) {
  dtNavMeshCreateParams parameters{};
  parameters.verts = polygons.verts;
  parameters.vertCount = polygons.nverts;
  parameters.polys = polygons.polys;
  parameters.polyAreas = polygons.areas;
  parameters.polyFlags = polygons.flags;
  parameters.polyCount = polygons.npolys;
  parameters.nvp = polygons.nvp;
  parameters.walkableHeight = Headroom * CellHeight;
  parameters.walkableClimb = HighestStep * CellHeight;
  parameters.cs = cellSize;
  parameters.ch = CellHeight;
  std::copy_n(polygons.bmin, 3, parameters.bmin);
  std::copy_n(polygons.bmax, 3, parameters.bmax);
  parameters.bmin[1] -= CellHeight;  // the polygons lie on top of the cells, one cell above the ground

  unsigned char* data = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&parameters, &data, &size)) return false;
  return dtStatusSucceed(baked.init(data, size, DT_TILE_FREE_DATA));  // it frees the data itself
}

}  // namespace

struct NavMeshSurface::Baked {
  // Returns the polygon in which the nearest point lies.
  dtPolyRef Nearest(const Vector3& point, float radius, Vector3& nearest) const {
    const float reach[] = {radius, radius, radius};
    dtPolyRef polygon = 0;
    Query.findNearestPoly(&point.X, reach, &Filter, &polygon, &nearest.X);
    const bool isInRadius = polygon && Distance(point, nearest) <= radius;  // it was searched in a box, not in a ball
    return isInRadius ? polygon : 0;
  }

  dtNavMesh Mesh;
  dtNavMeshQuery Query;
  dtQueryFilter Filter;
};

NavMeshSurface::NavMeshSurface() = default;
NavMeshSurface::~NavMeshSurface() = default;

void NavMeshSurface::DeclareFields(Framework::Fields<NavMeshSurface> fields) {
  Framework::Members<&NavMeshSurface::CellSize>()(fields);
}

// The ground is calculated from these triangles later, when somebody asks for a point or a path.
void NavMeshSurface::Rebuild() {
  Mesh ground;
  for (const MeshCollider* collider : Owner().FindAllInChildren<MeshCollider>()) {
    if (collider->IsEnabled() && collider->SharedMesh)
      ground.Append(*collider->SharedMesh, collider->Owner().ToWorld());
  }
  _vertices = std::move(ground.Vertices);
  _triangles = std::move(ground.Triangles);
  _baked.reset();
}

// If Rebuild has collected new triangles, the ground is calculated from them first.
NavMeshSurface::Baked* NavMeshSurface::Ground() {
  if (_triangles.empty()) return _baked.get();

  const std::vector<Vector3> vertices = std::exchange(_vertices, {});
  const std::vector<int> triangles = std::exchange(_triangles, {});
  _baked = std::make_unique<Baked>();
  const WalkablePolygons polygons = FindWalkable(vertices, triangles, CellSize);
  if (polygons) std::fill_n(polygons->flags, polygons->npolys, 1);  // paths may cross all of them

  constexpr int searchedPolygons = 2048;  // how many a search for a path can look at
  const bool isReady = polygons && Bake(*polygons, CellSize, _baked->Mesh) &&
                       !dtStatusFailed(_baked->Query.init(&_baked->Mesh, searchedPolygons));
  if (!isReady) _baked.reset();
  return _baked.get();
}

std::optional<Vector3> NavMeshSurface::NearestPoint(const Vector3& point, float radius) {
  const Baked* const ground = Ground();
  if (!ground) return std::nullopt;
  Vector3 nearest;
  const bool isFound = ground->Nearest(point, radius, nearest) != 0;  // 0 means that no polygon is near enough
  return isFound ? std::optional(nearest) : std::nullopt;
}

std::vector<Vector3> NavMeshSurface::FindPath(const Vector3& from, const Vector3& to) {
  const Baked* const ground = Ground();
  if (!ground) return {};

  // `from` and `to` needn't lie exactly on the ground. The path goes from the point of the ground that is nearest to
  // `from` to the one that is nearest to `to`.
  Vector3 start, end;
  const dtPolyRef first = ground->Nearest(from, ReachOfEnds, start);
  const dtPolyRef last = ground->Nearest(to, ReachOfEnds, end);
  if (!first || !last) return {};

  // First finds out which polygons the path crosses, and then the shortest way through these polygons.
  dtPolyRef polygons[LongestPath];
  int polygonCount = 0;
  ground->Query.findPath(first, last, &start.X, &end.X, &ground->Filter, polygons, &polygonCount, LongestPath);
  if (polygonCount == 0) return {};

  std::vector<Vector3> corners(LongestPath);
  int cornerCount = 0;
  ground->Query.findStraightPath(&start.X, &end.X, polygons, polygonCount, &corners.front().X, nullptr, nullptr,
                                 &cornerCount, LongestPath);
  corners.resize(cornerCount);
  return corners;
}

}  // namespace Engine
