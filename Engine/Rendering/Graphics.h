#pragma once

#include <memory>
#include <vector>

#include "Engine/Geometry/Placement.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Entity.h"

// The render point of the frame. All that the game waits for comes about without a graphics device as well.
//
//   std::unique_ptr<RenderTexture> frame = Graphics::Current().Capture(1.25f);
//   co_await Until([&] { return frame->IsReady; });
namespace Engine {

class Camera;
class RenderQueue;
class Material;
class RenderTexture;
struct Mesh;

class IGraphicsDevice {
 public:
  virtual ~IGraphicsDevice() = default;

  // False where nobody will see this frame; captures are drawn all the same.
  virtual bool BeginFrame() = 0;
  // Into the target, or to the screen.
  virtual void Draw(const Camera& camera, const RenderQueue& queue, const RenderTexture* target) = 0;
  virtual void Blur(const RenderTexture& texture, float intensity) = 0;
  // What was drawn into it: red, green, blue and alpha, the top row first. The colours have the alpha multiplied in.
  virtual std::vector<std::uint8_t> Read(const RenderTexture& texture) = 0;
  // Draws the interface over what the cameras drew, and shows the frame.
  virtual void EndFrame() = 0;
};

class Graphics {
 public:
  Graphics();
  ~Graphics();
  Graphics(const Graphics&) = delete;
  Graphics& operator=(const Graphics&) = delete;

  // The application's; throws without one.
  static Graphics& Current();

  IGraphicsDevice* Device = nullptr;
  // Before each camera draws.
  Signal<Camera&> BeforeCamera;
  // Of the frame that was drawn last; its device counts them.
  static inline int Draws = 0;
  // Of models (ModelPicture.h): a screen that brings more does not hold the game up.
  int MostPicturesInAFrame = 3;

  // Shows a mesh in the present frame only. Mesh and material are looked at when it is drawn.
  void DrawMesh(const Mesh& mesh, const Matrix& toWorld, const Material* material, int layer = 0);
  // What the main camera sees of the world at the next render point, blurred unless the intensity is 0.
  std::unique_ptr<RenderTexture> Capture(float blurIntensity);
  // Draws a camera into its target now, be it active or not.
  void Render(const Camera& camera);

  void RenderFrame();

 private:
  struct SingleMesh {
    Ref<const Engine::Mesh> Mesh;
    Matrix ToWorld;
    Ref<const Engine::Material> Material;
    int Layer;
  };
  struct WantedCapture {
    Ref<RenderTexture> Texture;
    float BlurIntensity;
  };

  void Draw(const Camera& camera, const RenderTexture* target);

  std::unique_ptr<RenderQueue> _queue;
  std::vector<SingleMesh> _meshes;
  std::vector<WantedCapture> _captures;
  int _picturesLeft = 0;
  bool _isSeen = true;
};

}  // namespace Engine
