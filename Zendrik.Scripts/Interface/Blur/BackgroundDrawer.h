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

// A picture of the world at one moment.
struct FrameData {
  FrameData();
  ~FrameData();

  std::unique_ptr<Engine::RenderTexture> Texture;
  std::unique_ptr<Engine::Material> MaterialUnlit;
};

struct BlurFrameBuilder {
  // Captures what the main camera sees when this frame is drawn. If `isJustCapture` is true, the picture isn't blurred.
  // Returns null if the token is cancelled.
  static Framework::Awaiter<std::shared_ptr<FrameData>> BuildFrame(float blurIntensity, bool isJustCapture,
                                                                   Framework::CancellationToken token = {});
};

struct BackgroundDrawerConfiguration {
  float DesiredDistance = 100;  // from the camera to the picture; what is nearer is drawn over the picture
};

// Shows a picture of the world, which fills the screen even if the camera moves.
class BackgroundDrawer {
 public:
  BackgroundDrawer(std::shared_ptr<FrameData> frame, BackgroundDrawerConfiguration configuration)
      : _frame(std::move(frame)), _configuration(configuration) {}

  // Draws the picture in each frame from now on, until this object is destroyed.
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
