#pragma once

#include <string>

#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

// The moves of a chance card, for the configuration's actions. None but the requirement asks whether the card is open,
// and a card of the wrong kind throws an InvalidCastError.
namespace Zendrik::Shared {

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

// Deals a card, or closes it.
struct SetChanceCardActivityReward : Reward {
  struct Result : IAwardResult {
    Result(const ChanceCardDescription& chance, bool state) : Chance(chance), State(state) {}
    const ChanceCardDescription& Chance;
    bool State;
  };

  AmountPointer ChanceIndex;  // in ChanceCardsHelper::ALL_CARDS
  bool State = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetChanceCardActivityReward> fields);
};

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

struct CumulativeChoiceCardMakeSelectionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const CumulativeChoiceCardDescription& chance) : Chance(chance) {}
    const CumulativeChoiceCardDescription& Chance;
  };
  struct SuccessResult : Result {
    SuccessResult(const CumulativeChoiceCardDescription& chance, RewardPointer reward)
        : Result(chance), Reward(std::move(reward)) {}
    RewardPointer Reward;  // stashed, not yet awarded
  };
  struct FailureResult : Result {
    using Result::Result;
  };

  std::string ChanceId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CumulativeChoiceCardMakeSelectionReward> fields);
};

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
