#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"

#include <fmt/core.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Log.h"
#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Framework/Text/TypeName.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

Framework::FarMembers<PopupTriggerEvent::GlobalMapIdle, PopupTriggerEvent::FixingBuilderIdle> DeclareFarMembers(
    PopupTriggerEvent);

namespace {

const Services<PopupManager> services;

}  // namespace

PopupManager::~PopupManager() {
  OwnCoroutines().Abandon();
}

void PopupManager::AddOverPopup(std::unique_ptr<IPopupExecutor> popup) {
  // _currentPopups has the open popup of each layer, the topmost at the end. Nothing may lie over an OverLocked one.
  const std::size_t layerCount = _currentPopups.Count();
  const bool isTopmostLocked = layerCount > 0 && _currentPopups[layerCount - 1]->OverLocked;

  // The popups of one layer are shown one after the other. Those of a higher layer are shown over them.
  const std::size_t newLayer = isTopmostLocked ? layerCount - 1 : layerCount;
  AddPopupInternal(std::move(popup), newLayer);
}

// Each layer has a queue of popups, which are shown one after the other, over those of the lower layers. The popup with
// the lowest SortIndex comes first, and among equal ones, the one that was added last.
void PopupManager::AddPopupInternal(std::unique_ptr<IPopupExecutor> popup, std::size_t layer) {
  if (_isDisposed) return;
  if (_awaitingPopups.size() <= layer) _awaitingPopups.resize(layer + 1);
  auto& popups = _awaitingPopups[layer];
  const auto place =
      std::ranges::find_if(popups, [&](const auto& waiting) { return waiting->SortIndex >= popup->SortIndex; });
  popups.insert(place, std::move(popup));
}

// Finds the popup that comes up next at this moment (`triggerEvent`). Those of higher layers come first.
std::optional<PopupManager::Place> PopupManager::GetNext(PopupTriggerEvent triggerEvent) const {
  for (std::size_t layer = _awaitingPopups.size(); layer-- > 0;) {
    for (std::size_t index = 0; index < _awaitingPopups[layer].size(); ++index) {
      if (_awaitingPopups[layer][index]->Matches(triggerEvent)) return Place{layer, index};
    }
  }
  return std::nullopt;
}

bool PopupManager::HasAwaitingPopups(std::initializer_list<PopupTriggerEvent> triggers) const {
  if (triggers.size() == 0) return GetNext(PopupTriggerEvent::None).has_value();  // every popup matches None
  return std::ranges::any_of(triggers, [this](PopupTriggerEvent trigger) { return GetNext(trigger).has_value(); });
}

bool PopupManager::IsDue(PopupTriggerEvent trigger) const {
  return !IsExecutingPopups() && ScreenContext::Current().Popups.IsAvailableForPopup() && HasAwaitingPopups({trigger});
}

// `triggerEvent` says what moment it is, such as PathIdle when the board rests.
Awaiter<> PopupManager::TryExecute(PopupTriggerEvent triggerEvent) {
  if (IsExecutingPopups() || !HasAwaitingPopups()) co_return;
  _executingTrigger.SetValue(triggerEvent);

  while (true) {
    const std::optional<Place> next = GetNext(triggerEvent);
    const bool isAnyOpen = _currentPopups.Count() > 0;
    if (!next && !isAnyOpen) break;  // all popups have been shown and closed

    // _currentPopups has an entry for each layer up to that of the topmost open popup. It is null if the layer has no
    // open popup. The next popup can start only above all open ones.
    const std::size_t layerAboveAllOpen = _currentPopups.Count();
    const bool canStart = next && next->Layer >= layerAboveAllOpen;
    if (canStart) Forget(ExecuteNextPopup(triggerEvent, *next));
    co_await Engine::NextFrame();  // look again then, for a popup may have been closed or added
    if (_isDisposed) co_return;
  }
  _executingTrigger.SetValue(PopupTriggerEvent::None);
}

Awaiter<> PopupManager::ExecuteNextPopup(PopupTriggerEvent triggerEvent, Place place) {
  auto& layer = _awaitingPopups[place.Layer];
  const std::unique_ptr<IPopupExecutor> popup = std::move(layer[place.Index]);
  layer.erase(layer.begin() + static_cast<std::ptrdiff_t>(place.Index));

  MarkOpen(*popup, place.Layer);
  try {
    co_await popup->Execute(triggerEvent);
  } catch (const Framework::CancelledError&) {
    // The popup was only called off, so there is no error to log.
  } catch (...) {
    Engine::Log::Exception(std::current_exception());
  }

  MarkClosed(place.Layer);
}

// The index in _currentPopups is the layer. A layer without an open popup has null there.
void PopupManager::MarkOpen(const IPopupExecutor& popup, std::size_t layer) {
  while (_currentPopups.Count() < layer) _currentPopups.Add(nullptr);
  _currentPopups.Add(&popup);
}

// _currentPopups has to end with the topmost open popup, so empty entries at its end are removed.
void PopupManager::MarkClosed(std::size_t layer) {
  _currentPopups.Set(layer, nullptr);
  while (_currentPopups.Count() > 0 && !_currentPopups[_currentPopups.Count() - 1]) {
    _currentPopups.RemoveAt(_currentPopups.Count() - 1);
  }
}

// Describes each waiting popup, to look for mistakes. An example is "GiftPopup(0:1:PathIdle)".
std::vector<std::string> PopupManager::GetAwaitingPopUps() const {
  std::vector<std::string> lines;
  for (std::size_t layer = 0; layer < _awaitingPopups.size(); ++layer) {
    for (std::size_t index = 0; index < _awaitingPopups[layer].size(); ++index) {
      const IPopupExecutor& popup = *_awaitingPopups[layer][index];
      lines.push_back(fmt::format("{0}({1}:{2}:{3})", Framework::TypeName(typeid(popup)), layer, index,
                                  Framework::EnumName(popup.TriggerEvent)));
    }
  }
  return lines;
}

void PopupManager::Dispose() {
  _isDisposed = true;
  std::exchange(_awaitingPopups, {});
}

}  // namespace Zendrik::Game
