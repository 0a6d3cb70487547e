#pragma once

#include <memory>

#include "Engine/Geometry/Placement.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Cancellation.h"

namespace Engine {
class Camera;
class Material;
class RenderTexture;
}  // namespace Engine

namespace Zendrik::Game {

// A captured frame of the world, and the material that shows it.
struct FrameData {
  FrameData();
  ~FrameData();

  std::unique_ptr<Engine::RenderTexture> Texture;
  std::unique_ptr<Engine::Material> MaterialUnlit;
};

struct BlurFrameBuilder {
  // What the main camera sees at the next render point; null when it was called off.
  static Framework::Awaiter<std::shared_ptr<FrameData>> BuildFrame(float blurIntensity, bool isJustCapture,
                                                                   Framework::CancellationToken token = {});
};

struct BackgroundDrawerConfiguration {
  float DesiredDistance = 100;  // what is nearer is drawn over the frame
};

// Shows a frame on a quad that fills the view of the main camera, wherever that goes and in any pause.
class BackgroundDrawer {
 public:
  BackgroundDrawer(std::shared_ptr<FrameData> frame, BackgroundDrawerConfiguration configuration)
      : _frame(std::move(frame)), _configuration(configuration) {}

  // It is drawn from now on, for as long as it lives.
  void Init();
  void SetTint(const Engine::Color& tint);
  Engine::Matrix CreateMatrix(const Engine::Camera& camera) const;

 private:
  void Draw(Engine::Camera& camera);

  std::shared_ptr<FrameData> _frame;
  BackgroundDrawerConfiguration _configuration;
  Framework::Subscription _cameras;
};

}  // namespace Zendrik::Game
