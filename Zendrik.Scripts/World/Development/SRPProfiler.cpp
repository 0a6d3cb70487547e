/*
 * Connects the widgets of a panel to the engine's live rendering settings. OnStarted goes through
 * the controls one by one: Bind shows the present value and then adds a listener that writes later
 * changes straight into the setting. Values thus go from the settings to the panel just once, at
 * the start, and after that from the panel to the settings. The list of renderers is the
 * exception, since it starts from its own value.
 */
#include "Zendrik.Scripts/World/Development/SRPProfiler.h"

#include <fmt/format.h>

#include <bit>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Quality.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<SRPProfiler> classes;

}  // namespace

void SRPProfiler::DeclareFields(Framework::Fields<SRPProfiler> fields) {
  fields("renderScale", &SRPProfiler::_renderScale);
  fields("shadowDistance", &SRPProfiler::_shadowDistance);
  fields("maxAdditionalLightsCount", &SRPProfiler::_maxAdditionalLightsCount);
  fields("fsrSharpness", &SRPProfiler::_fsrSharpness);
  fields("textRenderScale", &SRPProfiler::_textRenderScale);
  fields("textshadowDistance", &SRPProfiler::_textShadowDistance);
  fields("textMaxAdditionalLightsCount", &SRPProfiler::_textMaxAdditionalLightsCount);
  fields("textFsrSharpness", &SRPProfiler::_textFsrSharpness);
  fields("srp", &SRPProfiler::_srp);
  fields("opaque", &SRPProfiler::_opaque);
  fields("depth", &SRPProfiler::_depth);
  fields("dynamic", &SRPProfiler::_dynamic);
  fields("hdr", &SRPProfiler::_hdr);
  fields("overrideSharpness", &SRPProfiler::_overrideSharpness);
  fields("enclosingSphere", &SRPProfiler::_enclosingSphere);
  fields("msaa", &SRPProfiler::_msaa);
  fields("shadowCascadeCount", &SRPProfiler::_shadowCascadeCount);
  fields("syncCount", &SRPProfiler::_syncCount);
  fields("upscalingFilter", &SRPProfiler::_upscalingFilter);
  fields("quality", &SRPProfiler::_quality);
  fields("render", &SRPProfiler::_render);
}

// The value is set before the listener exists, so showing it doesn't call `set`.
template <class T, class Set>
void SRPProfiler::Bind(Engine::ValueWidget<T>& control, std::type_identity_t<T> shown, Set set) {
  control.SetValue(shown);
  _listeners.push_back(std::make_shared<Framework::Listener<Set>>(control.Changed, set));
}

// The lambda holds `setting` by reference, so the setting must outlive the listener.
template <class T>
void SRPProfiler::Bind(Engine::ValueWidget<T>& control, T& setting) {
  Bind(control, setting, [&setting](T value) { setting = value; });
}

template <class T>
void SRPProfiler::BindSlider(Engine::Slider& slider, Engine::Text& label, T& setting) {
  // The label gets its first text here, because the listener below hears only later changes.
  label.SetText(fmt::format("{}", setting));
  Bind(slider, static_cast<float>(setting), [label = Engine::Ref(&label), &setting](float value) {
    label->SetText(fmt::format("{}", value));
    // For a whole-number T, the cast drops the fraction: 3.7 is stored as 3.
    setting = static_cast<T>(value);
  });
}

// On this panel, testers can change how scenes are drawn.
void SRPProfiler::OnStarted() {
  Engine::Time::SetTargetFrameRate(60);  // the player's setting may allow fewer frames
  Engine::RenderPipelineSettings& pipeline = Engine::Quality::Pipeline();

  BindSlider(*_renderScale, *_textRenderScale, pipeline.RenderScale);
  BindSlider(*_shadowDistance, *_textShadowDistance, pipeline.ShadowDistance);
  BindSlider(*_maxAdditionalLightsCount, *_textMaxAdditionalLightsCount, pipeline.MaxAdditionalLights);
  BindSlider(*_fsrSharpness, *_textFsrSharpness, pipeline.Sharpness);

  Bind(*_srp, pipeline.UsesBatcher);
  Bind(*_opaque, pipeline.HasOpaqueTexture);
  Bind(*_depth, pipeline.HasDepthTexture);
  Bind(*_dynamic, pipeline.UsesDynamicBatching);
  Bind(*_hdr, pipeline.IsHdr);
  Bind(*_overrideSharpness, pipeline.OverridesSharpness);
  Bind(*_enclosingSphere, pipeline.HasEnclosingSphere);

  // The list offers 1, 2, 4 and 8 samples for each pixel.
  const int sampleChoice = std::countr_zero(static_cast<unsigned>(pipeline.SampleCount));
  // The index is the exponent of the sample count: 4 ends in two zero bits, so index 2 is shown,
  // and 1 << 2 gives 4 again. This works only while the count is a power of two.
  Bind(*_msaa, sampleChoice, [&](int index) { pipeline.SampleCount = 1 << index; });

  // The list offers 1 to 4 levels of sharpness for shadows.
  Bind(*_shadowCascadeCount, pipeline.ShadowCascadeCount - 1,
       [&](int index) { pipeline.ShadowCascadeCount = index + 1; });
  // Here the position in the list is itself the stored value, so the entries must be in the order
  // of the engine's numbers.
  Bind(*_upscalingFilter, pipeline.UpscalingFilter);
  Bind(*_syncCount, Engine::Quality::VSyncCount);
  Bind(*_quality, Engine::Quality::Level);

  // Until the tester chooses a renderer, the list shows the choice from its JSON file.
  const auto camera = Engine::Ref(Engine::World::Current().Find<Engine::Camera>());
  const int choiceShown = _render->Value();
  // The lambda keeps its own copy of `camera`, because a reference to this local variable would
  // dangle after OnStarted.
  Bind(*_render, choiceShown, [camera](int index) { camera->Renderer = index; });
}

}  // namespace Zendrik::Game
