#pragma once

// While a screen is shown whose view model derives from one of these two classes, the player can't drag the map, or tap
// anything on it. The game has two kinds of view models, and each kind has its own class here.
namespace Zendrik::Game {

// While a screen is shown whose view model derives from this class, the player can't touch the map. This class is for
// view models that derive from ViewModel.
struct IPhysicRaycastLocker {
  virtual ~IPhysicRaycastLocker() = default;
};

// While a screen is shown whose view model derives from this class, the player can't touch the map. This class is for
// view models that derive from BindingViewModel.
struct ILegacyPhysicRaycastLocker {
  virtual ~ILegacyPhysicRaycastLocker() = default;
};

}  // namespace Zendrik::Game
