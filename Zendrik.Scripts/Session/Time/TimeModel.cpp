/*
 * Reads the clocks as whole milliseconds, moves server times to the device's clock, and updates
 * the shared timers in each tick of the lobby.
 */
#include "Zendrik.Scripts/Session/Time/TimeModel.h"

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Framework/Time/Timers.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {

std::int64_t TimeModel::ClientRealNow() const {
  return Framework::ToInteger(_realNow.Get());
}

std::int64_t TimeModel::ToDeviceDate(std::int64_t serverTime) const {
  // With the device at 5000 and the user clock at 3000, a server time of 3500 becomes 5500, still
  // 500 ms ahead.
  const double deviceIsAhead = DeviceNow().Get() - _userNow.Get();
  return serverTime + Framework::ToInteger(deviceIsAhead);
}

class TimersController final : public IScopeTickableUnpausable<LobbyInstaller> {
 public:
  explicit TimersController(Framework::Timers& timers) : _timers(timers) {}
  void ScopeTick() override { _timers.Update(); }

 private:
  Framework::Timers& _timers;
};

const Services<Framework::SetNow, Framework::Timers, TimeModel, TimersController> services;

}  // namespace Zendrik::Game
