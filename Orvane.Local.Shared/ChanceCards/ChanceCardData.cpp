#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {
namespace {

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

// The format has no leaf of a single value, which a card with one option would give.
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
  OptionAt(option);
  SelectedOption.SetValue(option);
}

void ChoiceChanceCardData::Deactivate() {
  ChanceCardData::Deactivate();
  SelectedOption.SetValue(0);
}

ChanceCardGrabResult ChoiceChanceCardData::GrabReward(IUser& user) {
  return std::make_unique<ChoiceChanceCardGrabAwardResult>(OptionAt(SelectedOption.Value()).Reward->Award(user));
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

RewardPointer CumulativeChoiceChanceCardData::MakeSelection(IUser& user) {
  if (Stash.Count() >= PositiveChoices.Value()) {
    // With an empty stash the next pick would count as the first.
    PositiveChoices.SetValue(0);
    Stash.Clear();
    return nullptr;
  }
  Init();  // an update may have come in between
  TryReset(user);
  const int index = user.GetRandom(Description.Random).RandomIndexAmountByWeight(Description.Rewards, user);
  const RewardPointer& reward = RewardAt(index);
  StashReward(index);
  return reward;
}

// Weights may fall with their rewards' counts. When all have run out, counting starts afresh.
void CumulativeChoiceChanceCardData::TryReset(IUser& user) {
  if (std::ranges::any_of(Description.Rewards, [&](const auto& entry) { return entry.Weight->GetLong(user) > 0; }))
    return;
  for (ShortData& count : RewardsBasket) count.SetValue(0);
}

void CumulativeChoiceChanceCardData::StashReward(int index) {
  ShortData& count = RewardsBasket[index];
  Stash.Add().SetValue(static_cast<std::int16_t>(index));
  count.SetValue(static_cast<std::int16_t>(count.Value() + 1));
}

ChanceCardGrabResult CumulativeChoiceChanceCardData::GrabReward(IUser& user) {
  RewardPointer sum = Reward::Empty();
  for (const RewardPointer& reward : PeekRewards()) sum = sum + reward;
  const bool isWin = PositiveChoices.Value() == Description.MaxChoicesAmount->GetLong(user);
  AwardResult award = sum->Award(user);
  return std::make_unique<CumulativeChoiceChanceCardGrabAwardResult>(std::move(award), Stash.Count(), isWin);
}

}  // namespace Zendrik::Shared
