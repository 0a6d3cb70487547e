#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "Orvane.Framework/Analytics/AppInfo.h"
#include "Orvane.Framework/Analytics/Csv.h"
#include "Orvane.Framework/Time/Now.h"

namespace Framework {

// Takes finished lines; whether they arrive is its own business.
class ISink {
 public:
  virtual ~ISink() = default;
  virtual void Write(std::string line) = 0;
};

class IAnalyticsRequest {
 public:
  virtual ~IAnalyticsRequest() = default;
  virtual std::string_view Tag() const = 0;
  // Adds the event's own fields.
  virtual void Write(Csv& csv) const = 0;
};

// Sends events as lines that begin with the tag, the application's version and the time in milliseconds.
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
