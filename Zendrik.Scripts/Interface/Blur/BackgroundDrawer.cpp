#include "Zendrik.Scripts/Interface/Blur/BackgroundDrawer.h"

#include <algorithm>

#include "Engine/Content/Assets.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Graphics.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Mesh.h"
#include "Engine/Rendering/RenderTexture.h"

namespace Zendrik::Game {

FrameData::FrameData() = default;
FrameData::~FrameData() = default;

Framework::Awaiter<std::shared_ptr<FrameData>> BlurFrameBuilder::BuildFrame(float blurIntensity, bool isJustCapture,
                                                                            Framework::CancellationToken token) {
  auto frame = std::make_shared<FrameData>();
  frame->Texture = Engine::Graphics::Current().Capture(isJustCapture ? 0 : blurIntensity);
  while (!frame->Texture->IsReady && !token.IsCancelled()) co_await Engine::NextFrame();
  if (token.IsCancelled()) co_return nullptr;

  frame->MaterialUnlit = std::make_unique<Engine::Material>();
  frame->MaterialUnlit->Shader =
      dynamic_cast<Engine::Shader*>(Engine::Assets::Current().LoadForGood("ShaderUnlitTexture"));
  frame->MaterialUnlit->SetTexture("_MainTexture", frame->Texture.get());
  co_return frame;
}

void BackgroundDrawer::Init() {
  _cameras = Engine::Graphics::Current().BeforeCamera.Listen(Framework::On<&BackgroundDrawer::Draw>(this));
}

void BackgroundDrawer::SetTint(const Engine::Color& tint) {
  _frame->MaterialUnlit->SetColor("_TintColor", {tint.R, tint.G, tint.B, 1});
}

Engine::Matrix BackgroundDrawer::CreateMatrix(const Engine::Camera& camera) const {
  const float distance = std::min(_configuration.DesiredDistance, camera.FarClip * 0.99f);
  const Engine::Vector3 middle = camera.ViewportToWorldPoint({0.5f, 0.5f, distance});
  const float width = Distance(middle, camera.ViewportToWorldPoint({1.5f, 0.5f, distance}));
  return Engine::Matrix(Engine::Placement{middle, camera.Owner().Rotation(), {width, width / camera.Aspect(), 1}});
}

void BackgroundDrawer::Draw(Engine::Camera& camera) {
  if (&camera != Engine::Camera::Main()) return;
  Engine::Graphics::Current().DrawMesh(Engine::Mesh::Of(Engine::Shape::Quad), CreateMatrix(camera),
                                       _frame->MaterialUnlit.get(), Engine::LayerNumber("Dynamic3D"));
}

}  // namespace Zendrik::Game
