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
  // The JSON file may leave out layers.
  const auto load = [&](const SpriteReference& layer) {
    return layer.Key.empty() ? Framework::ToAsync<Engine::Sprite*>(nullptr) : loader.LoadAssetAsync(layer);
  };

  const auto icon = load(isPositive ? PositiveIcon : NegativeIcon);
  const auto midLayer = load(isPositive ? PositiveMidLayer : NegativeMidLayer);
  const auto background = load(isPositive ? PositiveBackground : NegativeBackground);
  const auto midMask = load(MidLayerMask);
  const auto topMask = load(TopLayerMask);
  co_return CardChanceResultViewData{co_await icon, co_await midLayer, co_await background, co_await midMask,
                                     co_await topMask};
}

}  // namespace Zendrik::Game
