#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/ChanceCards/ChanceCardDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

// The player's state of the chance cards. When a card is dealt, it becomes active. It stays so until the player has got
// what it holds, even if the game is restarted in between.
namespace Zendrik::Shared {

struct IChanceCardGrabAwardResult {
  explicit IChanceCardGrabAwardResult(Shared::AwardResult award) : AwardResult(std::move(award)) {}
  virtual ~IChanceCardGrabAwardResult() = default;

  Shared::AwardResult AwardResult;
};
using ChanceCardGrabResult = std::unique_ptr<const IChanceCardGrabAwardResult>;

struct AutoChanceCardGrabAwardResult : IChanceCardGrabAwardResult {
  using IChanceCardGrabAwardResult::IChanceCardGrabAwardResult;
};
struct ChoiceChanceCardGrabAwardResult : IChanceCardGrabAwardResult {
  using IChanceCardGrabAwardResult::IChanceCardGrabAwardResult;
};
struct CumulativeChoiceChanceCardGrabAwardResult : IChanceCardGrabAwardResult {
  CumulativeChoiceChanceCardGrabAwardResult(Shared::AwardResult award, int selectionCount, bool isWin)
      : IChanceCardGrabAwardResult(std::move(award)), SelectionCount(selectionCount), IsWin(isWin) {}

  int SelectionCount;  // how many prizes the player has picked
  bool IsWin;          // every possible pick would have won a prize
};

struct ChanceCardData : CompositeData {
  // The type of the record depends on the kind of card: ChoiceChanceCardData for one that asks a question.
  static std::unique_ptr<ChanceCardData> CreateData(IUser& user, const ChanceCardDescription& description);

  const ChanceCardDescription& Description;
  BoolData IsActive{*this, "is_active"};

  // Deals the card to the player. If it is active already, it begins again.
  virtual void Activate(IUser& user);
  // Closes the card, and forgets what the player has chosen.
  virtual void Deactivate();
  // The card stays active.
  virtual ChanceCardGrabResult GrabReward(IUser& user) = 0;

 protected:
  explicit ChanceCardData(const ChanceCardDescription& description) : Description(description) {}
};

struct AutoChanceCardData final : ChanceCardData {
  explicit AutoChanceCardData(const AutoChanceCardDescription& description)
      : ChanceCardData(description), Description(description) {}

  const AutoChanceCardDescription& Description;

  ChanceCardGrabResult GrabReward(IUser& user) override;
};

// Until the player has answered the card's question, the first option is selected.
struct ChoiceChanceCardData final : ChanceCardData {
  explicit ChoiceChanceCardData(const ChoiceChanceCardDescription& description);

  const ChoiceChanceCardDescription& Description;
  IntData SelectedOption;

  // Throws an IndexError if the card has no such option.
  void Select(int option);
  void Deactivate() override;
  ChanceCardGrabResult GrabReward(IUser& user) override;

 private:
  const ChoiceChanceCardOption& OptionAt(int option) const;
};

// The state of a card with several picks. The player turns over one card after the other and stashes the prizes, until
// they stop and take them, or turn over a card that loses them all.
struct CumulativeChoiceChanceCardData final : ChanceCardData {
  CumulativeChoiceChanceCardData(IUser& user, const CumulativeChoiceCardDescription& description);

  const CumulativeChoiceCardDescription& Description;
  LongData PositiveChoices{*this, "positive_choices", MinLong, MaxLong};  // after this many prizes, the next pick loses
  ListData<ShortData> Stash;          // the prizes picked so far, by their indexes in Description.Rewards
  ListData<ShortData> RewardsBasket;  // how often each of Description.Rewards was picked, also from earlier cards

  int GetChoicesMadeAmount() const { return Stash.Count(); }
  std::int16_t GetRewardSelectionAmount(int index) const { return RewardsBasket[index].Value(); }
  // Returns the prizes that the player has picked, but not received yet.
  std::vector<RewardPointer> PeekRewards() const;

  // Decides how many of the player's picks will win a prize.
  void Activate(IUser& user) override;
  void Deactivate() override;
  // Makes the player's next pick. Returns the prize, which the player receives only when the card is over. Returns null
  // if the pick loses all prizes that they have picked. All further picks then lose, too.
  RewardPointer MakeSelection(IUser& user);
  ChanceCardGrabResult GrabReward(IUser& user) override;

 private:
  void Init();
  void TryReset(IUser& user);
  void StashReward(int index);
  const RewardPointer& RewardAt(int index) const;
};

}  // namespace Zendrik::Shared
