#pragma once

// While a screen that derives from one of these classes is shown, the player can't drag the map, or tap anything on it.
namespace Zendrik::Game {

// For screens whose view model is a reactive one, derived from ViewModel.
struct IPhysicRaycastLocker {
  virtual ~IPhysicRaycastLocker() = default;
};

// For screens whose view model is a bound one, derived from BindingViewModel.
struct ILegacyPhysicRaycastLocker {
  virtual ~ILegacyPhysicRaycastLocker() = default;
};

}  // namespace Zendrik::Game
