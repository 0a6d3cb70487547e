#pragma once

// While a screen that derives from one of these classes is shown, the player can't drag the map, or tap anything on it.
namespace Zendrik::Game {

// A screen whose view model derives from ViewModel also derives from this class if the player must not touch the map
// behind it.
struct IPhysicRaycastLocker {
  virtual ~IPhysicRaycastLocker() = default;
};

// A screen whose view model derives from BindingViewModel also derives from this class if the player must not touch the
// map behind it.
struct ILegacyPhysicRaycastLocker {
  virtual ~ILegacyPhysicRaycastLocker() = default;
};

}  // namespace Zendrik::Game
