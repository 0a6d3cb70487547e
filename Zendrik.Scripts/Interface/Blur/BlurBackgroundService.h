#pragma once

#include <memory>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Interface/Blur/BackgroundDrawer.h"
#include "Zendrik.Scripts/Interface/Blur/BlurSettings.h"
#include "Zendrik.Scripts/Interface/Screens/WidgetsBlock.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

enum class BlurState { Undefined, Hidden, Showing, Shown, Hiding };

// Shows one frozen frame in place of the world, and holds the widgets of the HUD back meanwhile. Whoever wants it asks
// the BlurController.
class BlurBackgroundService : public IDisposable {
 public:
  explicit BlurBackgroundService(IUIFeedbackContext& feedback) : _block(feedback) {}

  const Tools::Property<BlurState>& State() const { return _state; }

  // Of the frame that is kept, else of a new one; null when it was called off.
  Awaiter<std::unique_ptr<BackgroundDrawer>> CreateDrawer(BackgroundDrawerConfiguration configuration,
                                                          float blurIntensity, bool isJustCapture,
                                                          CancellationToken token = {});

  // Does nothing unless the state is Hidden.
  void ShowWithExistingBackgroundDrawer(std::unique_ptr<BackgroundDrawer> drawer, const BlurTweenData& tween);
  // Whether the frame was taken away: not unless the state is Shown, nor when it is called off, which leaves it shown.
  Awaiter<bool> Hide(BlurTweenData tween = {}, CancellationToken token = {}, bool isInstant = false);

  void Dispose() override;

 private:
  void SetState(BlurState state);

  Tools::Property<BlurState> _state{BlurState::Hidden};
  WidgetsBlock _block;
  std::shared_ptr<FrameData> _frame;
  std::unique_ptr<BackgroundDrawer> _drawer;
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
