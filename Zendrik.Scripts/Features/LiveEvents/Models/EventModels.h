#pragma once

#include <optional>

#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Zendrik.Scripts/Session/Application/EventsData.h"

// The live events, as the screens see them. There is a model for each event of the configuration, whether or not the
// event is running. Find them by their type:
//
//   for (auto* rush : _clientData.EventsData.GetOfType<BaseRushEventModel>()) Listen(rush->Event.Quest.OnAward, ...);
namespace Zendrik::Game {

class CommandManagerModel;

class EventModelBase : public IEventModel {
 public:
  const std::string& Id() const final { return _event.Description.Id(); }
  bool IsActive() const final { return _event.IsActive(); }
  std::chrono::milliseconds GetRemainingTime() const final {
    return std::chrono::milliseconds(_event.GetRemainingTime());
  }
  void Init() override;
  void Update() override {}
  void MarkSeen() final;
  Shared::EventData& GetEvent() const final { return _event; }

 protected:
  EventModelBase(Shared::EventData& event, CommandManagerModel& commands) : _event(event), _commands(commands) {}

 private:
  void OnRecordStateChanged(bool isActive) { OnStateChanged.Raise(*this, isActive); }

  Shared::EventData& _event;
  CommandManagerModel& _commands;
  Framework::Subscription _stateChanged;
};

// `Event` is the part of the player's state that belongs to the live event.
template <class TEventData, class Base = EventModelBase>
struct EventModel : Base {
  EventModel(TEventData& event, CommandManagerModel& commands) : Base(event, commands), Event(event) {}

  TEventData& Event;
};

// The time during which an album of cards can be filled.
struct AlbumEventModel : EventModel<Shared::AlbumEventData> {
  using EventModel::EventModel;
};

// A boost that the player has for some time, such as twice as many supplies.
struct MiniEventModel : EventModel<Shared::MiniEventData> {
  using EventModel::EventModel;
};

// A boost during which the player gets an extra reward for building their base.
struct BaseRushEventModel : EventModel<Shared::BaseRushEventData, MiniEventModel> {
  BaseRushEventModel(Shared::BaseRushEventData& event, CommandManagerModel& commands)
      : EventModel<Shared::BaseRushEventData, MiniEventModel>(event, commands) {}
};

// A boost with which heists bring more than usual.
struct MegaHeistEventModel : MiniEventModel {
  using MiniEventModel::MiniEventModel;
};

// The hunt: the player finds items on the board, and gets prizes for them.
struct PveEventModel : EventModel<Shared::PveEventData> {
  using EventModel::EventModel;

  // Returns the id of the counter on which the milestone depends, such as that of the items that the player has found.
  static std::optional<std::string> TryGetCounterId(const Shared::Milestone* milestone);
};

}  // namespace Zendrik::Game
