/*
 * Turns an event into one CSV line and hands it to the sink.
 */
#include "Orvane.Framework/Analytics/Analytics.h"

#include <fmt/format.h>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {

std::string AppInfo::ToString() const {
  return fmt::format("AppInfo {{ Name = {}, Process = {}, Version = {}, Environment = {} }}", Name, Process, Version,
                     Environment);
}

void Analytics::Send(const IAnalyticsRequest& request) {
  // Each event gets a new Csv, so no fields carry over from the one before.
  Csv csv;
  csv.Add(request.Tag());
  csv.Add(_appInfo.Version);
  csv.Add(ToInteger(_now.Get()));
  request.Write(csv);  // the event's own fields
  _sink.Write(csv.ToString());
}

}  // namespace Framework
