#pragma once

#include <memory>
#include <optional>

#include "Engine/Objects/Entity.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

class BackgroundDrawer;
class BlurController;
struct BlurSettingsViewDescription;

// Asks for the blurred game as a background. All blurred screens derive from this class. Other classes can have a
// BlurDemand as a member. The background stays until each BlurDemand has withdrawn its demand or is destroyed. Calling
// DemandBlur twice is the same as calling it once.
class BlurDemand : public virtual Service {
 public:
  explicit BlurDemand(BlurController& controller) : _controller(controller) {}
  ~BlurDemand() override;

  // BlurSettingsData and IsJustCapture say how the background looks. Only the settings of the first screen that demands
  // the background are used, because all later ones share this background. Without settings, the default ones are used.
  Engine::Ref<BlurSettingsViewDescription> BlurSettingsData;
  bool IsJustCapture = false;  // if true, the game stands still in the background, but isn't blurred
  // True if the screen has to show a background of its own, because it lies over another screen, or because the game
  // isn't blurred.
  Tools::Property<bool> IsBackgroundActive;

  // Waits until the background is shown, and returns true. If WithdrawBlur is called meanwhile, returns false at once.
  Awaiter<bool> DemandBlur();
  // Waits like the function above, but uses a picture that GetNewBackgroundDrawer of the BlurController has captured
  // earlier.
  Awaiter<bool> DemandBlur(std::unique_ptr<BackgroundDrawer> existingDrawer);
  void WithdrawBlur();
  bool IsDemandingBlur() const { return _activation.has_value(); }

 private:
  friend class BlurController;

  BlurController& _controller;
  std::optional<Awaiter<>> _activation;
  Framework::CancellationSource _withdrawal;
};
using IDemandBlur = BlurDemand;

}  // namespace Zendrik::Game
