/*
 * Declares a panel component whose widget references are filled in through DeclareFields and must
 * be set before OnStarted binds them.
 */
#pragma once

#include <memory>
#include <vector>

#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"

namespace Zendrik::Game {

// For a panel on which testers change how scenes are drawn.
class SRPProfiler : public Engine::Component {
 public:
  void OnStarted() override;

  static void DeclareFields(Framework::Fields<SRPProfiler> fields);

 private:
  // `shown` takes no part in deducing T, so the widget alone decides the type.
  template <class T, class Set>
  void Bind(Engine::ValueWidget<T>& control, std::type_identity_t<T> shown, Set set);
  template <class T>
  void Bind(Engine::ValueWidget<T>& control, T& setting);
  template <class T>
  void BindSlider(Engine::Slider& slider, Engine::Text& label, T& setting);

  Engine::Ref<Engine::Slider> _renderScale, _shadowDistance, _maxAdditionalLightsCount, _fsrSharpness;
  Engine::Ref<Engine::Text> _textRenderScale, _textShadowDistance, _textMaxAdditionalLightsCount, _textFsrSharpness;
  Engine::Ref<Engine::Toggle> _srp, _opaque, _depth, _dynamic, _hdr, _overrideSharpness, _enclosingSphere;
  Engine::Ref<Engine::Dropdown> _msaa, _shadowCascadeCount, _syncCount, _upscalingFilter, _quality, _render;

  // Each listener has a type of its own, because it contains a lambda. A shared_ptr<void> can hold
  // them all and still runs the right destructor.
  std::vector<std::shared_ptr<void>> _listeners;
};

}  // namespace Zendrik::Game
