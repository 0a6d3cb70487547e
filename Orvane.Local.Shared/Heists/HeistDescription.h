#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// A kind of heist: small, big, large or mega. The server uses most of these values.
struct HeistDescription : Description {
  using Description::Description;

  AmountPointer Clicks;                         // how many lockers the player opens until three match
  RequirementPointer IncomingHeistRequirement;  // only players who meet this can be robbed
  AmountPointer DefenderLossPercentage;         // how much of their supply they lose
  std::string ActionId;                         // gives the player the loot at the end
  // With the probability DevastationProbability, from 0 to 1, the robbed player loses twice as much. DevastationRandom
  // is the id of the random stream that decides.
  std::string DevastationRandom;
  AmountPointer DevastationProbability;
  // If this is 0, the server chooses whom the player robs. Any other number is the index of a HeistOpponentDescription.
  AmountPointer OpponentSelector;
  // Made-up rivals rob the player, too. The greater this weight is, the more often they do this kind of heist.
  AmountPointer FakeHeistWeight;
  DelayMessage FakeHeistDelayMessage;
  std::vector<std::string> WriteOffingCounters;  // the counters from which robbed players lose something

  static void DeclareFields(Fields<HeistDescription> fields);
};

// A made-up rival whom the player robs in some heists, such as the very first one. Only BuilderIndex is used.
struct HeistOpponentDescription : Description {
  using Description::Description;

  AmountPointer BuilderIndex;
  AmountPointer BuilderProgress;
  AmountPointer UniqueOpponentChance;
  std::vector<DescriptionCounterData> Counters;

  static void DeclareFields(Fields<HeistOpponentDescription> fields);
};

}  // namespace Zendrik::Shared
