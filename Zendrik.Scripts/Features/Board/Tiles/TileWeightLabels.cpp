#include <fmt/format.h>

#include <map>

#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Session/Development/DebugLogger.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

class TileWeightLabels final : public IStateTickable<PathState> {
 public:
  TileWeightLabels(Shared::IUser& user, PathViewManager& views, IDebugLogger& logger)
      : _user(user), _views(views), _logger(logger) {}

  // Labels over the tiles tell developers how likely the player's next roll leads there.
  void StateTick() override {
    if (!_logger.IsActiveDebugInfo()) return;
    std::erase_if(_labels, [](const auto& label) { return label.first->IsDisposed(); });
    for (const ChunkView* chunk : _views.CurrentChunkViews()) {
      for (const TileViewPtr& tile : chunk->GetTiles()) LabelOf(tile).SetText(WeightOf(tile->Tile()));
    }
  }

 private:
  IDebugMessageLog& LabelOf(const TileViewPtr& tile) {
    IDebugMessageLog*& label = _labels[tile];
    if (!label) {
      label = &_logger.LogWorld("", LookToCameraLogParams{{.ObjectLinked = tile->GetTransform(),
                                                           .PositionOffset = {-1.5f, 0.5f, 0},
                                                           .TextSize = 4,
                                                           .Alignment = Engine::Alignment::BottomRight,
                                                           .CanDispose = [tile] { return tile->IsDisposed(); }}});
    }
    return *label;
  }

  // Returns the text for a kind of tile, such as "60/80(75)". The larger the weight of a kind, the more often the dice
  // lead there. Each time that the player stops on this kind, it loses some of its weight: here, 60 of 80 are left,
  // which is 75 %. Kinds without a weight of their own count as average.
  std::string WeightOf(const Shared::TileDescription& tile) const {
    const auto* const weight = _user.CurrentPath().DiceRollRandom.TileWeights.TryGetValue(tile.Id());
    const bool hasOwnWeight = weight && weight->UseInPoolWeight.Value();
    if (!hasOwnWeight) return "average";

    const auto [current, whole] = weight->GetWeights(_user, tile);
    const auto percent = whole < 1 ? 0 : current * 100 / whole;
    return fmt::format("{}/{}({})", current, whole, percent);
  }

  Shared::IUser& _user;
  PathViewManager& _views;
  IDebugLogger& _logger;
  std::map<TileViewPtr, IDebugMessageLog*> _labels;
};

const Services<TileWeightLabels> services;

}  // namespace Zendrik::Game
