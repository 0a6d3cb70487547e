/*
 * Registers the offer descriptions and situational configurations with the engine, through one
 * constant built during static initialisation.
 */
#include "Zendrik.Scripts/Features/Store/OfferViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<OfferViewDescription, OfferCollectionViewDescription, SituationalPromotionViewDescription,
                       EnergySituationalPromotionConfiguration, SupplySituationalPromotionConfiguration>
    classes;

}  // namespace
}  // namespace Zendrik::Game
