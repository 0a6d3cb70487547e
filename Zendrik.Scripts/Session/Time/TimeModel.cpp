#include "Zendrik.Scripts/Session/Time/TimeModel.h"

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Framework/Time/Timers.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {

std::int64_t TimeModel::ClientRealNow() const {
  return Framework::ToInteger(_realNow.Get());
}

std::int64_t TimeModel::ToDeviceDate(std::int64_t serverTime) const {
  return serverTime + Framework::ToInteger(DeviceNow().Get() - _userNow.Get());
}

// Updates all timers in each frame.
class TimersController final : public IScopeTickableUnpausable<LobbyInstaller> {
 public:
  explicit TimersController(Framework::Timers& timers) : _timers(timers) {}
  void ScopeTick() override { _timers.Update(); }

 private:
  Framework::Timers& _timers;
};

const Services<Framework::SetNow, Framework::Timers, TimeModel, TimersController> services;

}  // namespace Zendrik::Game
