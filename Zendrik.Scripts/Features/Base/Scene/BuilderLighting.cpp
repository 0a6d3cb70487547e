#include "Zendrik.Scripts/Features/Base/Scene/BuilderLighting.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/World/Rendering/ShaderConstants.h"

namespace Zendrik::Game {

const Engine::Register<BuilderEnviromentController, BuilderLightingDataControllerMono> classes;

void BuilderEnviromentController::DeclareFields(Framework::Fields<BuilderEnviromentController> fields) {
  using Self = BuilderEnviromentController;
  Members<&Self::FocusPoint, &Self::CaveArea, &Self::CaveTopObject, &Self::CaveInsideObjects, &Self::DirectionalLight,
          &Self::TimeToSwitching, &Self::AbovegroundSettings, &Self::UndergroundSettings>()(fields);
}

void BuilderEnviromentController::Update() {
  if (CaveArea->Contains(FocusPoint->Position()) != _insideCave) SwitchVision(TimeToSwitching);
}

void BuilderEnviromentController::SwitchVision(float seconds) {
  _insideCave = CaveArea->Contains(FocusPoint->Position());
  for (const auto& object : CaveInsideObjects) object->SetActive(_insideCave);
  if (CaveTopObject) CaveTopObject->SetActive(!_insideCave);
  StopAllRoutines();
  StartRoutine(SwitchLight(_insideCave ? UndergroundSettings : AbovegroundSettings, seconds));
}

Framework::Awaiter<> BuilderEnviromentController::SwitchLight(LightSettings target, float seconds) {
  Engine::Light& light = *DirectionalLight;
  for (float left = seconds;; left -= Engine::Time::Delta()) {
    const float kept = left > 0 ? left / seconds : 0;
    light.Intensity = std::lerp(target.Intencity, light.Intensity, kept);
    light.ShadowStrength = std::lerp(target.ShadowStrenght, light.ShadowStrength, kept);
    light.Owner().SetLocalRotation(Engine::Rotation::Slerp(Engine::Rotation::FromEuler(target.LightDirection),
                                                           light.Owner().Local().Rotation, kept));
    if (left <= 0) co_return;
    co_await Engine::NextFrame();
  }
}

void BuilderLightingDataControllerMono::SetLightingData(const LightingData& lighting) const {
  SceneLightingSystem::ApplyLightingToScene(lighting, nullptr, MainLight.Get(), SceneVolume.Get());
  if (BuilderEnviromentController) BuilderEnviromentController->ForceUpdateEnviroment();
  Engine::MaterialProperties& global = Engine::MaterialProperties::Global();
  global.SetTexture(ShaderConstants::TextureCookie, lighting.IsCustomCookie ? lighting.TextureCookie.Get() : nullptr);
  if (!lighting.IsCustomCookie) return;
  global.SetVector(ShaderConstants::UVScrollClouds, lighting.UV());
  global.SetFloat(ShaderConstants::TextureCookieRotation, lighting.UvRotation);
}

}  // namespace Zendrik::Game
