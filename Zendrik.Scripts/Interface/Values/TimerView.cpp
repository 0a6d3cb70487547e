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
  const char* Term;
};
constexpr TimeUnit TimeUnits[] = {{std::chrono::days(1), "metric_days"},
                                  {std::chrono::hours(1), "metric_hours"},
                                  {std::chrono::minutes(1), "metric_minutes"},
                                  {std::chrono::seconds(1), "metric_seconds"}};
constexpr TimeSpan DaysAlone = std::chrono::days(100);

// The larger of the two units that are shown, minutes at least; the other one follows it.
const TimeUnit* LargerUnit(TimeSpan period) {
  return period >= TimeUnits[0].Length ? &TimeUnits[0] : period >= TimeUnits[1].Length ? &TimeUnits[1] : &TimeUnits[2];
}

TimeSpan PlayerTime() {
  return TimeSpan(GameManager::UserData ? GameManager::UserData->Time().Now() : 0);
}

}  // namespace

std::string TimeExtensions::ToShortTime(TimeSpan period) {
  const TimeUnit* const unit = LargerUnit(period);
  if (period >= DaysAlone) return std::to_string(period / unit->Length);
  return fmt::format("{:02}:{:02}", period / unit->Length, period % unit->Length / unit[1].Length);
}

std::string TimeExtensions::ToFullTime(TimeSpan period, bool showSeconds) {
  const auto count = [](TimeSpan part, const TimeUnit& unit) {
    return std::to_string(part / unit.Length) + Engine::Localization::Translate(unit.Term);
  };
  const TimeUnit* const unit = LargerUnit(period);
  if (period < unit->Length) return count(period, unit[1]);
  if (period >= DaysAlone || (unit == &TimeUnits[2] && !showSeconds)) return count(period, *unit);
  return count(period, *unit) + " " + count(period % unit->Length, unit[1]);
}

void TimerView::DeclareFields(Framework::Fields<TimerView> fields) {
  using Self = TimerView;
  Framework::Members<&Self::_autoUpdate, &Self::_shortFormat, &Self::_prefix, &Self::_term, &Self::_timer>()(fields);
}

void TimerView::OnCreated() {
  if (!_timer) _timer = Owner().FindInChildren<Engine::Text>(Engine::Search::All);
  _language = Engine::Localization::LanguageChanged().Listen(Framework::On<&TimerView::OnLanguageChanged>(this));
}

bool TimerView::CanUpdateTime(TimeSpan period) const {
  const TimeSpan step = _period >= DaysAlone ? TimeUnits[0].Length : LargerUnit(_period)[1].Length;
  return _forceUpdate || period / step != _period / step || (_period <= TimeSpan() && period > TimeSpan());
}

void TimerView::Set(TimeSpan period) {
  if (!CanUpdateTime(period)) return;
  SetEnabled(true);
  _end = PlayerTime() + period;
  Show(period);
  OnTimeSet.Raise();
}

void TimerView::Update() {
  if (!_autoUpdate) return;
  const TimeSpan left = _end ? *_end - PlayerTime() : TimeSpan();
  if (!CanUpdateTime(left)) return;
  _forceUpdate = false;
  Show(left);
}

void TimerView::Show(TimeSpan period) {
  using Engine::Localization;
  _period = period;
  Owner().SetActive(period > TimeSpan());
  if (period <= TimeSpan()) {
    SetEnabled(false);
    return OnTimeIsUp.Raise();
  }
  const std::string time =
      _shortFormat ? TimeExtensions::ToShortTime(period) : TimeExtensions::ToFullTime(period, true);
  _timer->SetText(!_term.empty()    ? Localization::Translate(_term, {{"TIME", time}})
                  : _prefix.empty() ? time
                                    : Localization::Translate(_prefix) + " " + time);
}

}  // namespace Zendrik::Game
