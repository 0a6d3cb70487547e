#include "Zendrik.Scripts/Features/Hud/BoardRewards.h"

#include "Zendrik.Scripts/Features/Hud/IHudBoard.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {

BoardRewards::BoardRewards(IHudBoard& board, std::function<void(const Shared::IAwardResult&)> onReward) {
  _scene.Follow(board.IsLoaded(), [this, &board, onReward = std::move(onReward)](bool isLoaded) {
    // Each board has a character of its own.
    _character.ClearBindings();
    const Ref<UserCharacterMono> character = isLoaded ? board.Character() : nullptr;
    if (!character) return;

    // The character raises RewardApplied when the reward has reached it, for example when the coins have arrived.
    _character.Listen(character->RewardApplied, [onReward](const Shared::SharedAwardResult& result, RewardSource) {
      if (result) onReward(*result);
    });
  });
}

}  // namespace Zendrik::Game
