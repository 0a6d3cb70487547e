#pragma once

// While a screen is shown whose view model derives from one of these two classes, the player can't drag the map, or tap
// anything on it.
namespace Zendrik::Game {

// For view models that derive from ViewModel.
struct IPhysicRaycastLocker {
  virtual ~IPhysicRaycastLocker() = default;
};

// For view models that derive from BindingViewModel.
struct ILegacyPhysicRaycastLocker {
  virtual ~ILegacyPhysicRaycastLocker() = default;
};

}  // namespace Zendrik::Game
