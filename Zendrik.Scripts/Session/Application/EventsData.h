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

// A live event, such as a boost or a tournament. Each kind has a class of its own in Features/LiveEvents/Models.
class IEventModel {
 public:
  virtual ~IEventModel() = default;

  // Raised when the event begins (true) or ends (false), but not before Init. This can happen in the middle of an
  // action, such as a roll. So listeners must not run another action.
  Framework::Event<IEventModel&, bool> OnStateChanged;

  virtual const std::string& Id() const = 0;
  virtual bool IsActive() const = 0;
  virtual std::chrono::milliseconds GetRemainingTime() const = 0;
  virtual void Init() = 0;
  virtual void Update() = 0;
  virtual void MarkSeen() = 0;
  virtual Shared::EventData& GetEvent() const = 0;
};

// The models are added while the session loads, and initialized when the player enters the board for the first time.
class EventsData {
 public:
  Framework::Event<EventsData&> OnEventsInitialized;

  // Throws a DuplicateKeyError if there is already an event with this id.
  void Add(std::unique_ptr<IEventModel> model);
  // Throws a KeyNotFoundError if there is no such event.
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
  // Must be called when all models have been initialized.
  void EnableEvents();

 private:
  IEventModel* Find(std::string_view id) const;

  std::vector<std::unique_ptr<IEventModel>> _events;
  bool _isEventsInitialized = false;
};

}  // namespace Zendrik::Game
