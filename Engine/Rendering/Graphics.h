#pragma once

#include <memory>
#include <vector>

#include "Engine/Geometry/Placement.h"
#include "Engine/Log/Log.h"
#include "Engine/Objects/Entity.h"

// Draws the frames, by a graphics device if there is one. Without a device, nothing is drawn, but the game goes on in
// the same way. For example, this code takes a picture of the scene and waits for it. Without a device, the picture
// stays empty, but IsReady still becomes true:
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

  // Returns false if nobody will see the frame. Then only the pictures that somebody has asked for by Graphics::Capture
  // are drawn.
  virtual bool BeginFrame() = 0;
  // If the target is null, draws onto the screen.
  virtual void Draw(const Camera& camera, const RenderQueue& queue, const RenderTexture* target) = 0;
  virtual void Blur(const RenderTexture& texture, float intensity) = 0;
  // Returns red, green, blue and alpha of each pixel, beginning with the top row. The colours are already multiplied by
  // the alpha: half transparent white is 128, 128, 128, 128.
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

  // Throws if there is no application.
  static Graphics& Current();

  IGraphicsDevice* Device = nullptr;
  Signal<Camera&> BeforeCamera;
  // How many drawing calls the last frame needed. The graphics device counts them.
  static inline int Draws = 0;
  // How many pictures of models (ModelPicture.h) are drawn in a frame at most. Without this limit, a screen that shows
  // many of them would stop the game for a moment.
  int MostPicturesInAFrame = 3;

  // Shows a mesh in this frame only. The mesh and its material are read when the frame is drawn, so changes that you
  // make until then still count.
  void DrawMesh(const Mesh& mesh, const Matrix& toWorld, const Material* material, int layer = 0);
  // Takes a picture of the world as the main camera sees it when this frame is drawn. The picture is empty until
  // IsReady is true. If the intensity is greater than 0, the picture is blurred.
  std::unique_ptr<RenderTexture> Capture(float blurIntensity);
  // Draws what a camera sees, without waiting for the next frame. The camera needn't be active.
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

  void DrawCaptures();
  void Draw(const Camera& camera, const RenderTexture* target);

  std::unique_ptr<RenderQueue> _queue;
  std::vector<SingleMesh> _meshes;
  std::vector<WantedCapture> _captures;
  int _picturesLeft = 0;     // how many pictures of models may still be drawn in this frame
  bool _isFrameSeen = true;  // false if the device draws nothing in this frame
};

}  // namespace Engine
