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

// Both show the two largest units, cut off, and from 100 days on the days alone.
namespace TimeExtensions {

// "02:05"
std::string ToShortTime(TimeSpan period);
// "2h 5m". The seconds beside minutes are shown only when asked for.
std::string ToFullTime(TimeSpan period, bool showSeconds = false);

}  // namespace TimeExtensions

// Shows a period in the Text of its object, and may count it down by the player's clock. The object is hidden while no
// time is left.
//
//   "TimerView": { "AutoUpdate": true, "Term": "energy_next_in" }    // the term holds {[TIME]}; or "Prefix": a term
class TimerView : public Engine::Component {
 public:
  Engine::Signal<> OnTimeSet, OnTimeIsUp;

  // Nothing happens where it would read as the one that is shown.
  void Set(TimeSpan period);

  void OnCreated() override;
  void Update() override;
  static void DeclareFields(Framework::Fields<TimerView> fields);

 private:
  bool CanUpdateTime(TimeSpan period) const;
  void Show(TimeSpan period);
  void OnLanguageChanged() { _forceUpdate = true; }

  std::string _prefix, _term;
  Engine::Ref<Engine::Text> _timer;
  bool _autoUpdate = false, _shortFormat = false;

  TimeSpan _period{};
  std::optional<TimeSpan> _end;  // on the player's clock
  bool _forceUpdate = true;
  Framework::Subscription _language;
};

}  // namespace Zendrik::Game
