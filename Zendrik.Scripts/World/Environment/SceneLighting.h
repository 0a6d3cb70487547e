#pragma once

#include "Engine/Objects/Component.h"
#include "Zendrik.Scripts/World/Environment/LightingData.h"

namespace Engine {
class Camera;
class Light;
}  // namespace Engine

namespace Zendrik::Game {

// How a scene's colours are graded, from medium quality on.
struct PostProcessingProfile : DataAsset {
  Color ColorFilter;
  float Saturation = 1;

  static constexpr Members<&PostProcessingProfile::ColorFilter, &PostProcessingProfile::Saturation> DeclareFields{};
};

// Its profile holds while it is active.
struct Volume : Engine::Component {
  Ref<DataAsset> Profile;

  void SetProfile(const Ref<DataAsset>& profile);
  void OnEnabled() override { SetProfile(Profile); }
  void OnDisabled() override;
  static constexpr Members<&Volume::Profile> DeclareFields;
};

// What a scene's lighting is applied to.
struct GraphicsContainerMono : Engine::Component {
  Ref<Engine::Light> MainLight;
  Ref<Game::Volume> Volume;

  static void DeclareFields(Framework::Fields<GraphicsContainerMono> fields);
};

namespace SceneLightingSystem {

// The groups that are set, as far as there is something to apply them to. Cookie, dice and the character's light are
// for their users to read.
void ApplyLightingToScene(const LightingData& lighting, Engine::Camera* camera, Engine::Light* light, Volume* volume);
// Of the groups that can be applied, each from the last record that sets it.
LightingData CreateMergedLightingData(const LightingData& first, const LightingData& second);
// The ambient light, the fog and the camera's background as they are now.
LightingData CurrentLighting(const Engine::Camera& camera);

}  // namespace SceneLightingSystem

// Blends ambient light, fog and background from one record to another.
class EnvironmentMonoSystem : public Engine::Component {
 public:
  Ref<Game::GraphicsContainerMono> GraphicsContainerMono;

  // In place of a blend that runs. Only the groups of the first record are touched; without keys the curve is straight.
  void Play(const LightingData& from, const LightingData& to, float seconds, const Curve& curve,
            Ref<Engine::Camera> camera);

  static constexpr Members<&EnvironmentMonoSystem::GraphicsContainerMono> DeclareFields;

 private:
  Framework::Awaiter<> FogAnimation(LightingData from, LightingData to, float seconds, Curve curve,
                                    Ref<Engine::Camera> camera);
};

}  // namespace Zendrik::Game
