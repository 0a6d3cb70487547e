#pragma once

#include <optional>

#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Zendrik.Scripts/Session/Application/EventsData.h"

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

template <class TEventData, class Base = EventModelBase>
struct EventModel : Base {
  EventModel(TEventData& event, CommandManagerModel& commands) : Base(event, commands), Event(event) {}

  TEventData& Event;
};

struct AlbumEventModel : EventModel<Shared::AlbumEventData> {
  using EventModel::EventModel;
};

struct MiniEventModel : EventModel<Shared::MiniEventData> {
  using EventModel::EventModel;
};

struct BaseRushEventModel : EventModel<Shared::BaseRushEventData, MiniEventModel> {
  BaseRushEventModel(Shared::BaseRushEventData& event, CommandManagerModel& commands)
      : EventModel<Shared::BaseRushEventData, MiniEventModel>(event, commands) {}
};

struct MegaHeistEventModel : MiniEventModel {
  using MiniEventModel::MiniEventModel;
};

struct PveEventModel : EventModel<Shared::PveEventData> {
  using EventModel::EventModel;

  // Of the counter whose amount completes it.
  static std::optional<std::string> TryGetCounterId(const Shared::Milestone* milestone);
};

}  // namespace Zendrik::Game
