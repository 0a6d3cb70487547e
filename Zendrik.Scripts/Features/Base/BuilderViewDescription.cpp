#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<BuilderNpcsTextsContainer, BuilderLandingCustomizationData, BuilderCustomizationRules,
                       BuilderViewDescription>
    classes;

}  // namespace
}  // namespace Zendrik::Game
