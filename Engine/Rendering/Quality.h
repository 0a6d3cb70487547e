#pragma once

#include <map>
#include <set>
#include <string>

// How scenes are drawn: values for the renderer to go by.
namespace Engine {

struct RenderPipelineSettings {
  float RenderScale = 1;  // of the picture, against the screen
  int UpscalingFilter = 0;
  bool OverridesSharpness = false;
  float Sharpness = 0.92f;

  int SampleCount = 1;  // of each pixel, against jagged edges
  bool IsHdr = true;    // without it, a scene's colours are not graded
  bool HasOpaqueTexture = false;
  bool HasDepthTexture = false;

  float ShadowDistance = 50;
  int ShadowCascadeCount = 1;
  bool HasEnclosingSphere = false;  // a wider cut between the cascades
  int MaxAdditionalLights = 4;

  bool UsesBatcher = true;
  bool UsesDynamicBatching = false;

  bool operator==(const RenderPipelineSettings&) const = default;
};

struct Quality {
  static inline int Level = 0;
  static inline int VSyncCount = 0;  // frames of the screen for each of ours; 0 does not wait for the screen

  // The scene is a part of a screen: as sharp as that, and in its own colours.
  static inline bool IsSceneInterface = false;

  // Switches for all shaders at once: those that are on. Without the first nothing mirrors, and with the second the sun
  // is left out.
  static constexpr const char *ReflectionKeyword = "_GLOBAL_KEYWORD_IS_REFLECTION",
                              *UnlitKeyword = "_GLOBAL_KEYWORD_UNLIT";
  static inline std::set<std::string, std::less<>> Keywords;

  // Those of the present level.
  static RenderPipelineSettings& Pipeline() { return Pipelines[Level]; }
  static inline std::map<int, RenderPipelineSettings> Pipelines;  // by level
};

}  // namespace Engine
