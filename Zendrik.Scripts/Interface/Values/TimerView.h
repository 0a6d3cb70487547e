#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {
class Text;
}

namespace Zendrik::Game {

using TimeSpan = std::chrono::milliseconds;

// ToShortTime and ToFullTime return a time in its two largest units, such as hours and minutes. From 100 days on, they
// return only the days. Smaller units are left out, without rounding.
namespace TimeExtensions {

// Returns "02:05" for 2 hours and 5 minutes.
std::string ToShortTime(TimeSpan period);
// Returns "2h 5m". Below an hour, `showSeconds` decides between "5m 30s" and "5m".
std::string ToFullTime(TimeSpan period, bool showSeconds = false);

}  // namespace TimeExtensions

// Shows how much time is left, for example until an event ends. With AutoUpdate, it counts down by itself. When no time
// is left, it hides its object.
//
//   "TimerView": { "AutoUpdate": true, "Term": "energy_next_in" }   // in the text with this key, {[TIME]} is the time
//   "TimerView": { "AutoUpdate": true, "Prefix": "ends_in" }        // the time stands after the text with this key
class TimerView : public Engine::Component {
 public:
  Engine::Signal<> OnTimeSet, OnTimeIsUp;

  void Set(TimeSpan period);

  void OnCreated() override;
  void Update() override;
  static void DeclareFields(Framework::Fields<TimerView> fields);

 private:
  bool CanUpdateTime(TimeSpan period) const;
  void Show(TimeSpan period);
  std::string TextOf(TimeSpan period) const;
  void OnLanguageChanged() { _forceUpdate = true; }

  std::string _prefix, _term;
  Engine::Ref<Engine::Text> _timer;
  bool _autoUpdate = false, _shortFormat = false;

  TimeSpan _period{};
  std::optional<TimeSpan> _end;  // when the time is up, by the player's clock
  bool _forceUpdate = true;      // true if the text has to be written again even if the time is the same
  Framework::Subscription _language;
};

}  // namespace Zendrik::Game
