#pragma once

#include <cstdint>

#include "Orvane.Framework/Time/Now.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

// The game has two clocks. Neither changes when the player sets the clock of their device.
//
// One clock only measures how long something takes. Services of the lobby and the session get it as an INow. It was
// started with the date of the device, which may be wrong.
//
// The other clock, the user clock, is kept here, and shows the time of the game server. Use it for everything that has
// a date. In each frame, the time of the user clock is copied to the player's CurrentTime, which the rules use.
namespace Zendrik::Game {

class TimeModel final : public IScopeTickableUnpausable<LobbyInstaller> {
 public:
  TimeModel(const Framework::INow& realNow, Framework::SetNow& userNow) : _realNow(realNow), _userNow(userNow) {}

  // How many milliseconds the server's clock is ahead of ClientRealNow. Developers can set ModifiedTimeOffset, which is
  // added to it, to try out what happens at another time.
  std::int64_t ClientTimeOffset = 0;
  std::int64_t ModifiedTimeOffset = 0;

  // The date may be wrong, so use UserNow for dates.
  std::int64_t ClientRealNow() const;
  const Framework::INow& UserNow() const { return _userNow; }
  // Players see the hours of their own clock, even if it is wrong.
  std::int64_t ToDeviceDate(std::int64_t serverTime) const;
  // `serverTime` is the time that the server has just sent.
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
