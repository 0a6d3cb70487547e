#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomEntry.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

struct ChanceCardDescription : Description {
  using Description::Description;

  std::string GrabAction = "empty";  // the action that gives the player what the card holds, and closes it

  static void DeclareFields(Fields<ChanceCardDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<ChanceCardDescription>> variants);
};

// A card that doesn't ask the player anything: they get Reward, which may also be a fight or a loss.
struct AutoChanceCardDescription : ChanceCardDescription {
  using ChanceCardDescription::ChanceCardDescription;

  RewardPointer Reward;

  static void DeclareFields(Fields<AutoChanceCardDescription> fields);
};

// A possible answer to the question on a card.
struct ChoiceChanceCardOption {
  RewardPointer Reward;
  std::string SelectAction;  // the action with which the player gives this answer

  static void DeclareFields(Fields<ChoiceChanceCardOption> fields);
};

// A card that asks a question. The first option means no, the second one yes.
struct ChoiceChanceCardDescription : ChanceCardDescription {
  using ChanceCardDescription::ChanceCardDescription;

  std::vector<ChoiceChanceCardOption> Options;

  static void DeclareFields(Fields<ChoiceChanceCardDescription> fields);
};

// A chance card with several picks. The player sees some small cards that lie face down, and turns over one after the
// other. Each is a prize, but one may lose all prizes. So the player may stop at any time and take what they have.
struct CumulativeChoiceCardDescription : ChanceCardDescription {
  using ChanceCardDescription::ChanceCardDescription;

  std::string ChoiceAction;             // the action that makes one pick
  AmountPointer PositiveChoicesAmount;  // how many picks are prizes; evaluated when the card is dealt
  AmountPointer MaxChoicesAmount;       // how many cards lie there; at least as many as there are prizes
  std::string Random;
  std::vector<RandomEntryWeight<RewardPointer>> Rewards;
  // After each pick, the client shows what the other cards might have held. It draws these prizes from FakeRewards.
  std::string FakeRandom;
  std::vector<RandomEntryWeight<RewardPointer>> FakeRewards;

  static void DeclareFields(Fields<CumulativeChoiceCardDescription> fields);
};

}  // namespace Zendrik::Shared
