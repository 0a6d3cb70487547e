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
  co_return !withdrawn.IsCancelled();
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
// shown. `drawer` shows a picture that was captured earlier; if it is null, a new one is captured.
Awaiter<> BlurController::ActivateBlur(BlurDemand& demand, std::unique_ptr<BackgroundDrawer> drawer) {
  if (!demand.BlurSettingsData) demand.BlurSettingsData = _defaultSettings;
  _demands.push_back(&demand);

  // All screens share one picture. So only the first screen needs a new one, unless the last picture is still there.
  const bool isFirstScreen = _demands.size() == 1;
  if (isFirstScreen && !CanKeepPicture()) {
    _isJustCapture = demand.IsJustCapture;  // if true, the picture isn't blurred
    _activation = ShowFrame(demand.BlurSettingsData, std::move(drawer));
  }

  // The first screen has only the blurred picture behind it, which is a good background. A further screen has the first
  // one behind it, and has to show a background of its own (IsBackgroundActive). If the picture isn't blurred, the
  // first screen has to do this too.
  const bool isBlurred = !_isJustCapture && !demand.IsJustCapture;
  const bool isPictureEnough = isFirstScreen && isBlurred;
  demand.IsBackgroundActive.SetValue(!isPictureEnough);
  return _activation;  // ends when the picture is shown
}

// Returns true if the picture of an earlier demand is still shown, or is about to be shown.
bool BlurController::CanKeepPicture() const {
  const bool isBeingShown = !_activation.IsCompleted();
  const bool isBeingHidden = !_deactivation.IsCompleted();
  return isBeingShown || (_shown && !isBeingHidden);
}

// Captures a picture of the world, unless `drawer` has one already, and shows it. From then on, the camera draws only
// the few layers that the settings name, for the picture covers everything else.
Awaiter<> BlurController::ShowFrame(Ref<BlurSettingsViewDescription> settings,
                                    std::unique_ptr<BackgroundDrawer> drawer) {
  // Read the settings now, for they may be destroyed during a wait. `tween` says which colour the picture has, and how
  // this colour changes when the picture disappears.
  const bool isBlurred = !_isJustCapture;  // some screens want to show the game as it is
  const BlurTweenData tween = isBlurred ? settings->BlurTweenData : settings->ClearTweenData;
  const Engine::LayerMask layersOverPicture = settings->CullingMask;
  const float intensity = settings->BlurIntensity;

  // A previous picture may still be disappearing. A new one can only be shown after that.
  co_await Awaiter<>(_deactivation);
  if (!drawer) drawer = co_await GetNewBackgroundDrawer(intensity, /*isJustCapture=*/!isBlurred);
  if (_isDisposed) co_return;

  _background.ShowWithExistingBackgroundDrawer(std::move(drawer), tween);

  // Remember what HideFrame needs to remove the picture, and RestoreCamera to let the camera draw the world again.
  Engine::Camera* const camera = Engine::Camera::Main();
  Shown shown{.Tween = tween, .Camera = camera, .LayersBefore = {}, .LayersOverPicture = layersOverPicture};
  if (camera) shown.LayersBefore = std::exchange(camera->CullingMask, layersOverPicture);
  _shown = std::move(shown);
}

// Called after a new scene has set up the camera. If the blurred picture is shown, the new scene must stay hidden
// behind it. So this lets the camera draw only the few layers that are seen over the picture.
void BlurController::KeepWorldHidden() {
  if (!_shown || !_shown->Camera) return;
  Engine::Camera& camera = *_shown->Camera;
  const bool isHidden = camera.CullingMask.Bits == _shown->LayersOverPicture.Bits;
  if (isHidden) return;

  // The scene has told the camera which layers to draw. RestoreCamera needs them when the picture is removed.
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

  // The first of the other screens has only the picture behind it now. If the picture is blurred, this screen doesn't
  // have to show a background of its own (IsBackgroundActive).
  const bool isPictureBlurred = !_isJustCapture;
  _demands.front()->IsBackgroundActive.SetValue(!isPictureBlurred);
}

// Removes the background, unless another screen demands it within two frames. So the background doesn't flicker when
// one screen follows another.
Awaiter<> BlurController::TryDeactivateBlur() {
  // The picture can't be removed before it is shown. So if it is still being captured, wait until that has ended.
  // Waiting for `_activation` itself would also throw its error here if the capture fails.
  if (!_activation.IsCompleted()) co_await Framework::CancellableWait(_activation.Waiters());

  // AfterLateUpdate comes at the end of a frame, when all objects have had the chance to demand the background.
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
