#pragma once

// While a screen that derives from one of these is shown, the finger reaches nothing on the global map.
namespace Zendrik::Game {

// For reactive view models.
struct IPhysicRaycastLocker {
  virtual ~IPhysicRaycastLocker() = default;
};

// For bound ones.
struct ILegacyPhysicRaycastLocker {
  virtual ~ILegacyPhysicRaycastLocker() = default;
};

}  // namespace Zendrik::Game
