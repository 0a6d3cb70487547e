#pragma once

#include <cstdint>

namespace Framework {

// A clock: milliseconds since 1970-01-01 UTC.
class INow {
 public:
  virtual ~INow() = default;
  virtual double Get() const = 0;
};

// What a device tells of the time, in milliseconds.
class DeviceClocks {
 public:
  virtual ~DeviceClocks() = default;
  // Since 1970-01-01 UTC. It jumps whenever somebody sets it.
  virtual double Date() const;
  // Since the device was started, also while it sleeps. Nobody can set it.
  virtual double Uptime() const;

  static const DeviceClocks Real;
};

// The date at which it was made, and what has passed since: it never jumps.
class RealNow : public INow {
 public:
  explicit RealNow(const DeviceClocks& clocks = DeviceClocks::Real)
      : _clocks(&clocks), _start(clocks.Date() - clocks.Uptime()) {}
  double Get() const override { return _start + _clocks->Uptime(); }

 private:
  const DeviceClocks* _clocks;
  double _start;
};

// Shows the time that it is told.
class SetNow final : public INow {
 public:
  double Get() const override { return static_cast<double>(_time); }
  void Set(std::int64_t time) { _time = time; }

 private:
  std::int64_t _time = 0;
};

}  // namespace Framework
