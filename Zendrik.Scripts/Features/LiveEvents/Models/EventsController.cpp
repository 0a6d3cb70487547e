#include "Orvane.Framework/Text/TypeName.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/TournamentEventModel.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// Creates a model for each live event at the start of the session, and updates the models in each frame.
class EventsController : public IScopeLoader<SessionInstaller>, public IScopeTickable<SessionInstaller> {
 public:
  EventsController(Shared::IUser& user, ClientData& clientData, GameStateMachineModel& states,
                   CommandManagerModel& commands)
      : _user(user), _events(clientData.EventsData), _states(states), _commands(commands) {}

  // OnGameStateChange initializes the models later.
  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    for (const auto& [description, event] : _user.Events()) _events.Add(CreateEventModel(event));
    _stateChanged = _states.OnGameStateChange.Listen(Framework::On<&EventsController::OnGameStateChange>(this));
    if (_states.State()) OnGameStateChange(nullptr, *_states.State());  // the player may be on the board already
    co_return;
  }
  void ScopeTick() override {
    for (const auto& model : _events.GetAll()) model->Update();
  }

 private:
  template <class TModel, class TEventData>
  std::unique_ptr<IEventModel> TryCreate(Shared::EventData& event) {
    auto* const typed = dynamic_cast<TEventData*>(&event);
    return typed ? std::make_unique<TModel>(*typed, _commands) : nullptr;
  }

  // A mega heist and a base rush are also boosts (MiniEventData), so these two are tried before the boosts.
  std::unique_ptr<IEventModel> CreateEventModel(Shared::EventData& event) {
    if (auto model = TryCreate<PveEventModel, Shared::PveEventData>(event)) return model;
    if (auto model = TryCreate<TournamentEventModel, Shared::TournamentEventData>(event)) return model;
    if (auto model = TryCreate<MegaHeistEventModel, Shared::MegaHeistEventData>(event)) return model;
    if (auto model = TryCreate<BaseRushEventModel, Shared::BaseRushEventData>(event)) return model;
    if (auto model = TryCreate<MiniEventModel, Shared::MiniEventData>(event)) return model;
    if (auto model = TryCreate<AlbumEventModel, Shared::AlbumEventData>(event)) return model;
    throw Framework::ArgumentRangeError(Framework::TypeName(typeid(event)));
  }

  // From EnableEvents on, other code may use the models.
  void OnGameStateChange(IState*, IState& next) {
    const bool isBoard = next.Is<PathState>();
    if (_events.IsEventsInitialized() || !isBoard) return;
    for (const auto& model : _events.GetAll()) model->Init();
    _events.EnableEvents();
  }

  Shared::IUser& _user;
  EventsData& _events;
  GameStateMachineModel& _states;
  CommandManagerModel& _commands;
  Framework::Subscription _stateChanged;
};

namespace {
const Services<EventsController> services;
}  // namespace

}  // namespace Zendrik::Game
