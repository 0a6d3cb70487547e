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

// Asks for the blurred game as a background. Screens derive from this class, and other classes have it as a member. The
// background stays until each BlurDemand has withdrawn its demand or is destroyed.
class BlurDemand : public virtual Service {
 public:
  explicit BlurDemand(BlurController& controller) : _controller(controller) {}
  ~BlurDemand() override;

  // All screens share one background, so only the settings of the first one count. Null stands for the default
  // settings.
  Engine::Ref<BlurSettingsViewDescription> BlurSettingsData;
  bool IsJustCapture = false;  // if true, the game stands still in the background, but isn't blurred
  // True if the screen has to show a background of its own, because it lies over another screen, or because the game
  // isn't blurred.
  Tools::Property<bool> IsBackgroundActive;

  // Waits until the background is shown. Returns false if WithdrawBlur is called before.
  Awaiter<bool> DemandBlur();
  // Shows a picture that GetNewBackgroundDrawer of the BlurController has captured earlier.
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
