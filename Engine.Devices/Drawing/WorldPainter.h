#pragma once

#include <unordered_map>
#include <vector>

#include "Engine.Devices/Drawing/Textures.h"
#include "Engine/Rendering/Mesh.h"
#include "Engine/Rendering/RenderQueue.h"

namespace Engine::Gl {

// Draws what a camera sees into the bound target. Things that differ only in place, colour and their window into a
// picture are instances of one call.
class WorldPainter {
 public:
  explicit WorldPainter(Textures& textures);

  void Paint(const RenderQueue& queue);
  void ForgetDestroyed();

 private:
  struct MeshCopy {
    Ref<const Mesh> Source;
    int Version = -1;
    GLsizei IndexCount = 0;
    bool RepeatsPicture = false;  // where it shows more than the whole
    VertexArray Layout;
    Buffer Vertices, Indices;
  };
  struct Instance {
    Matrix ToWorld;
    Engine::Color Color;
    Vector4 Window;
  };
  // What the instances of one call share.
  struct Kind {
    const Engine::Mesh* Mesh;
    const Texture* Picture;
    Engine::Shading Shading;
    bool IsMirrored;

    bool operator==(const Kind&) const = default;
  };
  struct Call {
    Kind Of;
    std::vector<Instance> Instances;
  };

  static Kind KindOf(const Drawn& drawn);
  void Add(const Drawn& drawn, bool keepsOrder);
  void MakeCalls();
  void SetScene(const Program& program, const RenderQueue& queue) const;
  const MeshCopy& CopyOf(const Mesh& mesh);

  Textures& _textures;
  Program _plain, _pictured, _mirror, _sliced;
  Buffer _instances;
  std::unordered_map<std::uint64_t, MeshCopy> _meshes;
  std::vector<Call> _calls;  // kept with their memory; the first _callCount are to be made
  std::size_t _callCount = 0;
  bool _isSeenInMirror = false;
};

}  // namespace Engine::Gl
