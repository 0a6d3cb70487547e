#include "Orvane.Local.Shared/ChanceCards/ChanceCardDescription.h"

namespace Zendrik::Shared {

void ChanceCardDescription::DeclareFields(Fields<ChanceCardDescription> fields) {
  fields("grab", &ChanceCardDescription::GrabAction);
}

void ChanceCardDescription::DeclareVariants(Variants<DescriptionEntry<ChanceCardDescription>> variants) {
  variants.Add<AutoChanceCardDescription>("auto_chance");
  variants.Add<ChoiceChanceCardDescription>("choice_chance");
  variants.Add<CumulativeChoiceCardDescription>("cumulative_choice");
}

void AutoChanceCardDescription::DeclareFields(Fields<AutoChanceCardDescription> fields) {
  ChanceCardDescription::DeclareFields(fields);
  fields("reward", &AutoChanceCardDescription::Reward);
}

void ChoiceChanceCardOption::DeclareFields(Fields<ChoiceChanceCardOption> fields) {
  fields("reward", &ChoiceChanceCardOption::Reward);
  fields("select_action", &ChoiceChanceCardOption::SelectAction);
}

void ChoiceChanceCardDescription::DeclareFields(Fields<ChoiceChanceCardDescription> fields) {
  ChanceCardDescription::DeclareFields(fields);
  fields("options", &ChoiceChanceCardDescription::Options);
}

// On this kind of card, the player picks one prize after another, until they stop or a pick loses them all.
void CumulativeChoiceCardDescription::DeclareFields(Fields<CumulativeChoiceCardDescription> fields) {
  ChanceCardDescription::DeclareFields(fields);
  fields("choice_action", &CumulativeChoiceCardDescription::ChoiceAction);              // makes a pick
  fields("positive_choices", &CumulativeChoiceCardDescription::PositiveChoicesAmount);  // how many picks win
  fields("max_choices", &CumulativeChoiceCardDescription::MaxChoicesAmount);            // how many there can be
  fields("random", &CumulativeChoiceCardDescription::Random);
  fields("fake_random", &CumulativeChoiceCardDescription::FakeRandom);  // draws from the fake_rewards
  fields("rewards", &CumulativeChoiceCardDescription::Rewards);
  fields("fake_rewards", &CumulativeChoiceCardDescription::FakeRewards);  // shown on the cards that weren't picked
}

}  // namespace Zendrik::Shared
