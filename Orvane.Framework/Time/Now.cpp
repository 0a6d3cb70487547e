/*
 * Reads the system's wall clock and its boot clock, both as fractional milliseconds.
 */
#include "Orvane.Framework/Time/Now.h"

#include <chrono>
#include <ctime>

namespace Framework {

const DeviceClocks DeviceClocks::Real;

double DeviceClocks::Date() const {
  return std::chrono::duration<double, std::milli>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double DeviceClocks::Uptime() const {
  std::timespec time{};
  // CLOCK_MONOTONIC would stand still while the device sleeps.
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

}  // namespace Framework
