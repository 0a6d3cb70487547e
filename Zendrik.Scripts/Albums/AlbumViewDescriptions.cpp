/*
 * Registers the view descriptions of albums with the engine; constructing the constant does the
 * work, so nothing needs to refer to it.
 */
#include "Zendrik.Scripts/Albums/AlbumViewDescriptions.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CollectionViewDescription, CollectionItemViewDescription, CollectionItemsPackViewDescription,
                       ExchangeCardRatesViewDescription>
    classes;

}  // namespace
}  // namespace Zendrik::Game
