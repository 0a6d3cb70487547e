#pragma once

#include <memory>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Interface/Blur/BackgroundDrawer.h"
#include "Zendrik.Scripts/Interface/Blur/BlurSettings.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

enum class BlurState { Undefined, Hidden, Showing, Shown, Hiding };

// Covers the world with a blurred picture of it. While it is shown, no widgets come up, which are short panels over the
// HUD. Screens that want a blurred background use a BlurDemand.
class BlurBackgroundService : public IDisposable {
 public:
  explicit BlurBackgroundService(IUIFeedbackContext& feedback) : _widgetsBlock(feedback) {}

  const Tools::Property<BlurState>& State() const { return _state; }

  // If there is no picture of the world yet, captures one first. Returns null if the token is cancelled.
  Awaiter<std::unique_ptr<BackgroundDrawer>> CreateDrawer(BackgroundDrawerConfiguration configuration,
                                                          float blurIntensity, bool isJustCapture,
                                                          CancellationToken token = {});

  // Does nothing if a picture is already shown.
  void ShowWithExistingBackgroundDrawer(std::unique_ptr<BackgroundDrawer> drawer, const BlurTweenData& tween);
  // Changes the colour of the picture as `tween` says, and then removes it. If the token is cancelled before, the
  // picture stays, and the result is false.
  Awaiter<bool> Hide(BlurTweenData tween = {}, CancellationToken token = {}, bool isInstant = false);

  void Dispose() override;

 private:
  void SetState(BlurState state);

  Tools::Property<BlurState> _state{BlurState::Hidden};
  WidgetsBlock _widgetsBlock;
  std::shared_ptr<FrameData> _frame;
  std::unique_ptr<BackgroundDrawer> _drawer;
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
