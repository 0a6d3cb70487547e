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

// Takes a picture of the world, which screens show as their background.
Framework::Awaiter<std::shared_ptr<FrameData>> BlurFrameBuilder::BuildFrame(float blurIntensity, bool isJustCapture,
                                                                            Framework::CancellationToken token) {
  auto frame = std::make_shared<FrameData>();
  const float blur = isJustCapture ? 0 : blurIntensity;
  frame->Texture = Engine::Graphics::Current().Capture(blur);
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

// Returns where the blurred picture of the world has to be, so that it fills the screen.
Engine::Matrix BackgroundDrawer::CreateMatrix(const Engine::Camera& camera) const {
  const float distance = std::min(_configuration.DesiredDistance, camera.FarClip * 0.99f);

  // Viewport coordinates go from 0 at the left edge of the screen to 1 at the right edge. So the points at 0.5 and 1.5
  // are as far apart in the world as the screen is wide.
  const Engine::Vector3 middle = camera.ViewportToWorldPoint({0.5f, 0.5f, distance});
  const Engine::Vector3 oneScreenAside = camera.ViewportToWorldPoint({1.5f, 0.5f, distance});
  const float width = Distance(middle, oneScreenAside);
  return Engine::Matrix(Engine::Placement{middle, camera.Owner().Rotation(), {width, width / camera.Aspect(), 1}});
}

// Called before each camera draws what it sees.
void BackgroundDrawer::Draw(Engine::Camera& camera) {
  if (&camera != Engine::Camera::Main()) return;
  Engine::Graphics::Current().DrawMesh(Engine::Mesh::Of(Engine::Shape::Quad), CreateMatrix(camera),
                                       _frame->MaterialUnlit.get(), Engine::LayerNumber("Dynamic3D"));
}

}  // namespace Zendrik::Game
