#include "Zendrik.Scripts/Interface/Values/TimerView.h"

#include <fmt/format.h>

#include "Engine/Interface/Text.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TimerView> classes;

struct TimeUnit {
  TimeSpan Length;
  const char* Term;  // the key of its abbreviation, such as "h"
};
constexpr TimeUnit TimeUnits[] = {{std::chrono::days(1), "metric_days"},
                                  {std::chrono::hours(1), "metric_hours"},
                                  {std::chrono::minutes(1), "metric_minutes"},
                                  {std::chrono::seconds(1), "metric_seconds"}};
constexpr TimeSpan OnlyDaysFrom = std::chrono::days(100);  // from here on, no hours are shown beside the days

// A time is shown in two units, such as hours and minutes. The smaller one follows the larger one in TimeUnits.
const TimeUnit* LargerUnit(TimeSpan period) {
  const TimeUnit& days = TimeUnits[0];
  const TimeUnit& hours = TimeUnits[1];
  const TimeUnit& minutes = TimeUnits[2];
  if (period >= days.Length) return &days;
  if (period >= hours.Length) return &hours;
  return &minutes;
}

// For "2h 5m", the smallest unit is a minute.
TimeSpan SmallestShownUnit(TimeSpan period) {
  const TimeUnit* const larger = LargerUnit(period);
  const TimeUnit* const smaller = larger + 1;  // the next unit in TimeUnits
  return period >= OnlyDaysFrom ? larger->Length : smaller->Length;
}

TimeSpan PlayerTime() {
  return TimeSpan(GameManager::UserData ? GameManager::UserData->Time().Now() : 0);
}

}  // namespace

std::string TimeExtensions::ToShortTime(TimeSpan period) {
  const TimeUnit* const larger = LargerUnit(period);  // days, hours or minutes
  const TimeUnit* const smaller = larger + 1;         // the next unit in TimeUnits
  const auto count = period / larger->Length;
  if (period >= OnlyDaysFrom) return std::to_string(count);                             // only the days, such as "120"
  return fmt::format("{:02}:{:02}", count, period % larger->Length / smaller->Length);  // "02:05"
}

std::string TimeExtensions::ToFullTime(TimeSpan period, bool showSeconds) {
  const auto inUnit = [](TimeSpan part, const TimeUnit& unit) {  // returns a text such as "5h"
    return std::to_string(part / unit.Length) + Engine::Localization::Translate(unit.Term);
  };
  const TimeUnit& seconds = TimeUnits[3];
  if (period < std::chrono::minutes(1)) return inUnit(period, seconds);  // "30s"

  const TimeUnit* const larger = LargerUnit(period);  // days, hours or minutes
  const TimeUnit* const smaller = larger + 1;         // the next unit in TimeUnits
  const bool mustHideSeconds = smaller == &seconds && !showSeconds;
  const bool isOneUnitEnough = period >= OnlyDaysFrom || mustHideSeconds;
  if (isOneUnitEnough) return inUnit(period, *larger);                               // "100d" or "5m"
  return inUnit(period, *larger) + " " + inUnit(period % larger->Length, *smaller);  // "2h 5m"
}

void TimerView::DeclareFields(Framework::Fields<TimerView> fields) {
  using Self = TimerView;
  Framework::Members<&Self::_autoUpdate, &Self::_shortFormat, &Self::_prefix, &Self::_term, &Self::_timer>()(fields);
}

void TimerView::OnCreated() {
  if (!_timer) _timer = Owner().FindInChildren<Engine::Text>(Engine::Search::All);
  _language = Engine::Localization::LanguageChanged().Listen(Framework::On<&TimerView::OnLanguageChanged>(this));
}

// Returns true if this time would look different from the one that is shown.
bool TimerView::CanUpdateTime(TimeSpan period) const {
  if (_forceUpdate) return true;  // the language has changed, or nothing has been shown yet

  // `_period` is the time that is shown. If it is "2h 5m", the text changes with the number of minutes.
  const TimeSpan unit = SmallestShownUnit(_period);
  const bool hasNewText = period / unit != _period / unit;

  // While no time was left, the object was hidden. A new time has to show it again.
  const bool hasTimeAgain = _period <= TimeSpan() && period > TimeSpan();
  return hasNewText || hasTimeAgain;
}

void TimerView::Set(TimeSpan period) {
  if (!CanUpdateTime(period)) return;  // it would look the same as the time that is shown
  SetEnabled(true);                    // from now on, Update is called
  _end = PlayerTime() + period;
  Show(period);
  OnTimeSet.Raise();
}

void TimerView::Update() {
  if (!_autoUpdate) return;
  const TimeSpan left = _end ? *_end - PlayerTime() : TimeSpan();
  if (!CanUpdateTime(left)) return;  // the text would be the same
  _forceUpdate = false;
  Show(left);
}

void TimerView::Show(TimeSpan period) {
  _period = period;
  Owner().SetActive(period > TimeSpan());
  if (period <= TimeSpan()) {
    SetEnabled(false);  // Update isn't called any more, until Set gives a new time
    return OnTimeIsUp.Raise();
  }
  _timer->SetText(TextOf(period));
}

std::string TimerView::TextOf(TimeSpan period) const {
  using Engine::Localization;
  const std::string time =
      _shortFormat ? TimeExtensions::ToShortTime(period) : TimeExtensions::ToFullTime(period, /*showSeconds=*/true);

  // `_term` is the key of a text that has a place for the time, such as "Next in {[TIME]}". `_prefix` is the key of a
  // text that is put before the time.
  if (!_term.empty()) return Localization::Translate(_term, {{"TIME", time}});
  if (!_prefix.empty()) return Localization::Translate(_prefix) + " " + time;
  return time;
}

}  // namespace Zendrik::Game
