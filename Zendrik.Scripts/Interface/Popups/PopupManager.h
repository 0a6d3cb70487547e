#pragma once

#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Tools/Collections/Collections.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"

// The queue of popups that come up by themselves, such as an offer or a gift. So that they don't interrupt the player,
// they wait for a moment in which nothing else goes on. The board, the base and the other parts of the game report such
// moments:
//
//   // A feature wants to show its screen _gift when the board rests:
//   _popups.AddRootPopup(std::make_unique<SimpleViewModelPopupExecutor>(_gift, nullptr, 10, PathIdle, false));
//   // The board rests:
//   if (_popups.IsDue(PathIdle)) Forget(_popups.TryExecute(PathIdle));
//
// The queue has layers, counted from 0. The popups of one layer are shown one after the other. A popup of a higher
// layer is shown over that of a lower one, which stays open.
namespace Zendrik::Game {

class PopupManager : public IDisposable {
 public:
  ~PopupManager() override;

  void AddRootPopup(std::unique_ptr<IPopupExecutor> popup) { AddPopupInternal(std::move(popup), 0); }
  // The popup is shown over those that are open now. If the topmost one is OverLocked, the new popup is shown after it
  // has closed.
  void AddOverPopup(std::unique_ptr<IPopupExecutor> popup);

  // Shows the popups that may come up at this moment, until none of them is waiting or open any more. Does nothing if
  // another call is still doing so.
  Awaiter<> TryExecute(PopupTriggerEvent triggerEvent);

  // Without any moments, returns true if any popup waits.
  bool HasAwaitingPopups(std::initializer_list<PopupTriggerEvent> triggers = {}) const;
  // Returns true if a popup for this moment waits, and may come up now.
  bool IsDue(PopupTriggerEvent trigger) const;
  bool IsExecutingPopups() const { return _executingTrigger.Value() != PopupTriggerEvent::None; }
  const Tools::Property<PopupTriggerEvent>& ExecutingTrigger() const { return _executingTrigger; }
  // The open popup of each layer, or null if the layer has none.
  const Tools::ReactiveList<const IPopupExecutor*>& CurrentPopups() const { return _currentPopups; }
  std::vector<std::string> GetAwaitingPopUps() const;

  void Dispose() override;

 private:
  struct Place {
    std::size_t Layer, Index;
  };

  void AddPopupInternal(std::unique_ptr<IPopupExecutor> popup, std::size_t layer);
  std::optional<Place> GetNext(PopupTriggerEvent triggerEvent) const;
  Awaiter<> ExecuteNextPopup(PopupTriggerEvent triggerEvent, Place place);
  void MarkOpen(const IPopupExecutor& popup, std::size_t layer);
  void MarkClosed(std::size_t layer);

  Tools::ReactiveList<const IPopupExecutor*> _currentPopups;
  Tools::Property<PopupTriggerEvent> _executingTrigger;
  std::vector<std::vector<std::unique_ptr<IPopupExecutor>>> _awaitingPopups;
  bool _isDisposed = false;
};

}  // namespace Zendrik::Game
