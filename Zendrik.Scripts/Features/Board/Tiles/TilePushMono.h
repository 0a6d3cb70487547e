#pragma once

#include <functional>

#include "Engine/Rendering/SpriteRenderer.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {

// The visible parts of a tile: an icon, a coloured ring and a shadow. Each part has an animation that hides it. Played
// backwards, the same animation shows the part.
class TilePushMono : public Engine::Component {
 public:
  // When the player stops on the tile, the icon and the shadow grow (In), and then shrink again (Out).
  Curve ScaleCurveStoppingIn = Curve::Ease(), ScaleCurveStoppingOut = Curve::Ease();
  float DurationInStopping = 0.1f, DurationOutStopping = 0.15f;  // in seconds
  float ModificateScaleStopping = 1.333f;                        // by which factor they grow
  float StandActionDelay = 0.2f;                                 // seconds to wait before the game goes on

  Ref<Engine::Renderer> TileIconRenderer, TileRingRenderer, TileShadowRenderer;
  Ref<DataBinding::Vector3TweenBase> ScaleAnimationStoppingIcon, ScaleAnimationStoppingShadow, ScaleAnimationPushRoot;
  Ref<DataBinding::ColorTweenBase> ColorAnimationStoppingIcon, ColorAnimationStoppingRing, ColorAnimationStoppingShadow;

  void Init(const TileViewState& look);
  // If another animation of the tile is started before the tile has appeared, onComplete is never called.
  void PlayAnimationShow(const TileViewState& look, std::function<void()> onComplete = {});
  void PlayAnimationHide(const TileViewState& look, bool immediately);
  // Called when the player walks over the tile: the tile changes its size for a moment, and loses its colours.
  void PlayAnimationPass(const TileViewState& look, bool immediately);
  // Called when the player stops on the tile.
  Framework::Awaiter<> PlayAnimationStand(const TileViewState& look, Framework::CancellationToken token);
  void CancelShow() { _onShown = nullptr; }

  void Update() override;

  static void DeclareFields(Framework::Fields<TilePushMono> fields);

 private:
  void ConfigureColorTweens(const TileViewState& look, bool isInit);
  void PlayColorTweens(bool forward, bool immediately) const;
  void ConfigureScaleTweens(const TileViewState& look, const Curve& curve, float duration) const;
  void PlayScaleTweens() const;

  const TileViewState* _initialLook = nullptr;
  std::function<void()> _onShown;
};

}  // namespace Zendrik::Game
