#pragma once

#include <map>
#include <set>
#include <string>

// Decides how well scenes are drawn. Slow devices need simpler pictures, so that the game still runs smoothly.
namespace Engine {

struct RenderPipelineSettings {
  float RenderScale = 1;  // 0.5 draws the scene with half of the pixels that the screen has in each direction
  int UpscalingFilter = 0;
  bool OverridesSharpness = false;
  float Sharpness = 0.92f;

  int SampleCount = 1;  // how many samples each pixel has; more make edges smoother
  bool IsHdr = true;    // without it, a scene's colours aren't adjusted by the property "_Grade"
  bool HasOpaqueTexture = false;
  bool HasDepthTexture = false;

  float ShadowDistance = 50;
  int ShadowCascadeCount = 1;
  bool HasEnclosingSphere = false;  // the cascades of the shadows overlap more
  int MaxAdditionalLights = 4;

  bool UsesBatcher = true;
  bool UsesDynamicBatching = false;

  bool operator==(const RenderPipelineSettings&) const = default;
};

struct Quality {
  // The quality that the game has chosen for this device. 0 is the lowest.
  static inline int Level = 0;
  // How often the screen is refreshed before the next frame is shown. With 2, a screen with 60 refreshes a second shows
  // 30 frames a second. With 0, frames don't wait for the screen.
  static inline int VSyncCount = 0;

  // True if the scene is part of a screen of the interface, such as a model behind buttons. It is then as sharp as the
  // interface, and its colours aren't adjusted.
  static inline bool IsSceneInterface = false;

  // Names of switches, which are on while they are in `Keywords`. ReflectionKeyword lets water and other mirrors
  // reflect the scene. UnlitKeyword makes the light simpler: it then comes from straight above, wherever the sun is.
  static constexpr const char *ReflectionKeyword = "_GLOBAL_KEYWORD_IS_REFLECTION",
                              *UnlitKeyword = "_GLOBAL_KEYWORD_UNLIT";
  static inline std::set<std::string, std::less<>> Keywords;

  static RenderPipelineSettings& Pipeline() { return Pipelines[Level]; }
  static inline std::map<int, RenderPipelineSettings> Pipelines;  // by level
};

}  // namespace Engine
