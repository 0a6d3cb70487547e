#pragma once

#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Curve.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

// What is authored of the global map: where its parts are, and how its camera moves.
namespace Zendrik::Game {

struct GlobalMapLandingPinsViewComponent;
class PinContainerBaseMono;

// Delays are seconds, and speeds units in a second.
struct GlobalMapAnimationSettings : DataAsset {
  struct CameraDragSettings {
    Engine::Vector3 CameraOffsetFromExtremePin;  // how far it goes beyond the first and the last base

    static constexpr Members<&CameraDragSettings::CameraOffsetFromExtremePin> DeclareFields{};
  };
  struct BuilderPinsSettings {
    float PinsInDelay = 0, PinsOutDelay = 0, CameraInDelay = 0, CameraOutDelay = 0, CameraSpeed = 1;
    Engine::Curve CameraMoveCurve = Engine::Curve::Ease(), FocusPointMoveCurve = Engine::Curve::Ease();
    Engine::Curve CameraZoomCurve;     // shares of the camera's distance
    bool BaseToBaseAnimation = false;  // from marker to marker with the zoom, or between their focus points

    using Self = BuilderPinsSettings;
    static constexpr Members<&Self::PinsInDelay, &Self::PinsOutDelay, &Self::CameraInDelay, &Self::CameraOutDelay,
                             &Self::CameraSpeed, &Self::CameraMoveCurve, &Self::FocusPointMoveCurve,
                             &Self::CameraZoomCurve, &Self::BaseToBaseAnimation>
        DeclareFields{};
  };
  struct LandingPinsSettings {
    float CameraInDelay = 0, CameraOutDelay = 0, CameraSpeed = 1;
    float CameraAccelerationTime = 1, CameraDecelerationTime = 1;

    using Self = LandingPinsSettings;
    static constexpr Members<&Self::CameraInDelay, &Self::CameraOutDelay, &Self::CameraSpeed,
                             &Self::CameraAccelerationTime, &Self::CameraDecelerationTime>
        DeclareFields{};
  };

  struct PathsInfo {
    int CompletedBuilders;
    float ValueStart, ValueEnd;  // of the base after those: the shares of its locations before this one, and with it
  };

  CameraDragSettings CameraDrag;
  BuilderPinsSettings BuilderPins;
  LandingPinsSettings LandingPins;
  std::vector<int> PathsCountByBuilders;  // how many locations belong to each base

  // Reads them from the looks of the bases.
  Framework::Awaiter<> UpdatePathsCounts();
  // Of a location, counted from 1.
  PathsInfo GetPathsInfo(int pathIndex) const;

  using Self = GlobalMapAnimationSettings;
  static constexpr Members<&Self::CameraDrag, &Self::BuilderPins, &Self::LandingPins, &Self::PathsCountByBuilders>
      DeclareFields{};
};

struct GlobalMapReferencesHolderMono : ViewComponent {
  Ref<GlobalMapAnimationSettings> Settings;
  float InertiaDump = 0.072f;   // of a drag's speed, in each frame
  float CameraXOffset = 1.16f;  // where the focus stays
  Ref<Engine::Object> CameraTransform, FocusPointTransform;
  std::vector<Ref<PinContainerBaseMono>> Pins;  // of the bases, in their order
  Ref<GlobalMapLandingPinsViewComponent> LandingPinsHolderMono;

  static void DeclareFields(Framework::Fields<GlobalMapReferencesHolderMono> fields);
};

}  // namespace Zendrik::Game
