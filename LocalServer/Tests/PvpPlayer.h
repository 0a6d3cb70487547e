#pragma once

#include "LocalServer/Companion.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"

namespace LocalServer {

struct PvpPlayer : Companion {
  using Companion::Companion;
  using Stage = Zendrik::Shared::PvpStateData::PvpState;

  // Rolls to an encounter, and walks there. With the id of a kind of combat, it is one with a made-up player.
  bool RollToPvp(const char* botCombat = nullptr) {
    for (Zendrik::Shared::IUser* user : {&User(), &AtServer().State()}) {
      user->PvpData().IsPvpScheduled.SetValue(true);
      if (botCombat) user->PvpData().BotCombatId.SetValue(&Metadata().PvpCombats.Get(botCombat));
    }
    if (!Make("dice_roll")) return false;
    while (Make("make_step")) continue;
    return User().PvpData().PvpAwaiting.Value() >= 0;
  }
  bool Ready() { return Send(Zendrik::Shared::ReadyForPvpRequest()).IsRight(); }
  // "attack" or "greet"; the empty text keeps silent.
  bool Decide(std::string_view decision) {
    const auto& decisions = Zendrik::Shared::PvpDecisionDescription::Enum();
    return decision.empty() ||
           Send(Zendrik::Shared::PvpDecisionRequest(decision == "attack" ? decisions.Attack : decisions.Greet))
               .IsRight();
  }

  Zendrik::Shared::PvpCombatClientData& Shown() { return User().ReadOnly().PvpCombat; }
  Stage ShownStage() { return Shown().State.State(); }
};

}  // namespace LocalServer
