#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Physics/Colliders.h"
#include "Engine/Rendering/Light.h"
#include "Zendrik.Scripts/World/Environment/SceneLighting.h"

namespace Zendrik::Game {

struct LightSettings {
  Vector3 LightDirection;  // in degrees
  float Intencity = 1, ShadowStrenght = 1;

  using Self = LightSettings;
  static constexpr Members<&Self::LightDirection, &Self::Intencity, &Self::ShadowStrenght> DeclareFields;
};

// Turns the day into the light of a cave while the camera's focus is in it.
class BuilderEnviromentController : public Engine::Component {
 public:
  Ref<Engine::Object> FocusPoint;
  Ref<Engine::BoxCollider> CaveArea;
  Ref<Engine::Object> CaveTopObject;
  std::vector<Ref<Engine::Object>> CaveInsideObjects;
  Ref<Engine::Light> DirectionalLight;
  float TimeToSwitching = 0;
  LightSettings AbovegroundSettings, UndergroundSettings;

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
  Ref<Game::BuilderEnviromentController> BuilderEnviromentController;  // in a base with a cellar
  Ref<Volume> SceneVolume;

  void SetLightingData(const LightingData& lighting) const;

  using Self = BuilderLightingDataControllerMono;
  static constexpr Members<&Self::MainLight, &Self::BuilderEnviromentController, &Self::SceneVolume> DeclareFields;
};

}  // namespace Zendrik::Game
