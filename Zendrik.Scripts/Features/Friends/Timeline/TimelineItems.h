#pragma once

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"

namespace Zendrik::Shared {
struct MailWithUserData;
struct RewardMailData;
}  // namespace Zendrik::Shared

// The rows of the timeline. Each of them copies what it shows from a mail, because the mail may be destroyed while the
// row is shown.
namespace Zendrik::Game {

struct TimelineItemViewDescription;

struct ActionItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsActiveResourceIcon;
  StringReactivePropertyAsset Description, TimeAgo, Name, AvatarId, ResourceId;
  SpriteReactivePropertyAsset ActivityIcon;
  Int64ReactivePropertyAsset ResourcesValue;
  ReferenceProperty<Game::TooltipInstancer> TooltipInstancer;

  using Self = ActionItemModel;
  static constexpr Members<&Self::IsActive, &Self::IsActiveResourceIcon, &Self::Description, &Self::TimeAgo,
                           &Self::Name, &Self::AvatarId, &Self::ResourceId, &Self::ActivityIcon, &Self::ResourcesValue,
                           &Self::TooltipInstancer>
      DeclareFields;
};

// A row that says what another player has done, such as a raid.
class ActionItemViewModel : public MultipleViewModel<ActionItemModel> {
 public:
  ActionItemViewModel(const ViewParent& parent, const Shared::MailWithUserData& mail, Shared::IUser& user);
  ~ActionItemViewModel() override;

 private:
  void HandleInstanceCreation() override;
  Awaiter<> LoadLook();

  std::string _iconId;
  Ref<TimelineItemViewDescription> _look;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

struct RewardItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, CanClaim;
  StringReactivePropertyAsset TimeAgo, Name, AvatarId;
  RectTransformReactivePropertyAsset AwardContent;
  VoidCommandAsset Claim;

  using Self = RewardItemModel;
  static constexpr Members<&Self::IsActive, &Self::CanClaim, &Self::TimeAgo, &Self::Name, &Self::AvatarId,
                           &Self::AwardContent, &Self::Claim>
      DeclareFields;
};

// A row with a gift from a friend, which the player can collect.
class RewardItemViewModel : public MultipleViewModel<RewardItemModel> {
 public:
  RewardItemViewModel(const ViewParent& parent, const Shared::RewardMailData& mail, Shared::IUser& user);

  const std::int64_t ID;

 private:
  void HandleInstanceCreation() override;

  std::vector<std::unique_ptr<CounterItemViewModel>> _counters;
};

}  // namespace Zendrik::Game
