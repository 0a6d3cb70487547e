#include "Zendrik.Scripts/World/Environment/SceneLighting.h"

#include <algorithm>
#include <cmath>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Material.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"

namespace Zendrik::Game {

const Engine::Register<PostProcessingProfile, Volume, GraphicsContainerMono, EnvironmentMonoSystem> classes;

// The shaders are told what differs from 1.
void Volume::SetProfile(const Ref<DataAsset>& profile) {
  Profile = profile;
  if (!IsActiveInScene()) return;
  const auto* const grade = dynamic_cast<const PostProcessingProfile*>(profile.Get());
  if (!grade) return OnDisabled();
  const Color filter = grade->ColorFilter;
  Engine::MaterialProperties::Global().SetVector("_Grade",
                                                 {filter.R - 1, filter.G - 1, filter.B - 1, grade->Saturation - 1});
}

void Volume::OnDisabled() {
  Engine::MaterialProperties::Global().SetVector("_Grade", {});
}

void GraphicsContainerMono::DeclareFields(Framework::Fields<GraphicsContainerMono> fields) {
  Members<&GraphicsContainerMono::MainLight, &GraphicsContainerMono::Volume>()(fields);
}

void SceneLightingSystem::ApplyLightingToScene(const LightingData& lighting, Engine::Camera* camera,
                                               Engine::Light* light, Volume* volume) {
  Engine::RenderSettings& settings = Engine::RenderSettings::Current();
  if (lighting.IsCustomEnvironmentLighting) {
    settings.AmbientSky = lighting.SkyColor;
    settings.AmbientEquator = lighting.EquatorColor;
    settings.AmbientGround = lighting.GroundColor;
  }
  if (lighting.IsCustomDirectionalLighting && light) {
    light->Color = lighting.DirectionalColor;
    light->Intensity = lighting.DirectionalIntensity;
    light->ShadowStrength = lighting.ShadowStrength;
    light->Owner().SetRotation(Engine::Rotation::FromEuler(lighting.Rotation));
  }
  if (lighting.IsCustomFog) {
    settings.HasFog = true;
    settings.FogStart = lighting.StartFog;
    settings.FogEnd = lighting.EndFog;
    settings.FogColor = lighting.FogColor;
  }
  if (lighting.IsCustomPostProcessing && volume) volume->SetProfile(lighting.PostProcessing);
  if (lighting.IsCustomCameraBackground && camera) camera->Background = lighting.CameraBackground;
}

LightingData SceneLightingSystem::CreateMergedLightingData(const LightingData& first, const LightingData& second) {
  LightingData applicable;
  applicable.IsCustomCookie = true;  // so that it takes none
  LightingData merged = applicable.MergeWith(second).MergeWith(first);
  merged.IsCustomCookie = merged.IsAdditionalCharacterLightNeeded = false;
  return merged;
}

LightingData SceneLightingSystem::CurrentLighting(const Engine::Camera& camera) {
  const Engine::RenderSettings& settings = Engine::RenderSettings::Current();
  LightingData lighting;
  lighting.IsCustomEnvironmentLighting = lighting.IsCustomFog = lighting.IsCustomCameraBackground = true;
  lighting.SkyColor = settings.AmbientSky;
  lighting.EquatorColor = settings.AmbientEquator;
  lighting.GroundColor = settings.AmbientGround;
  lighting.StartFog = settings.FogStart;
  lighting.EndFog = settings.FogEnd;
  lighting.FogColor = settings.FogColor;
  lighting.CameraBackground = camera.Background;
  return lighting;
}

void EnvironmentMonoSystem::Play(const LightingData& from, const LightingData& to, float seconds, const Curve& curve,
                                 Ref<Engine::Camera> camera) {
  StopAllRoutines();
  StartRoutine(FogAnimation(from, to, seconds, curve.Keys.empty() ? Curve::Linear() : curve, camera));
}

Framework::Awaiter<> EnvironmentMonoSystem::FogAnimation(LightingData from, LightingData to, float seconds, Curve curve,
                                                         Ref<Engine::Camera> camera) {
  if (seconds <= 0) co_return;
  LightingData blend = from;
  for (float elapsed = 0;; elapsed += Engine::Time::Delta()) {
    const float share = std::clamp(curve.At(std::min(elapsed / seconds, 1.0f)), 0.0f, 1.0f);
    using Data = LightingData;
    for (Color Data::* color :
         {&Data::SkyColor, &Data::EquatorColor, &Data::GroundColor, &Data::FogColor, &Data::CameraBackground}) {
      blend.*color = DataBinding::Mix(from.*color, to.*color, share);
    }
    blend.StartFog = std::lerp(from.StartFog, to.StartFog, share);
    blend.EndFog = std::lerp(from.EndFog, to.EndFog, share);
    SceneLightingSystem::ApplyLightingToScene(blend, camera.Get(), nullptr, nullptr);
    // The curve's end is always shown: after a long frame the scene would otherwise keep a tint.
    if (elapsed >= seconds) break;
    co_await Engine::NextFrame();
  }
}

}  // namespace Zendrik::Game
