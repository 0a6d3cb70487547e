#include "Zendrik.Scripts/Features/Board/Tiles/TilePushMono.h"

#include <utility>

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TilePushMono> classes;

void ApplyTileData(Engine::Renderer& renderer, const SpriteParametrs& data) {
  renderer.SetEnabled(data.IsEnabled);
  auto* const picture = dynamic_cast<Engine::SpriteRenderer*>(&renderer);
  if (picture) picture->Sprite = data.IconTexture;
}

Color ColorOf(ColorType type, const SpriteParametrs& sprite, const DataBinding::ColorTweenBase& tween,
              const Color& overridden) {
  if (type == ColorType::Default) return sprite.TintColor;
  if (type == ColorType::Material) return tween.CurrentValue();
  return overridden;
}

// The second colour can be "shifted": it is the first one, made darker or brighter.
void SetTweenColors(DataBinding::ColorTweenBase& tween, const SpriteParametrs& sprite) {
  const TileAnimationPreset& preset = sprite.AnimationPreset;
  if (preset.FromColor == ColorType::Shifted) {
    throw Framework::NotSupportedError("ColorType.Shifted is not supported for 'From' color");
  }
  const Color from = ColorOf(preset.FromColor, sprite, tween, preset.OverrideFromColor);
  tween.From = from;

  if (preset.ToColor == ColorType::Shifted) {
    const float shift = preset.ContrastShift;
    tween.To = Color{from.R * shift, from.G * shift, from.B * shift, from.A};
  } else {
    tween.To = ColorOf(preset.ToColor, sprite, tween, preset.OverrideToColor);
  }
}

// `isInit` is true when the tile has just come from its pool.
void SetupColorAnimation(DataBinding::ColorTweenBase& tween, const SpriteParametrs& sprite, bool isInit) {
  const TileAnimationPreset& preset = sprite.AnimationPreset;
  tween.Duration = preset.Duration;
  tween.Delay = preset.Delay;
  tween.EndDelay = preset.EndDelay;
  tween.Loop = preset.Loop;
  tween.Curve = preset.Curve;
  tween.PinPong = preset.PinPong;
  SetTweenColors(tween, sprite);

  const bool startsByItself = isInit && preset.PlayOnInit;
  if (startsByItself) {
    tween.Play();
  } else {
    tween.StopAndReset();  // the sprite gets the first colour
  }
}

}  // namespace

void TilePushMono::DeclareFields(Framework::Fields<TilePushMono> fields) {
  using Self = TilePushMono;
  Members<&Self::ScaleCurveStoppingIn, &Self::DurationInStopping, &Self::ScaleCurveStoppingOut,
          &Self::DurationOutStopping, &Self::ModificateScaleStopping, &Self::StandActionDelay, &Self::TileIconRenderer,
          &Self::TileRingRenderer, &Self::TileShadowRenderer, &Self::ScaleAnimationStoppingIcon,
          &Self::ScaleAnimationStoppingShadow, &Self::ColorAnimationStoppingIcon, &Self::ColorAnimationStoppingRing,
          &Self::ColorAnimationStoppingShadow, &Self::ScaleAnimationPushRoot>()(fields);
}

// If the tile is still appearing, the function `onComplete` that PlayAnimationShow has got isn't called any more.
void TilePushMono::ConfigureColorTweens(const TileViewState& look, bool isInit) {
  CancelShow();
  SetupColorAnimation(*ColorAnimationStoppingIcon, look.Icon, isInit);
  SetupColorAnimation(*ColorAnimationStoppingRing, look.Ring, isInit);
  SetupColorAnimation(*ColorAnimationStoppingShadow, look.Shadow, isInit);
}

// Hides the tile's colours if `forward` is true, otherwise shows them.
void TilePushMono::PlayColorTweens(bool forward, bool immediately) const {
  for (const auto& tween : {ColorAnimationStoppingIcon, ColorAnimationStoppingRing, ColorAnimationStoppingShadow}) {
    tween->Play(forward, immediately);
  }
}

// When the player stops on the tile, its icon and shadow grow, and then shrink again. This prepares one of the two:
// `curve` goes from 0, the usual size, to 1, the largest, or back.
void TilePushMono::ConfigureScaleTweens(const TileViewState& look, const Curve& curve, float duration) const {
  const auto setUp = [&](DataBinding::Vector3TweenBase& tween, const Vector3& scale) {
    tween.From = scale;
    tween.To = scale * ModificateScaleStopping;
    tween.Curve = curve;
    tween.Duration = duration;
    tween.StopAndReset();
  };
  setUp(*ScaleAnimationStoppingIcon, look.Icon.LocalScale);
  setUp(*ScaleAnimationStoppingShadow, look.Shadow.LocalScale);
}

// Gives the tile its icon, ring and shadow. It comes from a pool, so all that an earlier use has changed is set again.
void TilePushMono::Init(const TileViewState& look) {
  _initialLook = &look;
  ApplyTileData(*TileIconRenderer, look.Icon);
  ApplyTileData(*TileRingRenderer, look.Ring);
  ApplyTileData(*TileShadowRenderer, look.Shadow);

  // When the player stops on the tile, the icon will grow (StoppingIn). When the player only walks over it, the whole
  // tile will change its size for a moment (Push). In both cases, the colours will then disappear.
  ConfigureScaleTweens(look, ScaleCurveStoppingIn, DurationInStopping);
  ConfigureColorTweens(look, /*isInit=*/true);  // isInit: if the look says so, its colours already change from now on
  ScaleAnimationPushRoot->StopAndReset();
}

// Update calls onComplete when all colours are there.
void TilePushMono::PlayAnimationShow(const TileViewState& look, std::function<void()> onComplete) {
  ConfigureColorTweens(look, /*isInit=*/false);
  PlayColorTweens(/*forward=*/false, /*immediately=*/false);  // backwards, the animations show the colours
  _onShown = std::move(onComplete);
}

// PlayAnimationShow sets `_onShown`.
void TilePushMono::Update() {
  if (!_onShown) return;
  const bool isShown = ColorAnimationStoppingIcon->IsComplete() && ColorAnimationStoppingRing->IsComplete() &&
                       ColorAnimationStoppingShadow->IsComplete();
  if (!isShown) return;

  // Clear the member first, because the callback may show the tile again with another callback.
  const std::function<void()> onShown = std::exchange(_onShown, nullptr);
  onShown();
}

void TilePushMono::PlayAnimationHide(const TileViewState& look, bool immediately) {
  ConfigureColorTweens(look, /*isInit=*/false);
  PlayColorTweens(/*forward=*/true, immediately);  // forward, the animations hide the colours
}

// Called when the player walks over the tile.
void TilePushMono::PlayAnimationPass(const TileViewState& look, bool immediately) {
  ScaleAnimationPushRoot->Play(immediately);
  PlayAnimationHide(look, immediately);
}

// The player has stopped on the tile: its icon grows, is replaced by that of `look`, and shrinks again while its
// colours disappear.
Framework::Awaiter<> TilePushMono::PlayAnimationStand(const TileViewState& look, Framework::CancellationToken token) {
  CancelShow();  // the tile may still be appearing, and nobody needs to know any more when that ends

  // The icon and its shadow grow. If the tile goes back to its pool meanwhile, the loop ends early. The rest does no
  // harm then, because Init gives the tile a new look.
  ConfigureScaleTweens(*_initialLook, ScaleCurveStoppingIn, DurationInStopping);
  PlayScaleTweens();
  while (!IsDestroyed() && IsActiveInScene() && ScaleAnimationStoppingIcon->IsPlaying())
    co_await Engine::NextFrame(token);
  if (IsDestroyed()) co_return;

  // Replace the icon, and let it shrink while its colours disappear.
  ApplyTileData(*TileIconRenderer, look.Icon);
  ConfigureScaleTweens(look, ScaleCurveStoppingOut, DurationOutStopping);
  PlayAnimationHide(look, /*immediately=*/false);
  PlayScaleTweens();
  co_await Engine::Seconds(StandActionDelay, token);  // a short pause before the tile gives its prize
}

void TilePushMono::PlayScaleTweens() const {
  ScaleAnimationStoppingIcon->Play();
  ScaleAnimationStoppingShadow->Play();
}

}  // namespace Zendrik::Game
