#include "Zendrik.Scripts/Features/Hud/BoardRewards.h"

#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

BoardRewards::BoardRewards(PathSceneProvider& board, std::function<void(const Shared::IAwardResult&)> onReward) {
  _scene.Follow(board.IsSceneLoaded(), [this, &board, onReward = std::move(onReward)](bool isLoaded) {
    _character.ClearBindings();
    if (!isLoaded || !board.Root() || !board.Root()->Character) return;
    _character.Listen(board.Root()->Character->RewardApplied,
                      [onReward](const Shared::SharedAwardResult& result, RewardSource) {
                        if (result) onReward(*result);
                      });
  });
}

}  // namespace Zendrik::Game
