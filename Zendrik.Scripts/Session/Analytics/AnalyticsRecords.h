#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Framework {
class Csv;
}

// The four kinds of rows that our analytics collector stores. Framework::Analytics begins each row with its tag, the
// game's version and the time. The function `Write` adds the other fields. The collector knows them only by their
// order, so the order must not change.
namespace Zendrik::Game {

// What the other fields mean depends on Category, such as "shop", and Action, such as "open".
struct AnalyticsData {
  std::string Tag = "events";  // "internal" for technical events
  std::string Category, Action, Label = {}, SubLabel = {}, Info = {};
  std::int64_t Value = 0, Prize = 0, Value2 = 0, Bet = 0;
  std::int64_t Level = 0, Energy = 0, Supply = 0;
  std::string Platform = {}, User = {}, Language = {};

  void Write(Framework::Csv& csv) const;
};

// How smoothly the game runs on a device, in frames per second.
struct PerformanceAnalyticsData {
  static constexpr std::string_view Tag = "performance";

  std::string Category;
  std::string UserId = {}, Platform = {}, GpuName = {}, GpuVendor = {}, Ram = {}, OsVersion = {}, Device = {};
  std::string Graphics, LocationId = {}, Preset = {};
  std::int64_t AvgFps = 0, Percentile10 = 0, Percentile50 = 0, Percentile90 = 0;
  std::string Focus = {};

  void Write(Framework::Csv& csv) const;
};

// The start of a session.
struct InitAnalyticsData {
  static constexpr std::string_view Tag = "init";

  std::string UserId, Platform;
  std::int64_t Level, Energy, Supply;
  std::string OSVersion;
  std::int64_t CreatedTs;
  std::string FirstVersion, DeviceDigest, Device;

  void Write(Framework::Csv& csv) const;
};

// A payment with real money.
struct PaymentAnalyticsData {
  static constexpr std::string_view Tag = "payments";

  std::string UserId, Platform, Language;
  float Price;
  std::string CurrencyCode;
  std::int64_t Level;
  std::string ProductId, OrderId;

  void Write(Framework::Csv& csv) const;
};

}  // namespace Zendrik::Game
