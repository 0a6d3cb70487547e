#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// Lets the character wear this skin, which is a costume.
void EquipSkin(IUser& user, std::string_view skinId);
void EquipBackpackSkin(IUser& user, std::string_view skinId);
// Take the skin off, if the character wears one. A skin can have a price and a reward for this: its action
// UnEquipSkinActionId.
void UnEquipSkin(IUser& user);
void UnEquipBackpackSkin(IUser& user);

// Lets the character wear a skin. If it wears one already, this is taken off first, even if it is the same.
struct EquipSkinReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  std::string SkinId;
  bool IsBackpack = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<EquipSkinReward> fields);
};

// Takes the character's skin off. If IsBackpack is true, takes the skin of the backpack off instead.
struct UnEquipSkinReward : Reward {
  struct Result : SharedResult<Result, IAwardResult> {};

  bool IsBackpack = false;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<UnEquipSkinReward> fields);
};

// Changes the gender that the player has chosen to the other one. If the character wears a costume that is only for men
// or only for women, this can't be seen until the costume is taken off.
struct ChangeGenderReward : Singleton<ChangeGenderReward, Reward> {
  struct Result : IAwardResult {
    explicit Result(const GenderDescription& gender) : Gender(gender) {}

    const GenderDescription& Gender;
  };

  AwardResult Award(IUser& user) const override;
};

// Changes the colour of the character's own skin, not of a costume.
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

// Changes the hair style for the character's current gender. The other gender keeps its own.
struct ChangeHairStyleReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::uint8_t styleIndex) : StyleIndex(styleIndex) {}

    std::uint8_t StyleIndex;
  };

  std::uint8_t StyleIndex = 0;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ChangeHairStyleReward> fields);
};

// Changes the character's beard. This has no effect on a woman.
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
