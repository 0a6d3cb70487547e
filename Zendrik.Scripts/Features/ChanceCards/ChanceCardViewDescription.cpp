#include "Zendrik.Scripts/Features/ChanceCards/ChanceCardViewDescription.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ChanceCardViewDescription, ChanceCardSharedViewDescription, AutoChanceCardViewData,
                       MoralChoiceCardViewData, CumulativeChoiceCardViewData>
    classes;

}  // namespace

void BaseChanceCardData::DeclareVariants(Framework::Variants<std::unique_ptr<BaseChanceCardData>> variants) {
  Engine::AddRegistered(variants);
}

// Loads the layers of the picture that a card shows for a good or a bad result.
Framework::Awaiter<CardChanceResultViewData> ChanceCardSharedViewDescription::GetResultPack(
    AssetManagement::AssetLoader<Engine::Sprite>& loader, bool isPositive) const {
  // The JSON file may leave out layers. These are null.
  const auto icon = loader.LoadAssetAsync(isPositive ? PositiveIcon : NegativeIcon);
  const auto midLayer = loader.LoadAssetAsync(isPositive ? PositiveMidLayer : NegativeMidLayer);
  const auto background = loader.LoadAssetAsync(isPositive ? PositiveBackground : NegativeBackground);
  const auto midMask = loader.LoadAssetAsync(MidLayerMask);
  const auto topMask = loader.LoadAssetAsync(TopLayerMask);
  co_return CardChanceResultViewData{co_await icon, co_await midLayer, co_await background, co_await midMask,
                                     co_await topMask};
}

}  // namespace Zendrik::Game
