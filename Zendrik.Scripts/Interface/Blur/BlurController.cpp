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

// Waits until the blurred game is shown as the background, and returns true. Returns false if WithdrawBlur is called
// before. If `existingDrawer` is null, a new picture of the game is captured.
Awaiter<bool> BlurDemand::DemandBlur(std::unique_ptr<BackgroundDrawer> existingDrawer) {
  // `_activation` ends when the background is shown. An earlier call may have set it already.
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

void BlurDemand::WithdrawBlur() {
  if (!_activation) return;
  _activation.reset();
  _controller.DeactivateBlur(*this);
  std::exchange(_withdrawal, {}).Cancel();  // if DemandBlur is still waiting, it returns false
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

// Called when a screen asks for a blurred picture of the world as its background. `drawer` has a picture that was
// captured earlier, or is null.
Awaiter<> BlurController::ActivateBlur(BlurDemand& demand, std::unique_ptr<BackgroundDrawer> drawer) {
  if (!demand.BlurSettingsData) demand.BlurSettingsData = _defaultSettings;
  _demands.push_back(&demand);

  // All open screens share one picture of the world. The first screen lets it be captured, unless the picture of an
  // earlier screen is still shown.
  const bool isFirstScreen = _demands.size() == 1;
  if (isFirstScreen && !CanKeepPicture()) {
    _isJustCapture = demand.IsJustCapture;  // if true, the picture isn't blurred
    _activation = ShowFrame(demand.BlurSettingsData, std::move(drawer));
  }

  // The object "Background" of a view darkens what lies behind the screen. It is left out if the screen lies directly
  // over the blurred picture, unless this screen wants no blur (IsJustCapture).
  const bool isPictureBlurred = !_isJustCapture;
  demand.IsBackgroundActive.SetValue(demand.IsJustCapture || !isFirstScreen || !isPictureBlurred);
  return _activation;  // ends when the picture is shown
}

bool BlurController::CanKeepPicture() const {
  const bool isBeingShown = !_activation.IsCompleted();
  const bool isBeingHidden = !_deactivation.IsCompleted();
  return isBeingShown || (_shown && !isBeingHidden);
}

// Shows a picture of the world as the background of screens. If `drawer` isn't null, it has a picture that was captured
// earlier. Otherwise, the world is captured now.
Awaiter<> BlurController::ShowFrame(Ref<BlurSettingsViewDescription> settings,
                                    std::unique_ptr<BackgroundDrawer> drawer) {
  // Read the settings now, for they may be destroyed while this function waits.
  const bool isBlurred = !_isJustCapture;  // some screens want to show the game as it is
  // The tint of the picture, and how HideFrame will fade it out in the end.
  const BlurTweenData tween = isBlurred ? settings->BlurTweenData : settings->ClearTweenData;
  const Engine::LayerMask layersOverPicture = settings->CullingMask;
  const float intensity = settings->BlurIntensity;

  co_await Awaiter<>(_deactivation);  // ends when the previous picture has disappeared
  if (!drawer) drawer = co_await GetNewBackgroundDrawer(intensity, /*isJustCapture=*/!isBlurred);
  if (_isDisposed) co_return;

  _background.ShowWithExistingBackgroundDrawer(std::move(drawer), tween);
  HideWorld(tween, layersOverPicture);  // doesn't use the tween, but keeps it for HideFrame
}

// The blurred picture covers the world, so the camera only has to draw the few layers over the picture.
void BlurController::HideWorld(const BlurTweenData& tween, Engine::LayerMask layersOverPicture) {
  Engine::Camera* const camera = Engine::Camera::Main();
  Shown shown{.Tween = tween, .Camera = camera, .LayersBefore = {}, .LayersOverPicture = layersOverPicture};
  if (camera) shown.LayersBefore = std::exchange(camera->CullingMask, layersOverPicture);
  _shown = std::move(shown);  // for RestoreCamera
}

// The picture covers the world, so the camera only has to draw the few layers over the picture.
void BlurController::KeepWorldHidden() {
  if (!_shown || !_shown->Camera) return;
  Engine::Camera& camera = *_shown->Camera;
  const bool isHidden = camera.CullingMask.Bits == _shown->LayersOverPicture.Bits;
  if (isHidden) return;

  // Another scene was activated, and has chosen what the camera draws. RestoreCamera returns to these layers.
  _shown->LayersBefore = std::exchange(camera.CullingMask, _shown->LayersOverPicture);
}

Awaiter<> BlurController::WaitUntilGone() {
  while (_shown && _demands.empty()) co_await Engine::NextFrame();
}

// Called when a screen doesn't need the blurred picture of the game any more, which all open screens share.
void BlurController::DeactivateBlur(BlurDemand& demand) {
  std::erase(_demands, &demand);
  if (_demands.empty()) {
    if (!_isDisposed) Forget(TryDeactivateBlur());
    return;
  }

  // The lowest screen that is still open now lies directly over the picture. The object "Background" of its view would
  // darken the picture, which isn't needed if the picture is blurred.
  const bool isPictureBlurred = !_isJustCapture;  // some screens ask for a picture without blur
  _demands.front()->IsBackgroundActive.SetValue(!isPictureBlurred);
}

Awaiter<> BlurController::TryDeactivateBlur() {
  // If the picture is still being captured, wait. Unlike a plain co_await, this throws no error if the capture fails.
  if (!_activation.IsCompleted()) co_await Framework::CancellableWait(_activation.Waiters());

  // Give other screens two frames to demand the background, so that it doesn't flicker when one screen follows another.
  for (int frame = 0; frame < 2; ++frame) {
    co_await Engine::NextFrame();
    co_await Engine::AfterLateUpdate();
  }
  const bool isBeingHidden = !_deactivation.IsCompleted();
  if (_demands.empty() && _shown && !isBeingHidden) _deactivation = HideFrame();
}

Awaiter<> BlurController::HideFrame() {
  co_await _background.Hide(_shown->Tween);
  RestoreCamera();
}

// Lets the camera draw the world again. If a game state has chosen other layers for the camera meanwhile, these stay.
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
