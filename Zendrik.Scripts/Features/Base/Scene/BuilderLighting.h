#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Physics/Colliders.h"
#include "Engine/Rendering/Light.h"
#include "Zendrik.Scripts/World/Environment/SceneLighting.h"

namespace Zendrik::Game {

// How the light of a base shines above the ground, or in the cave.
struct LightSettings {
  Vector3 LightDirection;  // the rotation of the light, in degrees
  float Intencity = 1, ShadowStrenght = 1;

  using Self = LightSettings;
  static constexpr Members<&Self::LightDirection, &Self::Intencity, &Self::ShadowStrenght> DeclareFields;
};

// Changes between daylight and the light of a cave, depending on where the camera looks.
class BuilderEnviromentController : public Engine::Component {
 public:
  // FocusPoint is the point that the camera looks at. While it lies in CaveArea, the camera looks into the cave.
  Ref<Engine::Object> FocusPoint;
  Ref<Engine::BoxCollider> CaveArea;
  // CaveTopObject is hidden while the camera looks into the cave. CaveInsideObjects are shown only then.
  Ref<Engine::Object> CaveTopObject;
  std::vector<Ref<Engine::Object>> CaveInsideObjects;
  Ref<Engine::Light> DirectionalLight;
  float TimeToSwitching = 0;  // seconds in which the light changes
  LightSettings AbovegroundSettings, UndergroundSettings;

  // Changes the light to what fits the place where the camera looks now.
  void SwitchVision(float seconds);
  void ForceUpdateEnviroment() { SwitchVision(0); }

  void Update() override;
  static void DeclareFields(Framework::Fields<BuilderEnviromentController> fields);

 private:
  Framework::Awaiter<> SwitchLight(LightSettings target, float seconds);

  bool _insideCave = false;
};

class BuilderLightingDataControllerMono : public Engine::Component {
 public:
  Ref<Engine::Light> MainLight;
  Ref<Game::BuilderEnviromentController> BuilderEnviromentController;  // only in a base with a cave
  Ref<Volume> SceneVolume;

  void SetLightingData(const LightingData& lighting) const;

  using Self = BuilderLightingDataControllerMono;
  static constexpr Members<&Self::MainLight, &Self::BuilderEnviromentController, &Self::SceneVolume> DeclareFields;
};

}  // namespace Zendrik::Game
