#include "Zendrik.Scripts/Interface/Blur/BlurController.h"

#include "Engine/Content/Assets.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"

namespace Zendrik::Game {

BlurDemand::~BlurDemand() {
  if (_activation) _controller.DeactivateBlur(*this);
}

Awaiter<bool> BlurDemand::DemandBlur() {
  return DemandBlur(nullptr);
}

// Waits until the blurred background is shown, and returns true. Returns false if WithdrawBlur is called before.
// `existingDrawer` shows a picture of the game that was captured earlier. If it is null, a new one is captured.
Awaiter<bool> BlurDemand::DemandBlur(std::unique_ptr<BackgroundDrawer> existingDrawer) {
  // Ask the BlurController for the background, unless an earlier call has already done so. `_activation` ends when the
  // background is shown.
  if (!_activation) {
    if (_controller._isDisposed) co_return false;
    _activation = _controller.ActivateBlur(*this, std::move(existingDrawer));
  }

  const CancellationToken withdrawn = _withdrawal.Token();  // cancelled by WithdrawBlur
  try {
    co_await OrCancelled(*_activation, withdrawn);
  } catch (...) {
    // WithdrawBlur ends the wait by an error. Any other error means that the game can't be blurred.
    if (withdrawn.IsCancelled()) co_return false;
    WithdrawBlur();  // so that the next call of DemandBlur tries again
    throw;
  }
  const bool isStillWanted = !withdrawn.IsCancelled();  // WithdrawBlur may be called just when the wait has ended
  co_return isStillWanted;
}

// Called when the screen doesn't need the blurred background any more. If DemandBlur is still waiting for the
// background, it returns false.
void BlurDemand::WithdrawBlur() {
  if (!_activation) return;
  _activation.reset();
  _controller.DeactivateBlur(*this);
  std::exchange(_withdrawal, {}).Cancel();
}

BlurController::BlurController(BlurBackgroundService& background, IUIFeedbackContext& feedback)
    : _background(background),
      _feedback(feedback),
      _defaultSettings(dynamic_cast<BlurSettingsViewDescription*>(
          Engine::Assets::Current().LoadForGood(ViewDescriptionManager::GetKey(
              typeid(BlurSettingsViewDescription), BlurSettingsIds::DEFAULT_BLUR_SETTINGS_ID)))) {}

BlurController::~BlurController() {
  for (BlurDemand* demand : _demands) demand->_activation.reset();
  RestoreCamera();
}

Awaiter<std::unique_ptr<BackgroundDrawer>> BlurController::GetNewBackgroundDrawer(float blurIntensity,
                                                                                  bool isJustCapture,
                                                                                  CancellationToken token) {
  return _background.CreateDrawer({}, blurIntensity, isJustCapture, std::move(token));
}

// Called when a screen demands the blurred background, which is a picture of the world. Waits until the picture is
// shown. `drawer` has a picture that was captured earlier. If `drawer` is null, a new picture is captured.
Awaiter<> BlurController::ActivateBlur(BlurDemand& demand, std::unique_ptr<BackgroundDrawer> drawer) {
  if (!demand.BlurSettingsData) demand.BlurSettingsData = _defaultSettings;
  _demands.push_back(&demand);

  // All open screens share one picture. So only the first one lets the world be captured, and not even that one if the
  // picture of an earlier screen is still shown.
  const bool isFirstScreen = _demands.size() == 1;
  if (isFirstScreen && !CanKeepPicture()) {
    _isJustCapture = demand.IsJustCapture;  // if true, the picture isn't blurred
    _activation = ShowFrame(demand.BlurSettingsData, std::move(drawer));
  }

  // Tell the screen whether to show a background of its own. It needs one if it lies over another screen, or if the
  // picture behind it isn't blurred. `_isJustCapture` is about the picture that is shown now, which an earlier screen
  // may have demanded.
  const bool isPictureBlurred = !_isJustCapture && !demand.IsJustCapture;
  demand.IsBackgroundActive.SetValue(!isFirstScreen || !isPictureBlurred);
  return _activation;  // ends when the picture is shown
}

// Returns true if the picture of an earlier demand is still shown, or is about to be shown.
bool BlurController::CanKeepPicture() const {
  const bool isBeingShown = !_activation.IsCompleted();
  const bool isBeingHidden = !_deactivation.IsCompleted();
  return isBeingShown || (_shown && !isBeingHidden);
}

// Captures a picture of the world, unless `drawer` has one already, and shows it as the background of screens. The
// settings say how it looks.
Awaiter<> BlurController::ShowFrame(Ref<BlurSettingsViewDescription> settings,
                                    std::unique_ptr<BackgroundDrawer> drawer) {
  // Read the settings now, for they may be destroyed while this function waits.
  const bool isBlurred = !_isJustCapture;  // some screens want to show the game as it is
  const BlurTweenData tween = isBlurred ? settings->BlurTweenData : settings->ClearTweenData;  // tints the picture
  const Engine::LayerMask layersOverPicture = settings->CullingMask;
  const float intensity = settings->BlurIntensity;

  co_await Awaiter<>(_deactivation);  // ends when the previous picture has disappeared
  if (!drawer) drawer = co_await GetNewBackgroundDrawer(intensity, /*isJustCapture=*/!isBlurred);
  if (_isDisposed) co_return;

  _background.ShowWithExistingBackgroundDrawer(std::move(drawer), tween);
  HideWorld(tween, layersOverPicture);
}

// Called when the blurred picture covers the world. So the camera doesn't have to draw the world any more, but only the
// few layers over the picture. `_shown` stores what HideFrame and RestoreCamera need to undo this.
void BlurController::HideWorld(const BlurTweenData& tween, Engine::LayerMask layersOverPicture) {
  Engine::Camera* const camera = Engine::Camera::Main();
  Shown shown{.Tween = tween, .Camera = camera, .LayersBefore = {}, .LayersOverPicture = layersOverPicture};
  if (camera) shown.LayersBefore = std::exchange(camera->CullingMask, layersOverPicture);
  _shown = std::move(shown);
}

// Called after another scene was activated, which has changed what the camera draws. If the blurred picture is shown,
// the camera must go on drawing only the few layers over the picture.
void BlurController::KeepWorldHidden() {
  if (!_shown || !_shown->Camera) return;
  Engine::Camera& camera = *_shown->Camera;
  const bool isHidden = camera.CullingMask.Bits == _shown->LayersOverPicture.Bits;
  if (isHidden) return;

  // From now on, the camera draws only the layers over the picture. Remember the layers that the scene has chosen,
  // because RestoreCamera switches them on again when the picture is removed.
  _shown->LayersBefore = std::exchange(camera.CullingMask, _shown->LayersOverPicture);
}

Awaiter<> BlurController::WaitUntilGone() {
  while (_shown && _demands.empty()) co_await Engine::NextFrame();
}

// Called when a screen doesn't need the blurred background any more. Removes the background if no other screen needs
// it.
void BlurController::DeactivateBlur(BlurDemand& demand) {
  std::erase(_demands, &demand);
  if (_demands.empty()) {
    if (!_isDisposed) Forget(TryDeactivateBlur());
    return;
  }

  // Other screens are still open. The lowest of them now lies directly over the picture, and has it as its background.
  // So it shows a background of its own (IsBackgroundActive) only if the picture isn't blurred.
  const bool isPictureBlurred = !_isJustCapture;
  _demands.front()->IsBackgroundActive.SetValue(!isPictureBlurred);
}

// Removes the background, unless another screen demands it within two frames. So the background doesn't flicker when
// one screen follows another.
Awaiter<> BlurController::TryDeactivateBlur() {
  // If the picture is still being captured, wait until it is shown, or until the capture has failed. CancellableWait
  // doesn't throw the error of the capture.
  if (!_activation.IsCompleted()) co_await Framework::CancellableWait(_activation.Waiters());

  // Give other screens two frames to demand the background. AfterLateUpdate comes at the end of a frame, when all
  // objects have been updated.
  for (int frame = 0; frame < 2; ++frame) {
    co_await Engine::NextFrame();
    co_await Engine::AfterLateUpdate();
  }
  const bool isBeingHidden = !_deactivation.IsCompleted();
  if (_demands.empty() && _shown && !isBeingHidden) _deactivation = HideFrame();
}

// Lets the blurred picture disappear slowly, and then lets the camera draw the world again.
Awaiter<> BlurController::HideFrame() {
  co_await _background.Hide(_shown->Tween);
  RestoreCamera();
}

// Called when the blurred picture was removed. Lets the camera draw the same layers again as before the picture was
// shown. If a game state has chosen other layers for the camera meanwhile, these stay.
void BlurController::RestoreCamera() {
  if (_shown && _shown->Camera) {
    Engine::Camera& camera = *_shown->Camera;
    const bool isUnchanged = camera.CullingMask.Bits == _shown->LayersOverPicture.Bits;
    if (isUnchanged) camera.CullingMask = _shown->LayersBefore;
  }
  _shown.reset();
}

void BlurController::Dispose() {
  _isDisposed = true;
  while (!_demands.empty()) _demands.back()->WithdrawBlur();
  if (_shown) Forget(_background.Hide({}, {}, /*isInstant=*/true));
  RestoreCamera();
}

}  // namespace Zendrik::Game
