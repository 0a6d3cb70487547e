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

constexpr float CellHeight = 0.05f;
constexpr float SteepestSlope = 45;            // in degrees
constexpr int Headroom = 30, HighestStep = 8;  // in cells
constexpr int CornersOfPolygon = 6;
constexpr int LongestPath = 256;  // in polygons and in corners
constexpr float ReachOfEnds = 4;

static_assert(sizeof(Vector3) == 3 * sizeof(float));

template <class T>
auto Owned(T* made, void (*release)(T*)) {
  return std::unique_ptr<T, void (*)(T*)>(made, release);
}

bool Bake(const std::vector<Vector3>& vertices, const std::vector<int>& triangles, float cellSize, dtNavMesh& baked) {
  const float* const numbers = &vertices.front().X;
  const int vertexCount = static_cast<int>(vertices.size()), triangleCount = static_cast<int>(triangles.size() / 3);
  float min[3], max[3];
  int width = 0, depth = 0;
  rcCalcBounds(numbers, vertexCount, min, max);
  max[1] += 1;
  rcCalcGridSize(min, max, cellSize, &width, &depth);

  rcContext context(false);
  std::vector<unsigned char> areas(triangleCount);
  rcMarkWalkableTriangles(&context, SteepestSlope, numbers, vertexCount, triangles.data(), triangleCount, areas.data());
  const auto solid = Owned(rcAllocHeightfield(), rcFreeHeightField);
  const auto open = Owned(rcAllocCompactHeightfield(), rcFreeCompactHeightfield);
  const auto contours = Owned(rcAllocContourSet(), rcFreeContourSet);
  const auto mesh = Owned(rcAllocPolyMesh(), rcFreePolyMesh);
  const bool isBuilt =
      rcCreateHeightfield(&context, *solid, width, depth, min, max, cellSize, CellHeight) &&
      rcRasterizeTriangles(&context, numbers, vertexCount, triangles.data(), areas.data(), triangleCount, *solid) &&
      rcBuildCompactHeightfield(&context, Headroom, HighestStep, *solid, *open) &&
      rcBuildRegionsMonotone(&context, *open, 0, 0, 400) && rcBuildContours(&context, *open, 1.3f, 0, *contours) &&
      rcBuildPolyMesh(&context, *contours, CornersOfPolygon, *mesh);
  if (!isBuilt) return false;
  std::fill_n(mesh->flags, mesh->npolys, 1);

  dtNavMeshCreateParams parameters{};
  parameters.verts = mesh->verts;
  parameters.vertCount = mesh->nverts;
  parameters.polys = mesh->polys;
  parameters.polyAreas = mesh->areas;
  parameters.polyFlags = mesh->flags;
  parameters.polyCount = mesh->npolys;
  parameters.nvp = mesh->nvp;
  parameters.walkableHeight = Headroom * CellHeight;
  parameters.walkableClimb = HighestStep * CellHeight;
  parameters.cs = cellSize;
  parameters.ch = CellHeight;
  std::copy_n(mesh->bmin, 3, parameters.bmin);
  std::copy_n(mesh->bmax, 3, parameters.bmax);
  // The cells' tops lie one above the ground.
  parameters.bmin[1] -= CellHeight;
  unsigned char* data = nullptr;
  int size = 0;
  return dtCreateNavMeshData(&parameters, &data, &size) && dtStatusSucceed(baked.init(data, size, DT_TILE_FREE_DATA));
}

}  // namespace

struct NavMeshSurface::Baked {
  // 0 when none is that near.
  dtPolyRef Nearest(const Vector3& point, float radius, Vector3& nearest) const {
    const float reach[] = {radius, radius, radius};
    dtPolyRef polygon = 0;
    Query.findNearestPoly(&point.X, reach, &Filter, &polygon, &nearest.X);
    return polygon && Distance(point, nearest) <= radius ? polygon : 0;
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

NavMeshSurface::Baked* NavMeshSurface::Ground() {
  if (!_triangles.empty()) {
    _baked = std::make_unique<Baked>();
    const bool isBaked = Bake(std::exchange(_vertices, {}), std::exchange(_triangles, {}), CellSize, _baked->Mesh);
    if (!isBaked || dtStatusFailed(_baked->Query.init(&_baked->Mesh, 2048))) _baked.reset();
  }
  return _baked.get();
}

std::optional<Vector3> NavMeshSurface::NearestPoint(const Vector3& point, float radius) {
  Vector3 nearest;
  return Ground() && _baked->Nearest(point, radius, nearest) ? std::optional(nearest) : std::nullopt;
}

std::vector<Vector3> NavMeshSurface::FindPath(const Vector3& from, const Vector3& to) {
  if (!Ground()) return {};
  Vector3 start, end;
  const dtPolyRef first = _baked->Nearest(from, ReachOfEnds, start), last = _baked->Nearest(to, ReachOfEnds, end);
  dtPolyRef polygons[LongestPath];
  int count = 0;
  if (first && last)
    _baked->Query.findPath(first, last, &start.X, &end.X, &_baked->Filter, polygons, &count, LongestPath);
  if (count == 0) return {};
  std::vector<Vector3> corners(LongestPath);
  _baked->Query.findStraightPath(&start.X, &end.X, polygons, count, &corners.front().X, nullptr, nullptr, &count,
                                 LongestPath);
  corners.resize(count);
  return corners;
}

}  // namespace Engine
