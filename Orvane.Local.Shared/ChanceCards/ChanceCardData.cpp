#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

// Stash holds the indexes of the picked prizes, and RewardsBasket how often each prize was picked.
ShortData MakeCardListEntry() {
  return {MinShort, MaxShort};
}

}  // namespace

ChanceCardData* IUser::TryGetActiveChance() const {
  for (const auto& [description, card] : ChanceCards()) {
    if (card.IsActive.Value()) return &card;
  }
  return nullptr;
}

std::unique_ptr<ChanceCardData> ChanceCardData::CreateData(IUser& user, const ChanceCardDescription& description) {
  if (const auto* automatic = dynamic_cast<const AutoChanceCardDescription*>(&description)) {
    return std::make_unique<AutoChanceCardData>(*automatic);
  }
  if (const auto* choice = dynamic_cast<const ChoiceChanceCardDescription*>(&description)) {
    if (choice->Options.empty()) {
      throw Framework::ArgumentError(fmt::format("Chance card '{}' has no options", description.Id()));
    }
    return std::make_unique<ChoiceChanceCardData>(*choice);
  }
  if (const auto* cumulative = dynamic_cast<const CumulativeChoiceCardDescription*>(&description)) {
    return std::make_unique<CumulativeChoiceChanceCardData>(user, *cumulative);
  }
  throw Framework::ArgumentRangeError("description");
}

void ChanceCardData::Activate(IUser&) {
  IsActive.SetValue(true);
}

void ChanceCardData::Deactivate() {
  IsActive.SetValue(false);
}

ChanceCardGrabResult AutoChanceCardData::GrabReward(IUser& user) {
  return std::make_unique<AutoChanceCardGrabAwardResult>(Description.Reward->Award(user));
}

// A number with only one possible value can't be stored. So the upper limit of SelectedOption is at least 1.
ChoiceChanceCardData::ChoiceChanceCardData(const ChoiceChanceCardDescription& description)
    : ChanceCardData(description),
      Description(description),
      SelectedOption(*this, "selected_option", 0, std::max(static_cast<int>(description.Options.size()) - 1, 1)) {}

const ChoiceChanceCardOption& ChoiceChanceCardData::OptionAt(int option) const {
  if (option < 0 || option >= std::ssize(Description.Options)) {
    throw Framework::IndexError(fmt::format("Chance card '{}' has no option {}", Description.Id(), option));
  }
  return Description.Options[static_cast<std::size_t>(option)];
}

void ChoiceChanceCardData::Select(int option) {
  OptionAt(option);  // throws an error if the card has no such option
  SelectedOption.SetValue(option);
}

void ChoiceChanceCardData::Deactivate() {
  ChanceCardData::Deactivate();
  SelectedOption.SetValue(0);
}

ChanceCardGrabResult ChoiceChanceCardData::GrabReward(IUser& user) {
  const ChoiceChanceCardOption& selected = OptionAt(SelectedOption.Value());
  return std::make_unique<ChoiceChanceCardGrabAwardResult>(selected.Reward->Award(user));
}

CumulativeChoiceChanceCardData::CumulativeChoiceChanceCardData(IUser& user,
                                                               const CumulativeChoiceCardDescription& description)
    : ChanceCardData(description),
      Description(description),
      Stash(*this, "stash", static_cast<int>(description.MaxChoicesAmount->GetLong(user)), MakeCardListEntry),
      RewardsBasket(*this, "rewards_basket", static_cast<int>(description.Rewards.size()), MakeCardListEntry) {}

const RewardPointer& CumulativeChoiceChanceCardData::RewardAt(int index) const {
  if (index < 0 || index >= std::ssize(Description.Rewards)) {
    throw Framework::IndexError(fmt::format("Chance card '{}' has no reward {}", Description.Id(), index));
  }
  return Description.Rewards[static_cast<std::size_t>(index)].Value;
}

std::vector<RewardPointer> CumulativeChoiceChanceCardData::PeekRewards() const {
  std::vector<RewardPointer> rewards;
  for (const ShortData& index : Stash) rewards.push_back(RewardAt(index.Value()));
  return rewards;
}

// RewardsBasket counts how often the player has picked each reward.
void CumulativeChoiceChanceCardData::Init() {
  if (RewardsBasket.Count() == std::ssize(Description.Rewards)) return;
  RewardsBasket.Clear();
  while (RewardsBasket.Count() < std::ssize(Description.Rewards)) RewardsBasket.Add();
}

void CumulativeChoiceChanceCardData::Activate(IUser& user) {
  ChanceCardData::Activate(user);
  Init();
  PositiveChoices.SetValue(Description.PositiveChoicesAmount->GetLong(user));
  Stash.Clear();
}

void CumulativeChoiceChanceCardData::Deactivate() {
  ChanceCardData::Deactivate();
  PositiveChoices.SetValue(0);
  Stash.Clear();
}

// On this chance card, the player may pick several times. Each pick wins another prize, or loses all that they have
// picked before.
RewardPointer CumulativeChoiceChanceCardData::MakeSelection(IUser& user) {
  // PositiveChoices was decided beforehand: after so many prizes, the next pick loses them all.
  const bool losesAll = Stash.Count() >= PositiveChoices.Value();
  if (losesAll) {
    PositiveChoices.SetValue(0);  // from now on, every pick loses
    Stash.Clear();
    return nullptr;
  }

  Init();          // since the card was dealt, an update of the game may have changed how many rewards there are
  TryReset(user);  // if the player has picked all rewards so often that none is left, they all come again
  const int index = user.GetRandom(Description.Random).RandomIndexAmountByWeight(Description.Rewards, user);
  const RewardPointer& reward = RewardAt(index);
  StashReward(index);
  return reward;
}

// The configuration may let a reward get rarer with each time that the player picks it. When no reward can be drawn any
// more, this forgets how often each was picked, so that all can come again.
void CumulativeChoiceChanceCardData::TryReset(IUser& user) {
  const auto canBeDrawn = [&](const auto& entry) { return entry.Weight->GetLong(user) > 0; };
  if (std::ranges::any_of(Description.Rewards, canBeDrawn)) return;
  for (ShortData& timesPicked : RewardsBasket) timesPicked.SetValue(0);
}

// Stash holds the prizes that were picked from this card. RewardsBasket also counts those of earlier cards.
void CumulativeChoiceChanceCardData::StashReward(int index) {
  ShortData& timesPicked = RewardsBasket[index];
  Stash.Add().SetValue(static_cast<std::int16_t>(index));
  timesPicked.SetValue(static_cast<std::int16_t>(timesPicked.Value() + 1));
}

// The card is over, and the player gets all prizes that they have picked from it. The stash holds them; after a bad
// pick, it is empty.
ChanceCardGrabResult CumulativeChoiceChanceCardData::GrabReward(IUser& user) {
  RewardPointer allPrizes = Reward::Empty();
  for (const RewardPointer& prize : PeekRewards()) allPrizes = allPrizes + prize;

  // PositiveChoices was drawn beforehand: so many picks win a prize, and the next one loses them all. This says whether
  // the card had no losing pick at all. The client knows itself whether the player has stopped early.
  const bool canOnlyWin = PositiveChoices.Value() == Description.MaxChoicesAmount->GetLong(user);
  AwardResult award = allPrizes->Award(user);
  return std::make_unique<CumulativeChoiceChanceCardGrabAwardResult>(std::move(award), Stash.Count(), canOnlyWin);
}

}  // namespace Zendrik::Shared
