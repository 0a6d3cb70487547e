#include "Zendrik.Scripts/Features/Board/Tiles/TilePushMono.h"

#include <utility>

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TilePushMono> classes;

void ApplyTileData(Engine::Renderer& renderer, const SpriteParametrs& data) {
  renderer.SetEnabled(data.IsEnabled);
  if (auto* const picture = dynamic_cast<Engine::SpriteRenderer*>(&renderer)) picture->Sprite = data.IconTexture;
}

void SetupColorAnimation(DataBinding::ColorTweenBase& tween, const SpriteParametrs& sprite, bool isInit) {
  const TileAnimationPreset& preset = sprite.AnimationPreset;
  tween.Duration = preset.Duration;
  tween.Delay = preset.Delay;
  tween.EndDelay = preset.EndDelay;
  tween.Loop = preset.Loop;
  tween.Curve = preset.Curve;
  tween.PinPong = preset.PinPong;

  if (preset.FromColor == ColorType::Shifted) {
    throw Framework::NotSupportedError("ColorType.Shifted is not supported for 'From' color");
  }
  const auto colorOf = [&](ColorType type, const Color& overridden) {
    return type == ColorType::Default    ? sprite.TintColor
           : type == ColorType::Material ? tween.CurrentValue()
                                         : overridden;
  };
  const Color from = colorOf(preset.FromColor, preset.OverrideFromColor);
  const float shift = preset.ContrastShift;
  tween.From = from;
  tween.To = preset.ToColor == ColorType::Shifted ? Color{from.R * shift, from.G * shift, from.B * shift, from.A}
                                                  : colorOf(preset.ToColor, preset.OverrideToColor);
  (isInit && preset.PlayOnInit) ? tween.Play() : tween.StopAndReset();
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

void TilePushMono::ConfigureColorTweens(const TileViewState& look, bool isInit) {
  CancelShow();
  SetupColorAnimation(*ColorAnimationStoppingIcon, look.Icon, isInit);
  SetupColorAnimation(*ColorAnimationStoppingRing, look.Ring, isInit);
  SetupColorAnimation(*ColorAnimationStoppingShadow, look.Shadow, isInit);
}

void TilePushMono::PlayColorTweens(bool forward, bool immediately) const {
  for (const auto& tween : {ColorAnimationStoppingIcon, ColorAnimationStoppingRing, ColorAnimationStoppingShadow}) {
    tween->Play(forward, immediately);
  }
}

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

void TilePushMono::Init(const TileViewState& look) {
  _initialLook = &look;
  ApplyTileData(*TileIconRenderer, look.Icon);
  ApplyTileData(*TileRingRenderer, look.Ring);
  ApplyTileData(*TileShadowRenderer, look.Shadow);
  ConfigureScaleTweens(look, ScaleCurveStoppingIn, DurationInStopping);
  ConfigureColorTweens(look, true);
  ScaleAnimationPushRoot->StopAndReset();
}

void TilePushMono::PlayAnimationShow(const TileViewState& look, std::function<void()> onComplete) {
  ConfigureColorTweens(look, false);
  PlayColorTweens(false, false);
  _onShown = std::move(onComplete);
}

void TilePushMono::Update() {
  if (_onShown && ColorAnimationStoppingIcon->IsComplete() && ColorAnimationStoppingRing->IsComplete() &&
      ColorAnimationStoppingShadow->IsComplete()) {
    std::exchange(_onShown, nullptr)();
  }
}

void TilePushMono::PlayAnimationHide(const TileViewState& look, bool immediately) {
  ConfigureColorTweens(look, false);
  PlayColorTweens(true, immediately);
}

void TilePushMono::PlayAnimationPass(const TileViewState& look, bool immediately) {
  ScaleAnimationPushRoot->Play(immediately);
  PlayAnimationHide(look, immediately);
}

Framework::Awaiter<> TilePushMono::PlayAnimationStand(const TileViewState& look, Framework::CancellationToken token) {
  CancelShow();
  ConfigureScaleTweens(*_initialLook, ScaleCurveStoppingIn, DurationInStopping);
  ScaleAnimationStoppingIcon->Play();
  ScaleAnimationStoppingShadow->Play();
  // Not for its completion: a tile that goes back to its pool meanwhile would keep the board waiting for ever.
  while (!IsDestroyed() && IsActiveInScene() && ScaleAnimationStoppingIcon->IsPlaying())
    co_await Engine::NextFrame(token);
  if (IsDestroyed()) co_return;

  ApplyTileData(*TileIconRenderer, look.Icon);
  ConfigureScaleTweens(look, ScaleCurveStoppingOut, DurationOutStopping);
  PlayAnimationHide(look, false);
  ScaleAnimationStoppingIcon->Play();
  ScaleAnimationStoppingShadow->Play();
  co_await Engine::Seconds(StandActionDelay, token);
}

}  // namespace Zendrik::Game
