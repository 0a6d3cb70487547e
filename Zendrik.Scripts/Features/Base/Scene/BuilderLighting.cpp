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
  const bool isInsideCave = CaveArea->Contains(FocusPoint->Position());
  if (isInsideCave != _insideCave) SwitchVision(TimeToSwitching);
}

void BuilderEnviromentController::SwitchVision(float seconds) {
  _insideCave = CaveArea->Contains(FocusPoint->Position());  // FocusPoint is what the camera looks at
  for (const auto& object : CaveInsideObjects) object->SetActive(_insideCave);
  if (CaveTopObject) CaveTopObject->SetActive(!_insideCave);
  StopAllRoutines();  // the light may still be changing
  StartRoutine(SwitchLight(_insideCave ? UndergroundSettings : AbovegroundSettings, seconds));
}

Framework::Awaiter<> BuilderEnviromentController::SwitchLight(LightSettings target, float seconds) {
  Engine::Light& light = *DirectionalLight;
  for (float secondsLeft = seconds;; secondsLeft -= Engine::Time::Delta()) {
    // `kept` goes from 1 to 0. In each frame, the present light keeps this share of itself, and the rest comes from the
    // new light. So the change begins and ends softly.
    const float kept = secondsLeft > 0 ? secondsLeft / seconds : 0;
    light.Intensity = std::lerp(target.Intencity, light.Intensity, kept);
    light.ShadowStrength = std::lerp(target.ShadowStrenght, light.ShadowStrength, kept);
    const Engine::Rotation direction = Engine::Rotation::FromEuler(target.LightDirection);
    light.Owner().SetLocalRotation(Engine::Rotation::Slerp(direction, light.Owner().Local().Rotation, kept));
    if (secondsLeft <= 0) co_return;
    co_await Engine::NextFrame();
  }
}

void BuilderLightingDataControllerMono::SetLightingData(const LightingData& lighting) const {
  SceneLightingSystem::ApplyLightingToScene(lighting, /*camera=*/nullptr, MainLight.Get(), SceneVolume.Get());

  // A base with a cave then changes this light, depending on where the camera looks.
  if (BuilderEnviromentController) BuilderEnviromentController->ForceUpdateEnviroment();

  // The shadows of clouds are a picture, the "cookie". The present shaders don't draw it.
  Engine::MaterialProperties& global = Engine::MaterialProperties::Global();
  global.SetTexture(ShaderConstants::TextureCookie, lighting.IsCustomCookie ? lighting.TextureCookie.Get() : nullptr);
  if (!lighting.IsCustomCookie) return;  // there are no clouds

  global.SetVector(ShaderConstants::UVScrollClouds, lighting.UV());
  global.SetFloat(ShaderConstants::TextureCookieRotation, lighting.UvRotation);
}

}  // namespace Zendrik::Game
