#pragma once

#include <memory>
#include <vector>

#include "Orvane.Local.Shared/ChanceCards/ChanceCardDescription.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

// A card that has been dealt stays open, also over a restart, until an action closes it.
namespace Zendrik::Shared {

// What taking a card's reward gave.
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

  int SelectionCount;
  bool IsWin;  // every pick would have gone well, however many were made
};

struct ChanceCardData : CompositeData {
  static std::unique_ptr<ChanceCardData> CreateData(IUser& user, const ChanceCardDescription& description);

  const ChanceCardDescription& Description;
  BoolData IsActive{*this, "is_active"};

  // Both do their work whether the card was open or not.
  virtual void Activate(IUser& user);
  virtual void Deactivate();
  // Awards what the card holds, and leaves it open.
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

struct ChoiceChanceCardData final : ChanceCardData {
  explicit ChoiceChanceCardData(const ChoiceChanceCardDescription& description);

  const ChoiceChanceCardDescription& Description;
  IntData SelectedOption;

  // One that the card doesn't have throws an IndexError.
  void Select(int option);
  void Deactivate() override;
  ChanceCardGrabResult GrabReward(IUser& user) override;

 private:
  const ChoiceChanceCardOption& OptionAt(int option) const;
};

struct CumulativeChoiceChanceCardData final : ChanceCardData {
  CumulativeChoiceChanceCardData(IUser& user, const CumulativeChoiceCardDescription& description);

  const CumulativeChoiceCardDescription& Description;
  LongData PositiveChoices{*this, "positive_choices", MinLong, MaxLong};
  ListData<ShortData> Stash;          // the places of the rewards picked in this play
  ListData<ShortData> RewardsBasket;  // how often each reward has been picked, over all plays

  int GetChoicesMadeAmount() const { return Stash.Count(); }
  std::int16_t GetRewardSelectionAmount(int index) const { return RewardsBasket[index].Value(); }
  std::vector<RewardPointer> PeekRewards() const;

  // Starts a new play.
  void Activate(IUser& user) override;
  void Deactivate() override;
  // The reward that has been stashed, or null for the pick that loses the stash and for all after it.
  RewardPointer MakeSelection(IUser& user);
  ChanceCardGrabResult GrabReward(IUser& user) override;

 private:
  void Init();
  void TryReset(IUser& user);
  void StashReward(int index);
  const RewardPointer& RewardAt(int index) const;
};

}  // namespace Zendrik::Shared
