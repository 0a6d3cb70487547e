#pragma once

#include <cstdint>

#include "Orvane.Framework/Time/Now.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// There are three clocks. The INow that services of the lobby and below are given is the device's. The user clock,
// which is kept here, shows the server's time. The player's "current_time", by which the rules and requests go, is
// copied from the device's in every frame.
namespace Zendrik::Game {

class TimeModel final : public IScopeTickableUnpausable<LobbyInstaller> {
 public:
  TimeModel(const Framework::INow& realNow, Framework::SetNow& userNow) : _realNow(realNow), _userNow(userNow) {}

  // Milliseconds: how far the server is ahead, and what developers add to that.
  std::int64_t ClientTimeOffset = 0;
  std::int64_t ModifiedTimeOffset = 0;

  std::int64_t ClientRealNow() const;
  const Framework::INow& UserNow() const { return _userNow; }
  void UpdateTimeShift(std::int64_t serverTime) { ClientTimeOffset = serverTime - ClientRealNow(); }

  void ScopeTick() override { _userNow.Set(ClientRealNow() + ClientTimeOffset + ModifiedTimeOffset); }

 private:
  const Framework::INow& _realNow;
  Framework::SetNow& _userNow;
};

}  // namespace Zendrik::Game
