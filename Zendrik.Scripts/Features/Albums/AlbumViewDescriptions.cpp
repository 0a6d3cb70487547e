/*
 * Registers the view descriptions of collections, cards, packs and the exchanger with the engine,
 * through one static object.
 */
#include "Zendrik.Scripts/Features/Albums/AlbumViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CollectionViewDescription, CollectionItemViewDescription, CollectionItemsPackViewDescription,
                       ExchangerViewDescription, ExchangeCardRatesViewDescription>
    classes;

}  // namespace
}  // namespace Zendrik::Game
