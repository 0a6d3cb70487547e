#pragma once

#include <cstdint>

#include "Orvane.Framework/Time/Now.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// There are two clocks, and nobody can set either while the game runs. The INow that services of the lobby and below
// are given is for measuring how long something takes: it began with the device's date, which may be wrong. The user
// clock, which is kept here, shows the server's time, and so is the one for whatever has a date: the player's
// "current_time", by which the rules and requests go, is copied from it in every frame.
namespace Zendrik::Game {

class TimeModel final : public IScopeTickableUnpausable<LobbyInstaller> {
 public:
  TimeModel(const Framework::INow& realNow, Framework::SetNow& userNow) : _realNow(realNow), _userNow(userNow) {}

  // Milliseconds: how far the server is ahead, and what developers add to that.
  std::int64_t ClientTimeOffset = 0;
  std::int64_t ModifiedTimeOffset = 0;

  std::int64_t ClientRealNow() const;
  const Framework::INow& UserNow() const { return _userNow; }
  // What the device's clock shows, as it is set now, at a time of the server's.
  std::int64_t ToDeviceDate(std::int64_t serverTime) const;
  void UpdateTimeShift(std::int64_t serverTime) {
    ClientTimeOffset = serverTime - ClientRealNow();
    ScopeTick();
  }

  void ScopeTick() override { _userNow.Set(ClientRealNow() + ClientTimeOffset + ModifiedTimeOffset); }

 private:
  const Framework::INow& _realNow;
  Framework::SetNow& _userNow;
};

}  // namespace Zendrik::Game
