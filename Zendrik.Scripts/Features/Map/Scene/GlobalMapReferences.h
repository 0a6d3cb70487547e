#pragma once

#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Curve.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

// The settings of the map are read from JSON files in Content/.
namespace Zendrik::Game {

struct GlobalMapLandingPinsViewComponent;
class PinContainerBaseMono;

// All times are in seconds, and speeds in units per second.
struct GlobalMapAnimationSettings : DataAsset {
  struct CameraDragSettings {
    // How far the player can drag the map beyond the first and the last base.
    Engine::Vector3 CameraOffsetFromExtremePin;

    static constexpr Members<&CameraDragSettings::CameraOffsetFromExtremePin> DeclareFields{};
  };
  // The flight from one base to the next.
  struct BuilderPinsSettings {
    float PinsInDelay = 0, PinsOutDelay = 0, CameraInDelay = 0, CameraOutDelay = 0, CameraSpeed = 1;
    Engine::Curve CameraMoveCurve = Engine::Curve::Ease(), FocusPointMoveCurve = Engine::Curve::Ease();
    // Lets the camera come closer to the map during the flight. Time 0 is the start of the flight, and time 1 its end.
    // With a value of 0.2, the camera is a fifth closer than usual.
    Engine::Curve CameraZoomCurve;
    // If false, the camera keeps its distance from the map.
    bool BaseToBaseAnimation = false;

    using Self = BuilderPinsSettings;
    static constexpr Members<&Self::PinsInDelay, &Self::PinsOutDelay, &Self::CameraInDelay, &Self::CameraOutDelay,
                             &Self::CameraSpeed, &Self::CameraMoveCurve, &Self::FocusPointMoveCurve,
                             &Self::CameraZoomCurve, &Self::BaseToBaseAnimation>
        DeclareFields{};
  };
  // The flight from one location to another.
  struct LandingPinsSettings {
    float CameraInDelay = 0, CameraOutDelay = 0, CameraSpeed = 1;
    float CameraAccelerationTime = 1, CameraDecelerationTime = 1;

    using Self = LandingPinsSettings;
    static constexpr Members<&Self::CameraInDelay, &Self::CameraOutDelay, &Self::CameraSpeed,
                             &Self::CameraAccelerationTime, &Self::CameraDecelerationTime>
        DeclareFields{};
  };

  // Where a location lies on the way to the next base. For example, 4 locations lead to the third base. The second of
  // them begins after a quarter of this way (ValueStart = 0.25), and ends after half of it (ValueEnd = 0.5).
  // CompletedBuilders is 2, because two bases lie before it.
  struct PathsInfo {
    int CompletedBuilders;
    float ValueStart, ValueEnd;
  };

  CameraDragSettings CameraDrag;
  BuilderPinsSettings BuilderPins;
  LandingPinsSettings LandingPins;
  std::vector<int> PathsCountByBuilders;  // how many locations belong to each base

  Framework::Awaiter<> UpdatePathsCounts();
  PathsInfo GetPathsInfo(int pathIndex) const;  // counted from 1

  using Self = GlobalMapAnimationSettings;
  static constexpr Members<&Self::CameraDrag, &Self::BuilderPins, &Self::LandingPins, &Self::PathsCountByBuilders>
      DeclareFields{};
};

struct GlobalMapReferencesHolderMono : ViewComponent {
  Ref<GlobalMapAnimationSettings> Settings;
  float InertiaDump = 0.072f;   // how much of its speed the map loses in each frame after a drag
  float CameraXOffset = 1.16f;  // the X of the focus, which the player can't change
  Ref<Engine::Object> CameraTransform, FocusPointTransform;
  std::vector<Ref<PinContainerBaseMono>> Pins;  // the markers of the bases, in their order
  Ref<GlobalMapLandingPinsViewComponent> LandingPinsHolderMono;

  static void DeclareFields(Framework::Fields<GlobalMapReferencesHolderMono> fields);
};

}  // namespace Zendrik::Game
