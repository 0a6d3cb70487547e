#pragma once

#include <functional>

#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

namespace Zendrik::Game {

// Screens that give the player packs of cards hand them over by this interface.
class ICollectionPackScreen {
 public:
  // Adds packs to the queue. Calls `onAllOpened` when the player has opened them all. If this function is called again
  // with packs that are already in the queue, they aren't added twice, and the new `onAllOpened` replaces the old one.
  virtual void Init(const PackResults& packs, std::function<void()> onAllOpened) = 0;
  // Opens the packs in the queue. Completes when the screen is shown, or at once if the queue is empty.
  virtual Awaiter<> LoadNextPack() = 0;
  // Returns whether the player is still opening packs, or looking at the rewards that these packs have brought.
  virtual bool IsOpen() const = 0;

 protected:
  ~ICollectionPackScreen() = default;
};

// A popup that opens all packs of cards in the queue.
class CollectionPackPopupExecutor : public BasePopupExecutor {
 public:
  CollectionPackPopupExecutor(ICollectionPackScreen& screen, int sortIndex, PopupTriggerEvent triggerEvent)
      : BasePopupExecutor(sortIndex, triggerEvent, /*overLocked=*/true), _screen(screen) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override;

  ICollectionPackScreen& _screen;
};

}  // namespace Zendrik::Game
