#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Moves an item by some grades, no further than it has any.
struct EquipmentGradeReward : Reward {
  struct Result : IAwardResult {
    Result(const EquipmentDescription& equipment, int grade) : Equipment(equipment), Grade(grade) {}

    const EquipmentDescription& Equipment;
    int Grade;  // the step that was asked for
  };

  std::string Equipment;
  AmountPointer Grade;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<EquipmentGradeReward> fields);
};

// Gives an item the nearest grade that it has.
struct EquipmentSetGradeReward : Reward {
  struct Result : IAwardResult {
    Result(const EquipmentDescription& equipment, int grade) : Equipment(equipment), Grade(grade) {}

    const EquipmentDescription& Equipment;
    int Grade;  // the index that was asked for
  };

  std::string Equipment;
  AmountPointer Grade;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<EquipmentSetGradeReward> fields);
};

// Counts an item as completed once more.
struct EquipmentCollectionSetCompletionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::string itemId) : ItemId(std::move(itemId)) {}

    std::string ItemId;
  };

  std::string ItemId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<EquipmentCollectionSetCompletionReward> fields);
};

struct EquipmentCollectionMoveNextReward : Singleton<EquipmentCollectionMoveNextReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Marks the reward of the current set as claimed.
struct EquipmentCollectionClaimedReward : Singleton<EquipmentCollectionClaimedReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
