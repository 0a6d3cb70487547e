#pragma once

#include <unordered_map>
#include <vector>

#include "Engine.Devices/Drawing/Textures.h"
#include "Engine/Rendering/Mesh.h"
#include "Engine/Rendering/RenderQueue.h"

namespace Engine::Gl {

// Draws what a camera sees into the target that is bound. Each drawing call takes time, so things with the same mesh,
// picture and shading are drawn by one call: a forest of equal trees needs only a few.
class WorldPainter {
 public:
  explicit WorldPainter(Textures& textures);

  void Paint(const RenderQueue& queue);
  // Deletes the copies of meshes that don't exist any more.
  void ForgetDestroyed();

 private:
  struct MeshCopy {
    Ref<const Mesh> Source;
    int Version = -1;
    GLsizei IndexCount = 0;
    bool RepeatsPicture = false;  // the mesh shows its picture several times side by side
    VertexArray Layout;
    Buffer Vertices, Indices;
  };
  // What may differ between things that are drawn by one call.
  struct Instance {
    Matrix ToWorld;
    Engine::Color Color;
    Vector4 Window;
  };
  // What must be the same for all things that are drawn by one call.
  struct Kind {
    const Engine::Mesh* Mesh;
    const Texture* Picture;
    Engine::Shading Shading;
    bool IsMirrored;  // its object is scaled by a negative number, so that left and right are swapped

    bool operator==(const Kind&) const = default;
  };
  struct Call {
    Kind Of;
    std::vector<Instance> Instances;
  };

  static Kind KindOf(const Drawn& drawn);
  void Add(const Drawn& drawn, bool keepsOrder);
  void MakeCalls();
  const Program& ProgramFor(const Kind& kind) const;
  void Prepare(const Kind& kind);
  void DrawInstances(const Kind& kind, const std::vector<Instance>& instances);
  void SetScene(const Program& program, const RenderQueue& queue) const;
  void SetSun(const Program& program) const;
  const MeshCopy& CopyOf(const Mesh& mesh);

  Textures& _textures;
  Program _plain, _pictured, _mirror, _sliced;
  Buffer _instances;
  std::unordered_map<std::uint64_t, MeshCopy> _meshes;
  // The drawing calls. Only the first _callCount of them are still to be made. The others are old, and are kept so that
  // their memory can be used again.
  std::vector<Call> _calls;
  std::size_t _callCount = 0;
  bool _isSeenInMirror = false;  // the camera shows the world as in a mirror, with left and right swapped
};

}  // namespace Engine::Gl
