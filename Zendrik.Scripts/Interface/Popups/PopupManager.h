#pragma once

#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Tools/Collections/Collections.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

// What is not to interrupt the player is queued here, and comes up when a game state reports that it is idle:
//
//   _popups.AddRootPopup(std::make_unique<SimpleViewModelPopupExecutor>(_gift, nullptr, 10, PathIdle, false));
//   if (_popups.IsDue(PathIdle)) Forget(_popups.TryExecute(PathIdle));
//
// Popups wait in layers. Those of one layer come one after the other; a higher layer's comes over them.
namespace Zendrik::Game {

class PopupManager : public IDisposable {
 public:
  ~PopupManager() override;

  void AddRootPopup(std::unique_ptr<IPopupExecutor> popup) { AddPopupInternal(std::move(popup), 0); }
  // Over those that show; behind the topmost, if that is over-locked.
  void AddOverPopup(std::unique_ptr<IPopupExecutor> popup);

  // Runs the popups that match, until none waits and none shows. Does nothing during another run. A popup that fails is
  // logged, and the run goes on.
  Awaiter<> TryExecute(PopupTriggerEvent triggerEvent);

  // For one of the triggers; without any, for whichever.
  bool HasAwaitingPopups(std::initializer_list<PopupTriggerEvent> triggers = {}) const;
  // For a state that is idle: whether one waits and may come up now, as none does over a screen.
  bool IsDue(PopupTriggerEvent trigger) const;
  bool IsExecutingPopups() const { return _executingTrigger.Value() != PopupTriggerEvent::None; }
  const Tools::Property<PopupTriggerEvent>& ExecutingTrigger() const { return _executingTrigger; }
  // By layer; null where a layer shows nothing while a higher one does.
  const Tools::ReactiveList<const IPopupExecutor*>& CurrentPopups() const { return _currentPopups; }
  // A line for each, for diagnostics.
  std::vector<std::string> GetAwaitingPopUps() const;

  // Drops those that wait, and ends the run.
  void Dispose() override;

 private:
  struct Place {
    std::size_t Layer, Index;
  };

  void AddPopupInternal(std::unique_ptr<IPopupExecutor> popup, std::size_t layer);
  std::optional<Place> GetNext(PopupTriggerEvent triggerEvent) const;
  Awaiter<> ExecuteNextPopup(PopupTriggerEvent triggerEvent, Place place);

  Tools::ReactiveList<const IPopupExecutor*> _currentPopups;
  Tools::Property<PopupTriggerEvent> _executingTrigger;
  std::vector<std::vector<std::unique_ptr<IPopupExecutor>>> _awaitingPopups;
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
