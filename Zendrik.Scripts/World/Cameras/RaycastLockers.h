#pragma once

// While a screen that derives from one of these classes is shown, the player can't drag the map, or tap anything on it.
namespace Zendrik::Game {

// Derive a screen from this class if the player must not touch the map behind it, and if the screen's view model
// derives from ViewModel.
struct IPhysicRaycastLocker {
  virtual ~IPhysicRaycastLocker() = default;
};

// Derive a screen from this class if the player must not touch the map behind it, and if the screen's view model
// derives from BindingViewModel.
struct ILegacyPhysicRaycastLocker {
  virtual ~ILegacyPhysicRaycastLocker() = default;
};

}  // namespace Zendrik::Game
