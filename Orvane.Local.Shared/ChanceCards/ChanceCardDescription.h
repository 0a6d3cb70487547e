#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// A card is one of the three kinds below.
struct ChanceCardDescription : Description {
  using Description::Description;

  std::string GrabAction = "empty";  // takes what the card holds

  static void DeclareFields(Fields<ChanceCardDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<ChanceCardDescription>> variants);
};

// Simply happens.
struct AutoChanceCardDescription : ChanceCardDescription {
  using ChanceCardDescription::ChanceCardDescription;

  RewardPointer Reward;

  static void DeclareFields(Fields<AutoChanceCardDescription> fields);
};

struct ChoiceChanceCardOption {
  RewardPointer Reward;
  std::string SelectAction;

  static void DeclareFields(Fields<ChoiceChanceCardOption> fields);
};

// Asks: the first option is no, the second yes.
struct ChoiceChanceCardDescription : ChanceCardDescription {
  using ChanceCardDescription::ChanceCardDescription;

  std::vector<ChoiceChanceCardOption> Options;

  static void DeclareFields(Fields<ChoiceChanceCardDescription> fields);
};

// The player picks card after card, each a prize, until they stop or pick the one that loses them all.
struct CumulativeChoiceCardDescription : ChanceCardDescription {
  using ChanceCardDescription::ChanceCardDescription;

  std::string ChoiceAction;             // one pick
  AmountPointer PositiveChoicesAmount;  // how many picks go well; evaluated when the card is dealt
  AmountPointer MaxChoicesAmount;       // how many cards lie there; never fewer than that
  std::string Random;
  std::vector<RandomEntryWeight<RewardPointer>> Rewards;
  // What the client shows on the cards that were not picked.
  std::string FakeRandom;
  std::vector<RandomEntryWeight<RewardPointer>> FakeRewards;

  static void DeclareFields(Fields<CumulativeChoiceCardDescription> fields);
};

}  // namespace Zendrik::Shared
