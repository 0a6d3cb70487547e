/*
 * Registers the classes for offers and situational promotions with the engine, by constructing one
 * constant that nothing here calls.
 */
#include "Zendrik.Scripts/Store/OfferViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<OfferViewDescription, OfferCollectionViewDescription, SituationalPromotionViewDescription,
                       EnergySituationalPromotionConfiguration, SupplySituationalPromotionConfiguration>
    classes;

}  // namespace
}  // namespace Zendrik::Game
