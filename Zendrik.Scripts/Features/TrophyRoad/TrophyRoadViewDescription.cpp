/*
 * Registers the goal views with the engine, so that DeclareVariants can offer them as variants of
 * TrophyRoadQuestView.
 */
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadViewDescription.h"

namespace Zendrik::Game {
namespace {

// A new kind of view must be listed here, or AddRegistered below won't find it.
const Engine::Register<TrophyRoadQuestCounterView, TrophyRoadQuestBannerView, TrophyRoadQuestEquipmentCollectionView,
                       TrophyRoadViewDescription>
    classes;

}  // namespace

void TrophyRoadQuestView::DeclareVariants(Framework::Variants<std::unique_ptr<TrophyRoadQuestView>> variants) {
  Engine::AddRegistered(variants);
}

}  // namespace Zendrik::Game
