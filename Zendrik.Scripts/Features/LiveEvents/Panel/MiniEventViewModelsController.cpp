#include <map>

#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventIcon.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/MiniEventLoot.h"
#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventWidget.h"
#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentIcon.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

// Shows an icon at the right of the board for each boost, hunt and tournament that is running. The mega heist has no
// icon of its own: it changes the icon of the next heist instead.
class MiniEventViewModelsController : public IMiniEventsController,
                                      public IStateTickable<PathState>,
                                      public IDisposable {
 public:
  MiniEventViewModelsController(ClientData& clientData, EventsPanelViewModel& panel, const EventBoard& board,
                                MiniEventsWindowController& windows, PveEventPopUpWindowUIPresenter& pvePopUp,
                                TournamentScreens& tournamentScreens, TournamentIconFactory& tournamentIcons,
                                PveEventWidgetFactory& pveWidgets, MiniEventLootViewFactory& lootFactory)
      : _events(clientData.EventsData),
        _panel(panel),
        _board(board),
        _windows(windows),
        _pvePopUp(pvePopUp),
        _tournamentScreens(tournamentScreens),
        _tournamentIcons(tournamentIcons),
        _pveWidgets(pveWidgets),
        _lootFactory(lootFactory) {}

  // Called once, when the player first comes to the board. From then on, StateTick creates the icons.
  void Setup() override {
    _isSetUp = true;
    for (const auto& model : _events.GetAll()) {
      _changes.push_back(model->OnStateChanged.Listen(On<&MiniEventViewModelsController::OnStateChanged>(this)));
    }
    Forget(CreateLootView());  // shows how the player's new points fly to an icon
  }

  // Each event with an icon has an entry, in which OnStateChanged sets HasEnded when the event ends.
  void StateTick() override {
    if (!_isSetUp) return;
    for (const auto& model : _events.GetAll()) {
      const auto entry = _entries.find(model.get());
      const bool hasEntry = entry != _entries.end();
      if (!hasEntry && model->IsActive()) {
        Create(*model, _entries[model.get()]);
      } else if (hasEntry && entry->second.HasEnded) {
        // If the event has already begun again, it gets a new icon in the next frame.
        Remove(entry->second);
        _entries.erase(entry);
      }
    }
    for (IEventIconViewModel* icon : _panel.Icons()) icon->Tick();  // updates the time that they show, for example
  }

  void Dispose() override {
    for (auto& [model, entry] : _entries) Remove(entry);
    _entries.clear();
  }

 private:
  struct EventIcon {
    std::unique_ptr<IEventIconViewModel> Icon;  // null for the mega heist and the album
    std::unique_ptr<ViewBase> View;             // null for boosts, whose icons have their view themselves
    bool HasEnded = false;                      // the event is over, and the next tick removes the icon
    Framework::Tasks Creation;                  // loads the icon
  };

  // An event ends in the middle of an action, so its icon is only removed by the next StateTick.
  void OnStateChanged(IEventModel& model, bool isActive) {
    const auto entry = _entries.find(&model);
    const bool hasEntry = entry != _entries.end();
    if (hasEntry && !isActive) entry->second.HasEnded = true;
  }

  // Begins to load the icon, which `entry` then owns. The event of the album has no icon here.
  void Create(IEventModel& model, EventIcon& entry) {
    if (dynamic_cast<MegaHeistEventModel*>(&model)) return;  // it only changes the icon of the next heist
    if (auto* const mini = dynamic_cast<MiniEventModel*>(&model)) {
      entry.Creation.Start(CreateIcon(entry, *mini));
    } else if (auto* const tournament = dynamic_cast<TournamentEventModel*>(&model)) {
      entry.Creation.Start(
          CreateWidget(entry, _tournamentIcons,
                       std::make_unique<TournamentIconViewModel>(*tournament, _panel, _board, _tournamentScreens)));
    } else if (auto* const pve = dynamic_cast<PveEventModel*>(&model)) {
      entry.Creation.Start(
          CreateWidget(entry, _pveWidgets, std::make_unique<PveEventWidgetViewModel>(*pve, _panel, _board, _pvePopUp)));
    }
  }

  // `entry` owns the icon from the beginning, so that Remove also finds an icon that is still loading. Remove then
  // stops this coroutine, which never uses a destroyed icon.
  Awaiter<> CreateIcon(EventIcon& entry, MiniEventModel& model) {
    auto owned = std::make_unique<MiniEventIconViewModel>(_panel.RootTransform(), model, _panel, _board, _windows);
    MiniEventIconViewModel& icon = *owned;
    entry.Icon = std::move(owned);
    const bool isLoaded = co_await icon.CreateInstanceIfRequiredAsync();
    if (isLoaded) _panel.TryAdd(icon);
  }

  Awaiter<> CreateWidget(EventIcon& entry, ViewFactoryBase& factory, std::unique_ptr<BaseEventWidgetViewModel> owned) {
    BaseEventWidgetViewModel& icon = *owned;
    entry.Icon = std::move(owned);
    entry.View = co_await factory.CreateAnyAsync(icon);
    if (entry.View) _panel.TryAdd(icon);
  }

  void Remove(EventIcon& entry) {
    entry.Creation.Stop();
    if (!entry.Icon) return;
    entry.Icon->OnPanelHidden();
    _panel.TryRemove(*entry.Icon);
  }

  Awaiter<> CreateLootView() { _lootView = co_await _lootFactory.CreateAsync(_board.Loot); }

  EventsData& _events;
  EventsPanelViewModel& _panel;
  const EventBoard& _board;
  MiniEventsWindowController& _windows;
  PveEventPopUpWindowUIPresenter& _pvePopUp;
  TournamentScreens& _tournamentScreens;
  TournamentIconFactory& _tournamentIcons;
  PveEventWidgetFactory& _pveWidgets;
  MiniEventLootViewFactory& _lootFactory;
  std::unique_ptr<ViewBase> _lootView;
  std::map<const IEventModel*, EventIcon> _entries;
  std::vector<Subscription> _changes;
  bool _isSetUp = false;
};

namespace {
const Services<MiniEventViewModelsController> services;
}  // namespace

}  // namespace Zendrik::Game
