#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

void EquipSkin(IUser& user, std::string_view skinId);
void EquipBackpackSkin(IUser& user, std::string_view skinId);
// These make the action for taking the skin off while it is still worn, and then take it off whatever came of that.
void UnEquipSkin(IUser& user);
void UnEquipBackpackSkin(IUser& user);

// Takes off what was worn first, even the same skin.
struct EquipSkinReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string SkinId;
  bool IsBackpack = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<EquipSkinReward> fields);
};

struct UnEquipSkinReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  bool IsBackpack = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<UnEquipSkinReward> fields);
};

// Chooses the other one. A skin that prefers a gender still has its way.
struct ChangeGenderReward : Singleton<ChangeGenderReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(const GenderDescription& gender) : Gender(gender) {}

    const GenderDescription& Gender;
  };

  AwardResult Award(IUser& user) const override;
};

struct ChangeSkinColorReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::uint8_t color) : Color(color) {}

    std::uint8_t Color;
  };

  std::uint8_t Color = 0;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ChangeSkinColorReward> fields);
};

struct ChangeHairColorReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::uint8_t color) : Color(color) {}

    std::uint8_t Color;
  };

  std::uint8_t Color = 0;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ChangeHairColorReward> fields);
};

// That of the character's present gender.
struct ChangeHairStyleReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::uint8_t styleIndex) : StyleIndex(styleIndex) {}

    std::uint8_t StyleIndex;
  };

  std::uint8_t StyleIndex = 0;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ChangeHairStyleReward> fields);
};

// Changes nothing about a woman.
struct ChangeBeardStyleReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::uint8_t styleIndex) : StyleIndex(styleIndex) {}

    std::uint8_t StyleIndex;
  };

  std::uint8_t StyleIndex = 0;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ChangeBeardStyleReward> fields);
};

}  // namespace Zendrik::Shared
