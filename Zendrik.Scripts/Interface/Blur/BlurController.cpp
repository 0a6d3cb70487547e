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

Awaiter<bool> BlurDemand::DemandBlur(std::unique_ptr<BackgroundDrawer> existingDrawer) {
  if (!_activation) {
    if (_controller._isDisposed) co_return false;
    _activation = _controller.ActivateBlur(*this, std::move(existingDrawer));
  }
  const CancellationToken withdrawn = _withdrawal.Token();
  try {
    co_await OrCancelled(*_activation, withdrawn);
  } catch (...) {
    if (withdrawn.IsCancelled()) co_return false;
    WithdrawBlur();
    throw;
  }
  co_return !withdrawn.IsCancelled();
}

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

Awaiter<> BlurController::ActivateBlur(BlurDemand& demand, std::unique_ptr<BackgroundDrawer> drawer) {
  if (!demand.BlurSettingsData) demand.BlurSettingsData = _defaultSettings;
  _demands.push_back(&demand);
  if (_demands.size() > 1) {
    demand.IsBackgroundActive.SetValue(true);
    // Until the frame is captured, nobody may take the camera.
    return _activation;
  }
  // A frame that is on its way, or still there, is taken over as it is.
  if (_activation.IsCompleted() && (!_shown || !_deactivation.IsCompleted())) {
    _isJustCapture = demand.IsJustCapture;
    _activation = ShowFrame(demand.BlurSettingsData, std::move(drawer));
  }
  demand.IsBackgroundActive.SetValue(_isJustCapture || demand.IsJustCapture);
  return _activation;
}

Awaiter<> BlurController::ShowFrame(Ref<BlurSettingsViewDescription> settings,
                                    std::unique_ptr<BackgroundDrawer> drawer) {
  Shown shown{_isJustCapture ? settings->ClearTweenData : settings->BlurTweenData, {}, {}, settings->CullingMask};
  const float intensity = settings->BlurIntensity;
  co_await Awaiter<>(_deactivation);
  if (!drawer) drawer = co_await GetNewBackgroundDrawer(intensity, _isJustCapture);
  if (_isDisposed) co_return;
  _background.ShowWithExistingBackgroundDrawer(std::move(drawer), shown.Tween);
  if (Engine::Camera* const camera = Engine::Camera::Main()) {
    shown.Camera = camera;
    shown.MaskBefore = std::exchange(camera->CullingMask, shown.Mask);
  }
  _shown = std::move(shown);
}

void BlurController::KeepWorldHidden() {
  if (!_shown || !_shown->Camera || _shown->Camera->CullingMask.Bits == _shown->Mask.Bits) return;
  _shown->MaskBefore = std::exchange(_shown->Camera->CullingMask, _shown->Mask);
}

Awaiter<> BlurController::WaitUntilGone() {
  while (_shown && _demands.empty()) co_await Engine::NextFrame();
}

void BlurController::DeactivateBlur(BlurDemand& demand) {
  std::erase(_demands, &demand);
  if (!_demands.empty()) return _demands.front()->IsBackgroundActive.SetValue(_isJustCapture);
  if (!_isDisposed) Forget(TryDeactivateBlur());
}

Awaiter<> BlurController::TryDeactivateBlur() {
  if (!_activation.IsCompleted()) co_await Framework::CancellableWait(_activation.Waiters());
  for (int frame = 0; frame < 2; ++frame) {
    co_await Engine::NextFrame();
    co_await Engine::AfterLateUpdate();
  }
  if (_demands.empty() && _shown && _deactivation.IsCompleted()) _deactivation = HideFrame();
}

Awaiter<> BlurController::HideFrame() {
  co_await _background.Hide(_shown->Tween);
  RestoreCamera();
}

// A mask that a game state has set in the meantime stays.
void BlurController::RestoreCamera() {
  if (_shown && _shown->Camera && _shown->Camera->CullingMask.Bits == _shown->Mask.Bits) {
    _shown->Camera->CullingMask = _shown->MaskBefore;
  }
  _shown.reset();
}

void BlurController::Dispose() {
  _isDisposed = true;
  while (!_demands.empty()) _demands.back()->WithdrawBlur();
  if (_shown) Forget(_background.Hide({}, {}, true));
  RestoreCamera();
}

}  // namespace Zendrik::Game
