#pragma once

#include <optional>
#include <vector>

#include "Zendrik.Scripts/Interface/Blur/BlurBackgroundService.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"

namespace Zendrik::Game {

// Keeps the demands for the blur (BlurDemand.h). The first captures the world once and shows that frame, later ones
// share it, and it goes two frames after the last: a screen that follows another keeps its background.
class BlurController : public IDisposable {
 public:
  BlurController(BlurBackgroundService& background, IUIFeedbackContext& feedback);
  ~BlurController() override;

  bool IsActive() const { return !_demands.empty(); }
  std::size_t DemandCount() const { return _demands.size(); }
  IUIFeedbackContext& Feedback() const { return _feedback; }
  // For a scene that takes the camera while the frame is shown: it stays unseen until the frame goes.
  void KeepWorldHidden();
  // Over once the frame has gone, or somebody demands it again.
  Awaiter<> WaitUntilGone();
  // Captures the world now, for a later demand.
  Awaiter<std::unique_ptr<BackgroundDrawer>> GetNewBackgroundDrawer(float blurIntensity, bool isJustCapture,
                                                                    CancellationToken token = {});

  void Dispose() override;

 private:
  friend class BlurDemand;

  Awaiter<> ActivateBlur(BlurDemand& demand, std::unique_ptr<BackgroundDrawer> drawer);
  void DeactivateBlur(BlurDemand& demand);
  Awaiter<> ShowFrame(Ref<BlurSettingsViewDescription> settings, std::unique_ptr<BackgroundDrawer> drawer);
  Awaiter<> TryDeactivateBlur();
  Awaiter<> HideFrame();
  void RestoreCamera();

  // What is undone when the frame goes.
  struct Shown {
    BlurTweenData Tween;
    Ref<Engine::Camera> Camera;
    Engine::LayerMask MaskBefore, Mask;
  };

  BlurBackgroundService& _background;
  IUIFeedbackContext& _feedback;
  Ref<BlurSettingsViewDescription> _defaultSettings;
  std::vector<BlurDemand*> _demands;
  Awaiter<> _activation = Framework::ToAsync(), _deactivation = Framework::ToAsync();
  std::optional<Shown> _shown;
  bool _isJustCapture = false;
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
