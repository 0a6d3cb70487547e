#pragma once

#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

// One sun, ambient light and fog:
//
//   { "name": "Sun", "rotation": [50, -30, 0], "Light": { "Color": "#FFF4DC" },
//     "Atmosphere": { "FogColor": "#9AD8F5", "FogStart": 30, "FogEnd": 70 } }
//
// A scene without any is lit by a white sun from the upper left.
namespace Engine {

// Shines along its object's Z. Only the sun lights what is drawn; the strength of shadows is a value to keep.
class Light : public Component {
 public:
  Engine::Color Color;
  float Intensity = 1;
  float ShadowStrength = 1;

  // The one that became active last; null without one.
  static Light* Sun();

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Light> fields);
};

// What holds for all scenes at once. Fog lies between two distances ahead of the camera.
struct RenderSettings {
  Color FogColor{0.6f, 0.85f, 0.96f, 1};
  float FogStart = 40, FogEnd = 100;
  bool HasFog = false;
  // The light that falls on what faces up, sideways and down, beside the sun's.
  Color AmbientSky{0.62f, 0.64f, 0.70f, 1};
  Color AmbientEquator{0.64f, 0.64f, 0.70f, 1};
  Color AmbientGround{0.46f, 0.44f, 0.48f, 1};

  static RenderSettings& Current();
};

// While it lives, a light shines alone, in plain air: for a picture of one thing.
class LitAlone {
 public:
  explicit LitAlone(Light& light);
  ~LitAlone();
  LitAlone(const LitAlone&) = delete;
  LitAlone& operator=(const LitAlone&) = delete;

 private:
  std::vector<Light*> _others;
  RenderSettings _settings;
};

// Makes its values the current ones whenever it becomes active. It has fog unless it says otherwise.
struct Atmosphere : Component, RenderSettings {
  Atmosphere() { HasFog = true; }

  void OnEnabled() override { Current() = *this; }
  static void DeclareFields(Framework::Fields<Atmosphere> fields);
};

}  // namespace Engine
