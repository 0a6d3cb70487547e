#pragma once

#include <cstdint>

namespace Framework {

// A clock. Get returns the milliseconds since 1970-01-01 UTC.
class INow {
 public:
  virtual ~INow() = default;
  virtual double Get() const = 0;
};

// The two clocks of a device, both in milliseconds. Tests and the bot replace them by clocks of their own.
class DeviceClocks {
 public:
  virtual ~DeviceClocks() = default;
  // Returns the time since 1970-01-01 UTC. It jumps when somebody sets the device's clock.
  virtual double Date() const;
  // Returns the time since the device was started, including the time for which it slept. Nobody can set it.
  virtual double Uptime() const;

  static const DeviceClocks Real;
};

// Shows the real time, but never jumps: it reads the device's date only once, and adds the time that has passed since
// then.
class RealNow : public INow {
 public:
  explicit RealNow(const DeviceClocks& clocks = DeviceClocks::Real)
      : _clocks(&clocks), _start(clocks.Date() - clocks.Uptime()) {}
  double Get() const override { return _start + _clocks->Uptime(); }

 private:
  const DeviceClocks* _clocks;
  double _start;
};

// A clock that stands still until it is set again.
class SetNow final : public INow {
 public:
  double Get() const override { return static_cast<double>(_time); }
  void Set(std::int64_t time) { _time = time; }

 private:
  std::int64_t _time = 0;
};

}  // namespace Framework
