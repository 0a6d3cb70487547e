/*
 * Keeps the active lights, in the order in which they were enabled, and one set of fog and ambient
 * values for the whole program. Lights enter and leave the list as they are switched on and off.
 * LitAlone swaps out both while it lives.
 */
#include "Engine/Rendering/Light.h"

#include <utility>

#include "Engine/Classes/FieldTypes.h"

namespace Engine {
namespace {

const Register<Light, Atmosphere> classes;

std::vector<Light*> ActiveLights;

}  // namespace

void Light::DeclareFields(Framework::Fields<Light> fields) {
  Framework::Members<&Light::Color, &Light::Intensity, &Light::ShadowStrength>()(fields);
}

void Light::OnEnabled() {
  ActiveLights.push_back(this);
}

void Light::OnDisabled() {
  std::erase(ActiveLights, this);
}

Light* Light::Sun() {
  // When the newest light is disabled, the one enabled before it takes over.
  return ActiveLights.empty() ? nullptr : ActiveLights.back();
}

LitAlone::LitAlone(Light& light)
    : _others(std::exchange(ActiveLights, {&light})), _settings(std::exchange(RenderSettings::Current(), {})) {}

// Puts the whole old list back, so changes made to the list in the meantime are lost.
LitAlone::~LitAlone() {
  ActiveLights = std::move(_others);
  RenderSettings::Current() = _settings;
}

RenderSettings& RenderSettings::Current() {
  static RenderSettings current;
  return current;
}

void Atmosphere::DeclareFields(Framework::Fields<Atmosphere> fields) {
  using Base = RenderSettings;
  Framework::Members<&Base::FogColor, &Base::FogStart, &Base::FogEnd, &Base::HasFog, &Base::AmbientSky,
                     &Base::AmbientEquator, &Base::AmbientGround>()(fields);
}

}  // namespace Engine
