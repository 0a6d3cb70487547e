#pragma once

#include <string>

#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Upgrades a piece of equipment: {"equipment_grade": ["equipment_hat", 1]} raises it by one grade. A negative number
// lowers it. It stops at its first or last grade.
struct EquipmentGradeReward : Reward {
  struct Result : IAwardResult {
    Result(const EquipmentDescription& equipment, int grade) : Equipment(equipment), Grade(grade) {}

    const EquipmentDescription& Equipment;
    int Grade;  // by how many grades it was to change, even if it has stopped earlier
  };

  std::string Equipment;
  AmountPointer Grade;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<EquipmentGradeReward> fields);
};

// If the piece of equipment has no such grade, it gets its first or last one.
struct EquipmentSetGradeReward : Reward {
  struct Result : IAwardResult {
    Result(const EquipmentDescription& equipment, int grade) : Equipment(equipment), Grade(grade) {}

    const EquipmentDescription& Equipment;
    int Grade;  // the grade that it was to get, even if there is no such grade
  };

  std::string Equipment;
  AmountPointer Grade;

  AwardResult Award(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<EquipmentSetGradeReward> fields);
};

// An upgrade that leads a piece of equipment, such as the hat, to the next set gives this reward. It counts these
// upgrades, so that the game knows when a set is complete.
struct EquipmentCollectionSetCompletionReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::string itemId) : ItemId(std::move(itemId)) {}

    std::string ItemId;
  };

  std::string ItemId;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<EquipmentCollectionSetCompletionReward> fields);
};

// If there is no next set of equipment, nothing changes.
struct EquipmentCollectionMoveNextReward : Singleton<EquipmentCollectionMoveNextReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

// Remembers that the player has got the reward for the current set of equipment, so that they get it only once.
struct EquipmentCollectionClaimedReward : Singleton<EquipmentCollectionClaimedReward, Reward> {
  struct Result : SharedResult<Result, IAwardResult> {};

  AwardResult Award(IUser& user) const override;
};

}  // namespace Zendrik::Shared
