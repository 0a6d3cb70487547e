#include "Engine/Rendering/Renderer.h"

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/RenderQueue.h"

namespace Engine {
namespace {

const Register<MeshRenderer, LineRenderer> classes;

std::vector<Renderer*> ActiveRenderers;

// Where an object is in the world depends on the places of all objects above it. Objects that are drawn one after the
// other often lie in the same parent. So this class remembers the matrices of the last object and of all objects above
// it.
class MatrixTrail {
 public:
  Matrix ToWorld(const Object& object) {
    // If this object is the last one, or lies above it, its matrix is still known. The objects below it are then
    // removed from `_trail`.
    for (std::size_t i = _trail.size(); i-- > 0;) {
      if (_trail[i].first != &object) continue;
      _trail.resize(i + 1);
      return _trail[i].second;
    }

    // Otherwise, the matrix is calculated from that of the parent. The call for the parent leaves the parent at the end
    // of `_trail`, where this object is added behind it.
    Matrix toWorld(object.Local());
    if (object.Parent()) {
      toWorld = ToWorld(*object.Parent()) * toWorld;
    } else {
      _trail.clear();
    }
    return _trail.emplace_back(&object, toWorld).second;
  }

 private:
  std::vector<std::pair<const Object*, Matrix>> _trail;  // from the topmost parent down to the last object
};

}  // namespace

void Renderer::DeclareFields(Framework::Fields<Renderer> fields) {
  fields("Color", &Renderer::Color);
  fields("Material", &Renderer::SharedMaterial);
  fields("SortingOrder", &Renderer::SortingOrder);
}

// Copies the shared material at the first call, and again if somebody has set another shared material since then.
Material& Renderer::OwnMaterial() {
  const bool hasOwn = _ownMaterial && SharedMaterial == _ownMaterial.get();
  if (!hasOwn) {
    _ownMaterial = SharedMaterial ? SharedMaterial->Copy() : std::make_unique<Material>();
    SharedMaterial = _ownMaterial.get();
  }
  return *_ownMaterial;
}

void Renderer::OnEnabled() {
  _place = ActiveRenderers.size();
  ActiveRenderers.push_back(this);
}

// The last renderer in the list is put into the gap, because that is faster than moving all others.
void Renderer::OnDisabled() {
  ActiveRenderers[_place] = ActiveRenderers.back();
  ActiveRenderers[_place]->_place = _place;
  ActiveRenderers.pop_back();
}

void Renderer::DrawAll(RenderQueue& queue, LayerMask layers) {
  MatrixTrail trail;  // remembers where the parents of the last object are, because the next one often has the same
  for (const Renderer* renderer : ActiveRenderers) {
    const Object& owner = renderer->Owner();
    if (layers.Has(owner.Layer())) renderer->Draw(queue, trail.ToWorld(owner));
  }
}

Surface Renderer::Look(const Shading& shading) const {
  Surface surface{.Shading = shading, .Color = Color, .Order = SortingOrder};
  surface.Apply(SharedMaterial.Get(), PropertyBlock);
  return surface;
}

const Mesh* MeshRenderer::ShownMesh() const {
  const MeshFilter* filter = Owner().Find<MeshFilter>();
  return filter ? filter->SharedMesh.Get() : nullptr;
}

Bounds MeshRenderer::Bounds() const {
  const Matrix toWorld = Owner().ToWorld() * MeshToObject();
  const Mesh* mesh = ShownMesh();
  if (!mesh) return {toWorld.Origin, {}};

  // The mesh may be turned. For example, a long pole that leans needs a box that is both wide and high. So the width of
  // the box is put together from the width, the height and the depth of the mesh, each as far as it points sideways.
  // The same is done for the height and the depth of the box.
  const auto& [center, size] = mesh->Bounds();
  const auto reach = [](const Vector3& axis) { return Vector3{std::abs(axis.X), std::abs(axis.Y), std::abs(axis.Z)}; };
  return {toWorld.Point(center), reach(toWorld.X) * size.X + reach(toWorld.Y) * size.Y + reach(toWorld.Z) * size.Z};
}

void MeshRenderer::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  if (const Mesh* mesh = ShownMesh()) queue.Add(*mesh, toWorld * MeshToObject(), Look(DefaultShading()));
}

void LineRenderer::DeclareFields(Framework::Fields<LineRenderer> fields) {
  Framework::MembersAfter<Renderer, &LineRenderer::Points, &LineRenderer::Width, &LineRenderer::UsesWorldSpace>()(
      fields);
}

// Adds a flat quad between each point and the next one. It is turned around the line so that it faces the camera.
void LineRenderer::Draw(RenderQueue& queue, const Matrix& toWorld) const {
  const Surface surface = Look({.IsLit = false, .IsTwoSided = true});
  const Matrix space = UsesWorldSpace ? Matrix() : toWorld;
  for (std::size_t i = 1; i < Points.size(); ++i) {
    const Vector3 from = space.Point(Points[i - 1]), to = space.Point(Points[i]);
    const Vector3 middle = (from + to) / 2;
    const Vector3 awayFromCamera = Normalized(middle - queue.CameraToWorld().Origin);
    // `across` goes from one edge of the line to the other. It is at a right angle to the direction in which the camera
    // looks, so the camera sees the line in its full width.
    const Vector3 across = Normalized(Cross(awayFromCamera, to - from)) * Width;
    queue.Add(Mesh::Of(Shape::Quad), {to - from, across, awayFromCamera, middle}, surface);
  }
}

}  // namespace Engine
