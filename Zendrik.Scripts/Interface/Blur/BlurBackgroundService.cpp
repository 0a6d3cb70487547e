#include "Zendrik.Scripts/Interface/Blur/BlurBackgroundService.h"

#include <algorithm>
#include <cmath>

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BlurSettingsViewDescription, BlurUIComponent> classes;

Color TintAt(const BlurTweenData& tween, float seconds) {
  const float progress = tween.Duration > 0 ? std::clamp((seconds - tween.Delay) / tween.Duration, 0.0f, 1.0f) : 0;
  const float weight = tween.Curve.At(progress);
  return {std::lerp(tween.From.R, tween.To.R, weight), std::lerp(tween.From.G, tween.To.G, weight),
          std::lerp(tween.From.B, tween.To.B, weight), 1};
}

}  // namespace

Awaiter<std::unique_ptr<BackgroundDrawer>> BlurBackgroundService::CreateDrawer(
    BackgroundDrawerConfiguration configuration, float blurIntensity, bool isJustCapture, CancellationToken token) {
  if (!_frame) _frame = co_await BlurFrameBuilder::BuildFrame(blurIntensity, isJustCapture, token);
  if (!_frame || token.IsCancelled()) co_return nullptr;
  co_return std::make_unique<BackgroundDrawer>(_frame, configuration);
}

// Covers the world with a picture of it that was captured before. `drawer` contains this picture.
void BlurBackgroundService::ShowWithExistingBackgroundDrawer(std::unique_ptr<BackgroundDrawer> drawer,
                                                             const BlurTweenData& tween) {
  if (_state.Value() != BlurState::Hidden) return;  // a picture is already shown

  SetState(BlurState::Showing);  // from now on, no widgets come up over the HUD

  // If the capture was cancelled, `drawer` is null. Those who follow the state still learn that showing has begun, and
  // that it ends here.
  const bool canBeShown = drawer && !_isDisposed;
  if (!canBeShown) return SetState(BlurState::Hidden);

  _drawer = std::move(drawer);
  _drawer->SetTint(TintAt(tween, /*seconds=*/0));  // stays the same until Hide fades the picture out
  _drawer->Init();
  SetState(BlurState::Shown);
}

// Fades out the picture of the world that is the background of screens.
Awaiter<bool> BlurBackgroundService::Hide(BlurTweenData tween, CancellationToken token, bool isInstant) {
  if (_state.Value() != BlurState::Shown) co_return false;  // there is no picture
  SetState(BlurState::Hiding);

  const float duration = isInstant ? 0 : tween.Duration;
  float seconds = 0;
  while (seconds < duration && _drawer && !token.IsCancelled()) {
    _drawer->SetTint(TintAt(tween, seconds));
    co_await Engine::NextFrame();
    seconds += Engine::Time::Delta();
  }
  if (!_drawer) co_return false;  // Dispose has removed the picture

  if (token.IsCancelled()) {
    SetState(BlurState::Shown);  // the picture stays, in the colour that it has now
    co_return false;
  }
  SetState(BlurState::Hidden);  // destroys the picture
  co_return true;
}

void BlurBackgroundService::Dispose() {
  _isDisposed = true;
  SetState(BlurState::Hidden);
}

// Called by the functions that show and hide the blurred picture of the world.
void BlurBackgroundService::SetState(BlurState state) {
  if (state == BlurState::Hidden) {
    _drawer.reset();        // it has drawn the picture over the world until now
    _frame.reset();         // the picture itself; CreateDrawer captures a new one when it is needed again
    _widgetsBlock.Lower();  // lets widgets, which are short panels over the HUD, come up again
  } else {
    _widgetsBlock.Raise();  // keeps widgets from coming up, if an earlier state hasn't done so already
  }
  _state.SetValue(state);
}

}  // namespace Zendrik::Game
