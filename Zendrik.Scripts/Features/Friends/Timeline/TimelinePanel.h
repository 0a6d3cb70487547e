#pragma once

#include "Engine/Interface/ScrollView.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineItems.h"

namespace Zendrik::Game {

class TimelinePanelMails;

struct TimelinePanelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, HasRewardItems;
  RectTransformReactivePropertyAsset RewardContent, TimlineContent;
  StringReactivePropertyAsset CollectAllText;
  Int32ReactivePropertyAsset StateIndex;  // 1 while it is empty
  VoidCommandAsset ClaimAll;

  using Self = TimelinePanelModel;
  static constexpr Members<&Self::IsActive, &Self::HasRewardItems, &Self::RewardContent, &Self::TimlineContent,
                           &Self::CollectAllText, &Self::StateIndex, &Self::ClaimAll>
      DeclareFields;
};

// Lists the mail that is there when its view is made, and marks it as read.
class TimelinePanelViewModel : public MultipleViewModel<TimelinePanelModel> {
 public:
  TimelinePanelViewModel(const ViewParent& parent, Shared::IUser& user, TimelinePanelMails& mails)
      : MultipleViewModel(parent), _user(user), _mails(mails) {}

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void ShowActions();
  void OnScrolled(Engine::Vector2 position);
  Awaiter<> ClaimAsync(RewardItemViewModel& gift);
  void UpdateClaimAllButton();

  Shared::IUser& _user;
  TimelinePanelMails& _mails;
  std::vector<std::unique_ptr<ActionItemViewModel>> _actions;
  std::size_t _shownActions = 0;
  Ref<Engine::ScrollView> _list;
  std::vector<std::unique_ptr<RewardItemViewModel>> _gifts;
};

}  // namespace Zendrik::Game
