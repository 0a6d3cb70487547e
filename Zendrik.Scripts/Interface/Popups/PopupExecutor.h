#pragma once

#include <memory>

#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {

// Popups that come up by themselves wait for a moment in which the player isn't busy, such as when the board rests
// after a roll (PathIdle). A popup combines all moments in which it may come up by "|".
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

// A popup that waits in the queue of the PopupManager. PopupExecutors.h has classes for the usual cases.
class BasePopupExecutor : public Service {
 public:
  const PopupTriggerEvent TriggerEvent;
  // Popups with a low SortIndex are shown first, and of several with the same one, the last that was added.
  const int SortIndex;
  const bool OverLocked;  // no other popup may cover this one

  bool Matches(PopupTriggerEvent trigger) const { return (TriggerEvent | trigger) == TriggerEvent; }

  // Shows the popup, and waits until it is closed.
  Awaiter<> Execute(PopupTriggerEvent triggerEvent);
  // Call this before you add the popup to the queue, because the queue destroys the popup when it is closed. The
  // Awaiter can still be used then.
  Awaiter<> WaitCompletion() const { return _completionSource.GetAwaiter(); }

 protected:
  BasePopupExecutor(int sortIndex, PopupTriggerEvent triggerEvent, bool overLocked)
      : TriggerEvent(triggerEvent), SortIndex(sortIndex), OverLocked(overLocked) {}

  // Derived classes show the popup here, and wait until it is closed.
  virtual Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) = 0;

 private:
  Framework::Deferred<> _completionSource;
};
using IPopupExecutor = BasePopupExecutor;

// GetPopupExecutor is called once for each session, except during the tutorial.
class ICanShowAtStartSessionUI {
 public:
  virtual std::unique_ptr<IPopupExecutor> GetPopupExecutor() = 0;  // null if there is nothing to show

 protected:
  ~ICanShowAtStartSessionUI() = default;
};

}  // namespace Zendrik::Game
