#pragma once

#include <functional>

#include "Engine/Rendering/SpriteRenderer.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {

// What is seen of one tile: an icon, a coloured ring and a shadow. Played forward, their tweens take the colours away.
class TilePushMono : public Engine::Component {
 public:
  // When the player stops on it, the icon swells and goes back.
  Curve ScaleCurveStoppingIn = Curve::Ease(), ScaleCurveStoppingOut = Curve::Ease();
  float DurationInStopping = 0.1f, DurationOutStopping = 0.15f;
  float ModificateScaleStopping = 1.333f;
  float StandActionDelay = 0.2f;

  Ref<Engine::Renderer> TileIconRenderer, TileRingRenderer, TileShadowRenderer;
  Ref<DataBinding::Vector3TweenBase> ScaleAnimationStoppingIcon, ScaleAnimationStoppingShadow, ScaleAnimationPushRoot;
  Ref<DataBinding::ColorTweenBase> ColorAnimationStoppingIcon, ColorAnimationStoppingRing, ColorAnimationStoppingShadow;

  void Init(const TileViewState& look);
  // A show that is cut short by any of the others never completes.
  void PlayAnimationShow(const TileViewState& look, std::function<void()> onComplete = {});
  void PlayAnimationHide(const TileViewState& look, bool immediately);
  void PlayAnimationPass(const TileViewState& look, bool immediately);
  // The look's icon takes the place of the one that was shown.
  Framework::Awaiter<> PlayAnimationStand(const TileViewState& look, Framework::CancellationToken token);
  void CancelShow() { _onShown = nullptr; }

  void Update() override;

  static void DeclareFields(Framework::Fields<TilePushMono> fields);

 private:
  void ConfigureColorTweens(const TileViewState& look, bool isInit);
  void PlayColorTweens(bool forward, bool immediately) const;
  void ConfigureScaleTweens(const TileViewState& look, const Curve& curve, float duration) const;

  const TileViewState* _initialLook = nullptr;
  std::function<void()> _onShown;
};

}  // namespace Zendrik::Game
