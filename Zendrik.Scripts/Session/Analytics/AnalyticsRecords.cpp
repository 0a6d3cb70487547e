/*
 * Turns each kind of analytics record into the columns of one row. Every Write hands its fields to
 * AddFields, so the order of its arguments is the order of the columns.
 */
#include "Zendrik.Scripts/Session/Analytics/AnalyticsRecords.h"

#include "Orvane.Framework/Analytics/Csv.h"

namespace Zendrik::Game {
namespace {

// The fold over the comma operator runs strictly from left to right. As arguments of a single
// call, the Add calls could run in any order and mix up the columns.
void AddFields(Framework::Csv& csv, const auto&... fields) {
  (csv.Add(fields), ...);
}

}  // namespace

void AnalyticsData::Write(Framework::Csv& csv) const {
  constexpr std::string_view ip;  // left to the collector, which sees from which address the row comes
  AddFields(csv, Category, Action, Label, SubLabel, Info, Value, Prize, Value2, Bet, Level, Energy, Supply, Platform,
            User, Language, ip);
}

void PerformanceAnalyticsData::Write(Framework::Csv& csv) const {
  AddFields(csv, Category, UserId, Platform, GpuName, GpuVendor, Ram, OsVersion, Device, Graphics, LocationId, Preset,
            AvgFps, Percentile10, Percentile50, Percentile90, Focus);
}

void InitAnalyticsData::Write(Framework::Csv& csv) const {
  AddFields(csv, UserId, Platform, Level, Energy, Supply, OSVersion, CreatedTs, FirstVersion, DeviceDigest, Device);
}

void PaymentAnalyticsData::Write(Framework::Csv& csv) const {
  AddFields(csv, UserId, Platform, Language, Price, CurrencyCode, Level, ProductId, OrderId);
}

}  // namespace Zendrik::Game
