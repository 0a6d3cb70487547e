#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"

#include "Zendrik.Scripts/Features/Base/BuildingAnimationCurves.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BuilderNpcsTextsContainer, BuilderLandingCustomizationData, BuilderCustomizationRules,
                       BuilderViewDescription, BuildingAnimationCurvesHolder>
    classes;

}  // namespace
}  // namespace Zendrik::Game
