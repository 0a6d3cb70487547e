#pragma once

#include "Engine/Animation/Animation.h"
#include "Orvane.DataBinding/Models/ModelAsset.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemChain.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Session/Time/ProgressHelper.h"

namespace Zendrik::Game {

using namespace DataBinding;

// Each variant of the reward screen uses only some of these members.
struct UniversalRewardScreenModel : RewardRowsModel {
  BooleanReactivePropertyAsset IsActive, IsActiveScroll;
  StringReactivePropertyAsset TitleKey, DescriptionKey;
  ReferenceProperty<Engine::Animation> Animation;

  Int32ReactivePropertyAsset CollectStateGroup;  // 1 if the reward is collected without a click
  DoubleReactivePropertyAsset AutoCloseProgress;
  ReferenceProperty<FlaggedButton> IsActiveAutoCollectButton;

  BooleanReactivePropertyAsset IsBannerActive;  // the reward comes from an event or a gift that has a banner
  SpriteReactivePropertyAsset Banner;
  StringReactivePropertyAsset PlayerName, EnemyName, PlayerAvatar, EnemyAvatar;  // after a fight with another player

  VoidCommandAsset Collect, SkipAnimation;
  VoidCommandAsset ShowContent;  // raised by the animation when the items have to appear

  float AutoCollectSeconds = ProgressHelper::SecondsToRead;
  IconSizeType CounterIconSize = IconSizeType::Large;
  IconSizeType ItemPackIconSize = IconSizeType::Large;

  using Self = UniversalRewardScreenModel;
  static constexpr MembersAfter<RewardRowsModel, &Self::IsActive, &Self::IsActiveScroll, &Self::TitleKey,
                                &Self::DescriptionKey, &Self::Animation, &Self::CollectStateGroup,
                                &Self::AutoCloseProgress, &Self::IsActiveAutoCollectButton, &Self::IsBannerActive,
                                &Self::Banner, &Self::PlayerName, &Self::EnemyName, &Self::PlayerAvatar,
                                &Self::EnemyAvatar, &Self::Collect, &Self::SkipAnimation, &Self::ShowContent,
                                &Self::AutoCollectSeconds, &Self::CounterIconSize, &Self::ItemPackIconSize>
      DeclareFields{};
};

}  // namespace Zendrik::Game
