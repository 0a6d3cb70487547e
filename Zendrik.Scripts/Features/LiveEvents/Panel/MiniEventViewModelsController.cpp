#include <map>

#include "Zendrik.Scripts/Features/LiveEvents/MiniEvents/MiniEventIcon.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/MiniEventLoot.h"
#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventWidget.h"
#include "Zendrik.Scripts/Features/LiveEvents/Tournaments/TournamentIcon.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

// Keeps one icon on the panel for each event that runs; the mega heist has the heist's. Icons come and go in the tick,
// never inside the rules, and whether or not the panel shows.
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

  void Setup() override {
    _isSetUp = true;
    for (const auto& model : _events.GetAll()) {
      _changes.push_back(model->OnStateChanged.Listen(On<&MiniEventViewModelsController::OnStateChanged>(this)));
    }
    Forget(CreateLootView());
  }

  void StateTick() override {
    if (!_isSetUp) return;
    for (const auto& model : _events.GetAll()) {
      const auto entry = _entries.find(model.get());
      if (entry == _entries.end()) {
        if (model->IsActive()) Create(*model, _entries[model.get()]);
      } else if (entry->second.HasEnded) {
        Remove(entry->second);
        _entries.erase(entry);
      }
    }
    for (IEventIconViewModel* icon : _panel.Icons()) icon->Tick();
  }

  void Dispose() override {
    for (auto& [model, entry] : _entries) Remove(entry);
    _entries.clear();
  }

 private:
  struct Entry {
    std::unique_ptr<IEventIconViewModel> Icon;
    std::unique_ptr<ViewBase> View;
    bool HasEnded = false;
    Framework::Tasks Creation;
  };

  void OnStateChanged(IEventModel& model, bool isActive) {
    if (const auto entry = _entries.find(&model); entry != _entries.end() && !isActive) entry->second.HasEnded = true;
  }

  void Create(IEventModel& model, Entry& entry) {
    if (dynamic_cast<MegaHeistEventModel*>(&model)) return;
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

  Awaiter<> CreateIcon(Entry& entry, MiniEventModel& model) {
    auto* const icon = new MiniEventIconViewModel(_panel.RootTransform(), model, _panel, _board, _windows);
    entry.Icon.reset(icon);
    if (co_await icon->CreateInstanceIfRequiredAsync()) _panel.TryAdd(*icon);
  }

  Awaiter<> CreateWidget(Entry& entry, ViewFactoryBase& factory, std::unique_ptr<BaseEventWidgetViewModel> made) {
    BaseEventWidgetViewModel& widget = *made;
    entry.Icon = std::move(made);
    entry.View = co_await factory.CreateAnyAsync(widget);
    if (entry.View) _panel.TryAdd(widget);
  }

  void Remove(Entry& entry) {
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
  std::map<const IEventModel*, Entry> _entries;
  std::vector<Subscription> _changes;
  bool _isSetUp = false;
};

namespace {
const Services<MiniEventViewModelsController> services;
}  // namespace

}  // namespace Zendrik::Game
