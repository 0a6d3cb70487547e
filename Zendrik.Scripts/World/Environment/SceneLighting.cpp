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

void Volume::SetProfile(const Ref<DataAsset>& profile) {
  Profile = profile;
  if (!IsActiveInScene()) return;  // OnEnabled will apply it
  const auto* const grade = dynamic_cast<const PostProcessingProfile*>(profile.Get());
  if (!grade) {
    OnDisabled();  // shows the colours as they are
    return;
  }

  // The shaders get the differences from 1, so that 0 means no change.
  const Color filter = grade->ColorFilter;
  const Engine::Vector4 differences{filter.R - 1, filter.G - 1, filter.B - 1, grade->Saturation - 1};
  Engine::MaterialProperties::Global().SetVector("_Grade", differences);
}

void Volume::OnDisabled() {
  Engine::MaterialProperties::Global().SetVector("_Grade", {});  // shows the colours as they are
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

// Returns the usual light of a place with some changes, for example those for a duel there.
LightingData SceneLightingSystem::CreateMergedLightingData(const LightingData& usual, const LightingData& changes) {
  LightingData merged;

  // The "cookie" is the shadows of clouds, and the result gets none. MergeWith only adds what a record doesn't have
  // yet, so `merged` pretends to have them.
  merged.IsCustomCookie = true;
  merged = merged.MergeWith(changes);
  merged = merged.MergeWith(usual);  // adds only what `changes` has left out
  merged.IsCustomCookie = false;     // in fact, it has none

  merged.IsAdditionalCharacterLightNeeded = false;  // no lamp
  return merged;
}

LightingData SceneLightingSystem::CurrentLighting(const Engine::Camera& camera) {
  const Engine::RenderSettings& settings = Engine::RenderSettings::Current();
  LightingData lighting;
  lighting.IsCustomEnvironmentLighting = true;
  lighting.SkyColor = settings.AmbientSky;
  lighting.EquatorColor = settings.AmbientEquator;
  lighting.GroundColor = settings.AmbientGround;

  lighting.IsCustomFog = true;
  lighting.StartFog = settings.FogStart;
  lighting.EndFog = settings.FogEnd;
  lighting.FogColor = settings.FogColor;

  lighting.IsCustomCameraBackground = true;
  lighting.CameraBackground = camera.Background;
  return lighting;
}

void EnvironmentMonoSystem::Play(const LightingData& from, const LightingData& to, float seconds, const Curve& curve,
                                 Ref<Engine::Camera> camera) {
  StopAllRoutines();
  StartRoutine(FogAnimation(from, to, seconds, curve.Keys.empty() ? Curve::Linear() : curve, camera));
}

namespace {

LightingData MixLight(const LightingData& from, const LightingData& to, float share) {
  LightingData mixture = from;
  mixture.SkyColor = DataBinding::Mix(from.SkyColor, to.SkyColor, share);
  mixture.EquatorColor = DataBinding::Mix(from.EquatorColor, to.EquatorColor, share);
  mixture.GroundColor = DataBinding::Mix(from.GroundColor, to.GroundColor, share);
  mixture.FogColor = DataBinding::Mix(from.FogColor, to.FogColor, share);
  mixture.CameraBackground = DataBinding::Mix(from.CameraBackground, to.CameraBackground, share);
  mixture.StartFog = std::lerp(from.StartFog, to.StartFog, share);
  mixture.EndFog = std::lerp(from.EndFog, to.EndFog, share);
  return mixture;
}

}  // namespace

// Not only the fog changes, but also the light from everywhere, and the background.
Framework::Awaiter<> EnvironmentMonoSystem::FogAnimation(LightingData from, LightingData to, float seconds, Curve curve,
                                                         Ref<Engine::Camera> camera) {
  if (seconds <= 0) co_return;
  float elapsed = 0;
  while (true) {
    const float timeShare = std::min(elapsed / seconds, 1.0f);
    const float share = std::clamp(curve.At(timeShare), 0.0f, 1.0f);
    const LightingData mixture = MixLight(from, to, share);

    // The sun (`light`) and the colours of the picture (`volume`) stay as they are, because MixLight doesn't mix them.
    SceneLightingSystem::ApplyLightingToScene(mixture, camera.Get(), /*light=*/nullptr, /*volume=*/nullptr);

    // Check only now whether the time is over. So the light always reaches its end, even if the last frame was long.
    if (elapsed >= seconds) co_return;
    co_await Engine::NextFrame();
    elapsed += Engine::Time::Delta();
  }
}

}  // namespace Zendrik::Game
