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
  if (Device && _isSeen) Draw(camera, camera.Target.Get());
  if (camera.Target) camera.Target->IsReady = true;
}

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
  ModelPicture::DrawWaiting(*this, _picturesLeft);
  Device->Draw(camera, *_queue, target);
}

void Graphics::RenderFrame() {
  _isSeen = Device && Device->BeginFrame();
  if (_isSeen) Draws = 0;
  _picturesLeft = MostPicturesInAFrame;
  if (_isSeen) ModelPicture::DrawWaiting(*this, _picturesLeft);
  const std::vector<Camera*> all = Camera::All();
  // Those who hear of one camera may destroy another.
  for (const Ref<Camera>& camera : std::vector<Ref<Camera>>(all.begin(), all.end())) {
    if (camera) BeforeCamera.Raise(*camera);
    if (camera) Render(*camera);
  }
  for (const auto& [texture, blurIntensity] : std::exchange(_captures, {})) {
    if (!texture) continue;
    if (const Camera* camera = Camera::Main(); camera && Device) {
      Draw(*camera, texture.Get());
      if (blurIntensity > 0) Device->Blur(*texture, blurIntensity);
    }
    texture->IsReady = true;
  }
  if (_isSeen) Device->EndFrame();
  _meshes.clear();
}

}  // namespace Engine
