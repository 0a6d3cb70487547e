#pragma once

#include <functional>

#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

namespace Zendrik::Game {

// The screen that opens packs of cards, as those see it who hand it some. A service of the session.
class ICollectionPackScreen {
 public:
  // Queues the packs, unless they are the ones that it has, and calls back when all are opened.
  virtual void Init(const PackResults& packs, std::function<void()> onAllOpened) = 0;
  // Shows the screen, if a pack waits.
  virtual Awaiter<> LoadNextPack() = 0;
  virtual bool IsOpen() const = 0;

 protected:
  ~ICollectionPackScreen() = default;
};

class CollectionPackPopupExecutor : public BasePopupExecutor {
 public:
  CollectionPackPopupExecutor(ICollectionPackScreen& screen, int sortIndex, PopupTriggerEvent triggerEvent)
      : BasePopupExecutor(sortIndex, triggerEvent, true), _screen(screen) {}

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent) override;

  ICollectionPackScreen& _screen;
};

}  // namespace Zendrik::Game
