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

// A wish for the blurred game as the background. The blurred forms of all screens are one; anything else derives from
// it or holds one. It counts once however often it is made, and ends with its owner.
class BlurDemand : public virtual Service {
 public:
  explicit BlurDemand(BlurController& controller) : _controller(controller) {}
  ~BlurDemand() override;

  // These two count for the demand that starts the blur. The settings are the default ones where there are none.
  Engine::Ref<BlurSettingsViewDescription> BlurSettingsData;
  bool IsJustCapture = false;  // the frame is frozen, but not blurred
  // Whether the screen has to show a background of its own: over another screen, or over a frame that is not blurred.
  Tools::Property<bool> IsBackgroundActive;

  // True once the frame is shown; false, at that moment, when the demand is withdrawn before.
  Awaiter<bool> DemandBlur();
  // With a frame that was captured earlier.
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
