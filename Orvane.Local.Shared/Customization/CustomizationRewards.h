#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Orvane.Local.Shared/Customization/Genders.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

void EquipSkin(IUser& user, std::string_view skinId);
void EquipBackpackSkin(IUser& user, std::string_view skinId);
// A skin can have a price and a reward for taking it off: its action UnEquipSkinActionId.
void UnEquipSkin(IUser& user);
void UnEquipBackpackSkin(IUser& user);

// If the character wears a skin already, that one is taken off first, even if it is the same.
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

// While the character wears a costume that is only for men or only for women, the change can't be seen.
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

// The other gender keeps its own hair style.
struct ChangeHairStyleReward : Reward {
  struct Result : IAwardResult {
    explicit Result(std::uint8_t styleIndex) : StyleIndex(styleIndex) {}

    std::uint8_t StyleIndex;
  };

  std::uint8_t StyleIndex = 0;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<ChangeHairStyleReward> fields);
};

// This has no effect on a woman.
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
