#pragma once

#include <optional>
#include <vector>

#include "Zendrik.Scripts/Interface/Blur/BlurBackgroundService.h"
#include "Zendrik.Scripts/Interface/Blur/BlurDemand.h"

namespace Zendrik::Game {

// Shows the blurred game for as long as somebody wants it as a background (see BlurDemand.h). The first demand captures
// a picture of the world, and all others share it. The picture stays for at least two frames after the last demand has
// ended. So the background stays if one screen follows another.
class BlurController : public IDisposable {
 public:
  BlurController(BlurBackgroundService& background, IUIFeedbackContext& feedback);
  ~BlurController() override;

  bool IsActive() const { return !_demands.empty(); }
  std::size_t DemandCount() const { return _demands.size(); }
  IUIFeedbackContext& Feedback() const { return _feedback; }
  // Call this if another scene was activated while the blurred picture covers the world, because this changes what the
  // camera draws.
  void KeepWorldHidden();
  // Also ends if a screen needs the blurred picture again.
  Awaiter<> WaitUntilGone();
  // Captures the world now for a later DemandBlur, unless there is a picture already.
  Awaiter<std::unique_ptr<BackgroundDrawer>> GetNewBackgroundDrawer(float blurIntensity, bool isJustCapture,
                                                                    CancellationToken token = {});

  void Dispose() override;

 private:
  friend class BlurDemand;

  Awaiter<> ActivateBlur(BlurDemand& demand, std::unique_ptr<BackgroundDrawer> drawer);
  bool CanKeepPicture() const;
  void DeactivateBlur(BlurDemand& demand);
  Awaiter<> ShowFrame(Ref<BlurSettingsViewDescription> settings, std::unique_ptr<BackgroundDrawer> drawer);
  void HideWorld(const BlurTweenData& tween, Engine::LayerMask layersOverPicture);
  Awaiter<> TryDeactivateBlur();
  Awaiter<> HideFrame();
  void RestoreCamera();

  // What is needed to remove the picture again.
  struct Shown {
    BlurTweenData Tween;
    Ref<Engine::Camera> Camera;
    Engine::LayerMask LayersBefore, LayersOverPicture;
  };

  BlurBackgroundService& _background;
  IUIFeedbackContext& _feedback;
  Ref<BlurSettingsViewDescription> _defaultSettings;
  std::vector<BlurDemand*> _demands;  // of all screens that want the background now, the first one at the beginning
  // _activation ends when the picture is shown, and _deactivation when it is removed.
  Awaiter<> _activation = Framework::ToAsync(), _deactivation = Framework::ToAsync();
  std::optional<Shown> _shown;
  bool _isJustCapture = false;  // true if the picture isn't blurred
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
