#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Shared {
struct EventData;
}

namespace Zendrik::Game {

// One event of the player, as icons and popups talk to it. The kinds are in Features/LiveEvents/Models.
class IEventModel {
 public:
  virtual ~IEventModel() = default;

  // With whether it is active, from Init on. It is raised inside the rules: make no action here.
  Framework::Event<IEventModel&, bool> OnStateChanged;

  virtual const std::string& Id() const = 0;
  virtual bool IsActive() const = 0;
  virtual std::chrono::milliseconds GetRemainingTime() const = 0;
  virtual void Init() = 0;
  virtual void Update() = 0;
  virtual void MarkSeen() = 0;
  virtual Shared::EventData& GetEvent() const = 0;
};

// The models are there from the loading of the session on, and are initialized when the board is first entered.
class EventsData {
 public:
  Framework::Event<EventsData&> OnEventsInitialized;

  // These two throw for an id that is there already, and for one that is not.
  void Add(std::unique_ptr<IEventModel> model);
  IEventModel& GetEvent(std::string_view id) const;
  const std::vector<std::unique_ptr<IEventModel>>& GetAll() const { return _events; }
  template <class T>
  std::vector<T*> GetOfType() const {
    std::vector<T*> found;
    for (const auto& model : _events) {
      if (auto* const typed = dynamic_cast<T*>(model.get())) found.push_back(typed);
    }
    return found;
  }

  bool IsEventsInitialized() const { return _isEventsInitialized; }
  void EnableEvents();

 private:
  IEventModel* Find(std::string_view id) const;

  std::vector<std::unique_ptr<IEventModel>> _events;
  bool _isEventsInitialized = false;
};

}  // namespace Zendrik::Game
