#pragma once

#include <memory>

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// A trigger names one idle moment; the mask of a popup names every moment in which it may come up.
enum class PopupTriggerEvent {
  None = 0,
  PathIdle = 1,
  TileActivityEnd = 2,
  BuilderIdle = 4,
  BuilderCompleteAnimation = 8,
  EquipIdle = 16,
  InventoryIdle = 32,
  GlobalMapIdle = 64,
  FixingBuilderIdle = 128,
  CompletedBuilderIdle = 128,
  AnyPath = PathIdle | TileActivityEnd,
  AnyBuilder = BuilderIdle | BuilderCompleteAnimation,
  Any = -1,
};
constexpr PopupTriggerEvent operator|(PopupTriggerEvent a, PopupTriggerEvent b) {
  return static_cast<PopupTriggerEvent>(static_cast<int>(a) | static_cast<int>(b));
}

// One queued popup. PopupExecutors.h has those that most features need.
class BasePopupExecutor : public Service {
 public:
  const PopupTriggerEvent TriggerEvent;
  // The lowest of a layer comes first, and among equals the one that was queued last.
  const int SortIndex;
  // What is queued over it waits until it is finished.
  const bool OverLocked;

  // Whether the mask has every bit of the trigger.
  bool Matches(PopupTriggerEvent trigger) const { return (TriggerEvent | trigger) == TriggerEvent; }

  Awaiter<> Execute(PopupTriggerEvent triggerEvent);
  // Ends as Execute does, and outlives the executor: ask for it before the popup is queued.
  Awaiter<> WaitCompletion() const { return _completionSource.GetAwaiter(); }

 protected:
  BasePopupExecutor(int sortIndex, PopupTriggerEvent triggerEvent, bool overLocked)
      : TriggerEvent(triggerEvent), SortIndex(sortIndex), OverLocked(overLocked) {}

  // Shows the popup until it is finished. Waiting for something that goes away, a screen of a closed scope, finishes it
  // as well.
  virtual Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) = 0;

 private:
  Framework::Deferred<> _completionSource;
};
using IPopupExecutor = BasePopupExecutor;

// Is asked once at the start of a session, unless the tutorial runs.
class ICanShowAtStartSessionUI {
 public:
  // Null with nothing to show.
  virtual std::unique_ptr<IPopupExecutor> GetPopupExecutor() = 0;

 protected:
  ~ICanShowAtStartSessionUI() = default;
};

}  // namespace Zendrik::Game
