#include "Engine/Rendering/Graphics.h"

#include <utility>

#include "Engine/Application/Screen.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/ModelPicture.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/RenderTexture.h"
#include "Engine/Rendering/Renderer.h"

namespace Engine {
namespace {

const Register<RenderTexture> classes;

Graphics* CurrentGraphics = nullptr;

}  // namespace

Graphics::Graphics() : _queue(std::make_unique<RenderQueue>()) {
  CurrentGraphics = this;
  RenderSettings::Current() = {};
  MaterialProperties::Global().Clear();
}

Graphics::~Graphics() {
  CurrentGraphics = nullptr;
}

Graphics& Graphics::Current() {
  if (!CurrentGraphics) throw Framework::InvalidOperationError("There is no application.");
  return *CurrentGraphics;
}

void Graphics::DrawMesh(const Mesh& mesh, const Matrix& toWorld, const Material* material, int layer) {
  _meshes.push_back({mesh, toWorld, material, layer});
}

std::unique_ptr<RenderTexture> Graphics::Capture(float blurIntensity) {
  auto texture = std::make_unique<RenderTexture>(Screen::Size);
  _captures.push_back({*texture, blurIntensity});
  return texture;
}

void Graphics::Render(const Camera& camera) {
  if (Device && _isFrameSeen) Draw(camera, camera.Target.Get());
  if (camera.Target) camera.Target->IsReady = true;  // also without a device, because the game may wait for it
}

// Draws what the camera sees: into the target, or onto the screen if that is null.
void Graphics::Draw(const Camera& camera, const RenderTexture* target) {
  _queue->Begin(camera);
  Renderer::DrawAll(*_queue, camera.CullingMask);
  for (const SingleMesh& single : _meshes) {
    if (!single.Mesh || !camera.CullingMask.Has(single.Layer)) continue;
    Surface surface;
    surface.Apply(single.Material.Get());
    _queue->Add(*single.Mesh, single.ToWorld, surface);
  }
  _queue->End();

  // The things in the queue may show pictures of models that aren't drawn yet. These pictures must be drawn first, but
  // only a few in each frame. Each has a queue of its own.
  ModelPicture::DrawWaiting(*this, _picturesLeft);
  Device->Draw(camera, *_queue, target);
}

// The device adds the interface in EndFrame.
void Graphics::RenderFrame() {
  _isFrameSeen = Device && Device->BeginFrame();  // false if the window is minimised, for example
  _picturesLeft = MostPicturesInAFrame;  // those of 3D models, which the interface and things in the world may show
  if (_isFrameSeen) {
    Draws = 0;
    ModelPicture::DrawWaiting(*this, _picturesLeft);  // those that the interface shows
  }

  // If nobody sees the frame, Render draws nothing. But the game may wait until a camera's picture is ready, so Render
  // still has to say that it is.
  //
  // Somebody who listens to BeforeCamera may destroy cameras. A Ref to a destroyed camera is null, so this is checked
  // before each use.
  const std::vector<Camera*> all = Camera::All();
  for (const Ref<Camera>& camera : std::vector<Ref<Camera>>(all.begin(), all.end())) {
    if (camera) BeforeCamera.Raise(*camera);
    if (camera) Render(*camera);
  }

  DrawCaptures();
  if (_isFrameSeen) Device->EndFrame();
  _meshes.clear();  // DrawMesh shows a mesh in one frame only
}

// Takes the pictures of the world that Capture was asked for.
void Graphics::DrawCaptures() {
  const std::vector<WantedCapture> captures = std::exchange(_captures, {});
  for (const auto& [texture, blurIntensity] : captures) {
    if (!texture) continue;  // nobody wants it any more
    if (const Camera* camera = Camera::Main(); camera && Device) {
      Draw(*camera, texture.Get());
      if (blurIntensity > 0) Device->Blur(*texture, blurIntensity);
    }
    texture->IsReady = true;
  }
}

}  // namespace Engine
