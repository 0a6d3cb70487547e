#pragma once

#include <string>

#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// These rewards don't check whether the card is active. That is what ChanceCardActivityRequirement is for.
namespace Zendrik::Shared {

// Met while the card is active: it has been dealt, and the player hasn't got what it holds.
struct ChanceCardActivityRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const Shared::ChanceCardDescription& card) : ChanceCardDescription(card) {}
    const Shared::ChanceCardDescription& ChanceCardDescription;
  };

  std::string ChanceId;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<ChanceCardActivityRequirement> fields);
};

// Deals a chance card to the player if State is true, and closes it if State is false.
struct SetChanceCardActivityReward : Reward {
  struct Result : IAwardResult {
    Result(const ChanceCardDescription& chance, bool state) : Chance(chance), State(state) {}
    const ChanceCardDescription& Chance;
    bool State;
  };

  AmountPointer ChanceIndex;  // the card's position in ChanceCardsHelper::ALL_CARDS
  bool State = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetChanceCardActivityReward> fields);
};

// The player gets the reward of the answer later, by a GrabChanceCardReward.
struct SelectChoiceCardReward : Reward {
  struct Result : IAwardResult {
    Result(std::string chanceId, int option) : ChanceId(std::move(chanceId)), Option(option) {}
    std::string ChanceId;
    int Option;
  };

  std::string ChanceId;
  int Option = 0;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SelectChoiceCardReward> fields);
};

// Turns over one of the cards that lie face down. SuccessResult means that it was a prize, FailureResult that the
// player has lost all prizes of this card.
struct CumulativeChoiceCardMakeSelectionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CumulativeChoiceCardDescription& chance) : Chance(chance) {}
    const CumulativeChoiceCardDescription& Chance;
  };
  struct SuccessResult : Result {
    SuccessResult(const CumulativeChoiceCardDescription& chance, RewardPointer reward)
        : Result(chance), Reward(std::move(reward)) {}
    RewardPointer Reward;  // the prize; the player gets it later, by a GrabChanceCardReward
  };
  struct FailureResult : Result {
    using Result::Result;
  };

  std::string ChanceId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CumulativeChoiceCardMakeSelectionReward> fields);
};

// Gives the player what the card holds: its reward, that of the selected answer, or all prizes picked so far.
struct GrabChanceCardReward : Reward {
  struct Result : IAwardResult {
    Result(std::string chanceId, ChanceCardGrabResult grab)
        : ChanceId(std::move(chanceId)), ChanceCardGrabAwardResult(std::move(grab)) {}
    std::string ChanceId;
    ChanceCardGrabResult ChanceCardGrabAwardResult;

    void ForEachChild(FunctionRef<void(const IAwardResult&)> visit) const override;
  };

  std::string ChanceId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<GrabChanceCardReward> fields);
};

}  // namespace Zendrik::Shared
