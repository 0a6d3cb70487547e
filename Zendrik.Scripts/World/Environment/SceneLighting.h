#pragma once

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/World/Environment/LightingData.h"

namespace Engine {
class Camera;
class Light;
}  // namespace Engine

namespace Zendrik::Game {

// How the colours of the whole picture are changed. With a low quality setting they stay as they are.
struct PostProcessingProfile : DataAsset {
  Color ColorFilter;     // is multiplied with each colour; white changes nothing
  float Saturation = 1;  // 0 makes the picture grey, and 1 changes nothing

  static constexpr Members<&PostProcessingProfile::ColorFilter, &PostProcessingProfile::Saturation> DeclareFields{};
};

// Changes the colours of the picture as `Profile` says, while this component is active.
struct Volume : Engine::Component {
  Ref<DataAsset> Profile;

  void SetProfile(const Ref<DataAsset>& profile);
  void OnEnabled() override { SetProfile(Profile); }
  void OnDisabled() override;
  static constexpr Members<&Volume::Profile> DeclareFields;
};

// The parts of a scene that can change with its light (LightingData).
struct GraphicsContainerMono : Engine::Component {
  Ref<Engine::Light> MainLight;
  Ref<Game::Volume> Volume;

  static void DeclareFields(Framework::Fields<GraphicsContainerMono> fields);
};

namespace SceneLightingSystem {

// `light` is the sun. Each of the pointers may be null. The shadows of clouds, the light on the dice and the
// character's lamp aren't changed here.
void ApplyLightingToScene(const LightingData& lighting, Engine::Camera* camera, Engine::Light* light, Volume* volume);
// What `changes` leaves out, such as the fog, stays as in `usual`. The shadows of clouds and the character's lamp are
// left out in any case.
LightingData CreateMergedLightingData(const LightingData& usual, const LightingData& changes);
// Has only the light from everywhere, the fog and the camera's background.
LightingData CurrentLighting(const Engine::Camera& camera);

}  // namespace SceneLightingSystem

// Smoothly changes the light from everywhere, the fog and the camera's background.
class EnvironmentMonoSystem : public Engine::Component {
 public:
  Ref<Game::GraphicsContainerMono> GraphicsContainerMono;

  // `curve` says how much of the change is done after which part of the time. If the curve is empty, the light changes
  // evenly. What `from` leaves out, such as the fog, isn't changed. If an earlier change is still under way, it ends.
  void Play(const LightingData& from, const LightingData& to, float seconds, const Curve& curve,
            Ref<Engine::Camera> camera);

  static constexpr Members<&EnvironmentMonoSystem::GraphicsContainerMono> DeclareFields;

 private:
  Framework::Awaiter<> FogAnimation(LightingData from, LightingData to, float seconds, Curve curve,
                                    Ref<Engine::Camera> camera);
};

}  // namespace Zendrik::Game
