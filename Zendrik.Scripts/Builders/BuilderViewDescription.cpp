/*
 * Registers the builder's view, audio, text and customization types, together with the holder of
 * the building animation curves, when static objects are constructed.
 */
#include "Zendrik.Scripts/Builders/BuilderViewDescription.h"

#include "Zendrik.Scripts/Builders/BuildingAnimationCurves.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BuilderAudioDescriptionSo, BuilderNpcsTextsContainer, BuilderLandingCustomizationData,
                       BuilderCustomizationRules, BuilderViewDescription, BuildingAnimationCurvesHolder>
    classes;

}  // namespace
}  // namespace Zendrik::Game
