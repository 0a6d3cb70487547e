#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapReferences.h"

#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Features/Map/Locations/PinComponents.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<GlobalMapAnimationSettings, GlobalMapReferencesHolderMono> classes;

}  // namespace

void GlobalMapReferencesHolderMono::DeclareFields(Framework::Fields<GlobalMapReferencesHolderMono> fields) {
  using Self = GlobalMapReferencesHolderMono;
  Members<&Self::Settings, &Self::InertiaDump, &Self::CameraXOffset, &Self::CameraTransform, &Self::FocusPointTransform,
          &Self::Pins, &Self::LandingPinsHolderMono>()(fields);
}

}  // namespace Zendrik::Game
