#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// The rules read the clicks, the action and the chance of a devastated target; the rest is the server's.
struct HeistDescription : Description {
  using Description::Description;

  AmountPointer Clicks;
  RequirementPointer IncomingHeistRequirement;
  AmountPointer DefenderLossPercentage;
  std::string ActionId;  // made when the player's heist is complete
  std::string DevastationRandom;
  AmountPointer DevastationProbability;
  AmountPointer OpponentSelector;
  AmountPointer FakeHeistWeight;
  DelayMessage FakeHeistDelayMessage;
  std::vector<std::string> WriteOffingCounters;

  static void DeclareFields(Fields<HeistDescription> fields);
};

// What the server makes a target from.
struct HeistOpponentDescription : Description {
  using Description::Description;

  AmountPointer BuilderIndex;
  AmountPointer BuilderProgress;
  AmountPointer UniqueOpponentChance;
  std::vector<DescriptionCounterData> Counters;

  static void DeclareFields(Fields<HeistOpponentDescription> fields);
};

}  // namespace Zendrik::Shared
