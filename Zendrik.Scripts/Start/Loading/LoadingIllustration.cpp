// Moves the parts of the picture on the loading screen. An animation clip changes the fields _zoom and _progress.

#include <algorithm>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Objects/Object.h"
#include "Engine/Splines/Spline.h"

namespace Zendrik::Game {

// A part of the picture, such as the hills in the background.
struct ParallaxLayer {
  Engine::Ref<Engine::Object> TargetTransform;
  float ParallaxFactor = 1;  // how much the layer takes part in the zoom, from 0 for not at all to 1
  Engine::Vector3 InitialPosition;

  static constexpr Framework::Members<&ParallaxLayer::TargetTransform, &ParallaxLayer::ParallaxFactor> DeclareFields{};
};

// Zooms towards a point of the picture. Near layers grow more than distant ones, so that the picture looks deep.
class UILoadingScreenAnimationMono final : public Engine::Component {
 public:
  void OnCreated() override { _initialZoom = _zoom; }
  void OnStarted() override {
    // The layers only have their final places after the layout has been calculated.
    Engine::Canvas::UpdateAll();
    for (ParallaxLayer& layer : _layers) layer.InitialPosition = layer.TargetTransform->Local().Position;
  }
  void LateUpdate() override { Apply(); }
  void OnDisabled() override {
    _zoom = _initialZoom;
    if (_root && _focusPoint) Apply();
  }

  static void DeclareFields(Framework::Fields<UILoadingScreenAnimationMono> fields) {
    using Self = UILoadingScreenAnimationMono;
    Framework::Members<&Self::_focusPoint, &Self::_root, &Self::_layers, &Self::_zoom>()(fields);
  }

 private:
  // Called in each frame, while a clip changes _zoom and moves _focusPoint.
  void Apply() {
    _root->SetLocalScale({_zoom, _zoom, _zoom});
    for (const ParallaxLayer& layer : _layers) {
      if (!layer.TargetTransform) continue;
      // All layers shift the other way than the focus point, and near ones further than distant ones.
      const Engine::Vector3 shift = _focusPoint->Local().Position * layer.ParallaxFactor;
      layer.TargetTransform->SetLocalPosition(layer.InitialPosition - shift);
      const float scale = ScaleOf(layer);
      layer.TargetTransform->SetLocalScale({scale, scale, scale});
    }
  }

  // A near layer, with the factor 1, grows with the picture, so its own scale is 1. A layer with the factor 0 keeps its
  // size on the screen: if the picture is twice as large, the layer's own scale is 0.5.
  float ScaleOf(const ParallaxLayer& layer) const {
    const float scaleAgainstZoom = 1 / _zoom;
    const float factor = std::clamp(layer.ParallaxFactor, 0.0f, 1.0f);
    return scaleAgainstZoom + (1 - scaleAgainstZoom) * factor;
  }

  Engine::Ref<Engine::Object> _focusPoint, _root;
  std::vector<ParallaxLayer> _layers;
  float _zoom = 1, _initialZoom = 1;
};

// `_progress` is 0 at the beginning of the curve, and 1 at its end.
class UILoadingScreenAnimationMoveBySplineMono final : public Engine::Component {
 public:
  void Update() override { _targetTransform->SetLocalPosition(_spline->Splines.at(0).Position(_progress)); }

  static void DeclareFields(Framework::Fields<UILoadingScreenAnimationMoveBySplineMono> fields) {
    using Self = UILoadingScreenAnimationMoveBySplineMono;
    Framework::Members<&Self::_spline, &Self::_targetTransform, &Self::_progress>()(fields);
  }

 private:
  Engine::Ref<Engine::SplineContainer> _spline;
  Engine::Ref<Engine::Object> _targetTransform;
  float _progress = 0;
};

const Engine::Register<UILoadingScreenAnimationMono, UILoadingScreenAnimationMoveBySplineMono> classes;

}  // namespace Zendrik::Game
