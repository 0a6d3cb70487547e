/*
 * Registers the classes that describe albums, cards, packs and lunch boxes with the engine,
 * through one namespace-scope object.
 */
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CollectionViewDescription, CollectionItemViewDescription, CollectionItemsPackViewDescription,
                       ExchangerViewDescription, ExchangeCardRatesViewDescription>
    classes;

}  // namespace
}  // namespace Zendrik::Game
