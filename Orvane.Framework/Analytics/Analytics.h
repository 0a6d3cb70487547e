#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "Orvane.Framework/Analytics/AppInfo.h"
#include "Orvane.Framework/Analytics/Csv.h"
#include "Orvane.Framework/Time/Now.h"

namespace Framework {

// Where the lines of analytics go, such as a server that collects them.
class ISink {
 public:
  virtual ~ISink() = default;
  virtual void Write(std::string line) = 0;
};

// An event that is reported, such as "the player has finished a quest".
class IAnalyticsRequest {
 public:
  virtual ~IAnalyticsRequest() = default;
  virtual std::string_view Tag() const = 0;  // the kind of event
  // Adds the event's own fields, after those that all events have.
  virtual void Write(Csv& csv) const = 0;
};

// Reports each event as one line. It begins with the event's tag, the application's version and the time in
// milliseconds: `"quest","1.0",1766731200123,...`
class Analytics {
 public:
  Analytics(AppInfo appInfo, ISink& sink, const INow& now) : _appInfo(std::move(appInfo)), _sink(sink), _now(now) {}

  void Send(const IAnalyticsRequest& request);

 private:
  AppInfo _appInfo;
  ISink& _sink;
  const INow& _now;
};

}  // namespace Framework
