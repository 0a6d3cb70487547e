#pragma once

#include <vector>

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Component.h"

// The light of a scene: a sun, light from all sides, and fog.
//
//   { "name": "Sun", "rotation": [50, -30, 0], "Light": { "Color": "#FFF4DC" },
//     "Atmosphere": { "FogColor": "#9AD8F5", "FogStart": 30, "FogEnd": 70 } }
//
// A scene without a Light has a white sun that shines from the upper left.
namespace Engine {

// A light that shines in the direction of its object's Z axis. If there are several lights, only the one that Sun()
// returns has an effect. There are no shadows, so ShadowStrength changes nothing.
class Light : public Component {
 public:
  Engine::Color Color;
  float Intensity = 1;
  float ShadowStrength = 1;

  // Returns the light that became active last.
  static Light* Sun();

  void OnEnabled() override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Light> fields);
};

// The fog and the light from all sides, which are the same for all scenes. The fog begins at the distance FogStart in
// front of the camera, and hides everything behind FogEnd.
struct RenderSettings {
  Color FogColor{0.6f, 0.85f, 0.96f, 1};
  float FogStart = 40, FogEnd = 100;
  bool HasFog = false;
  // The light from all sides, which is added to the light of the sun. Its colour depends on where a surface faces: to
  // the sky, to the side or to the ground.
  Color AmbientSky{0.62f, 0.64f, 0.70f, 1};
  Color AmbientEquator{0.64f, 0.64f, 0.70f, 1};
  Color AmbientGround{0.46f, 0.44f, 0.48f, 1};

  static RenderSettings& Current();
};

// As long as this object exists, all other lights are off, and there is no fog. This is used for a picture of a single
// thing, which must look the same in every scene.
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

// Sets the fog and the light from all sides when it becomes active. This changes all scenes. There is fog unless
// "HasFog" is false.
struct Atmosphere : Component, RenderSettings {
  Atmosphere() { HasFog = true; }

  void OnEnabled() override { Current() = *this; }
  static void DeclareFields(Framework::Fields<Atmosphere> fields);
};

}  // namespace Engine
