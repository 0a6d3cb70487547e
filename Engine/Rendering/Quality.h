#pragma once

#include <map>
#include <set>
#include <string>

// How well, and how slowly, scenes are drawn.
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
  static inline int Level = 0;
  // With 1, each frame waits for the next refresh of the screen, and with 2 for every second one. 0 doesn't wait.
  static inline int VSyncCount = 0;

  // True if the scene is part of a screen of the interface, such as a model behind buttons. It is then as sharp as the
  // interface, and its colours aren't adjusted.
  static inline bool IsSceneInterface = false;

  // Names of switches that change all shaders. They are on if they are in `Keywords`. Without ReflectionKeyword nothing
  // mirrors. With UnlitKeyword, the light comes from straight above, wherever the sun is.
  static constexpr const char *ReflectionKeyword = "_GLOBAL_KEYWORD_IS_REFLECTION",
                              *UnlitKeyword = "_GLOBAL_KEYWORD_UNLIT";
  static inline std::set<std::string, std::less<>> Keywords;

  // The settings of the current level.
  static RenderPipelineSettings& Pipeline() { return Pipelines[Level]; }
  static inline std::map<int, RenderPipelineSettings> Pipelines;  // by level
};

}  // namespace Engine
