#pragma once

#include "Engine/Interface/ScrollView.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineItems.h"

namespace Zendrik::Shared {
struct MailData;
}

namespace Zendrik::Game {

class TimelinePanelMails;

struct TimelinePanelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, HasRewardItems;
  RectTransformReactivePropertyAsset RewardContent, TimlineContent;
  StringReactivePropertyAsset CollectAllText;
  Int32ReactivePropertyAsset StateIndex;  // 1 if there are no mails, otherwise 0
  VoidCommandAsset ClaimAll;

  using Self = TimelinePanelModel;
  static constexpr Members<&Self::IsActive, &Self::HasRewardItems, &Self::RewardContent, &Self::TimlineContent,
                           &Self::CollectAllText, &Self::StateIndex, &Self::ClaimAll>
      DeclareFields;
};

// The second tab of the friends screen. It lists the mails that the player has at the moment when the tab is opened,
// and marks them as read.
class TimelinePanelViewModel : public MultipleViewModel<TimelinePanelModel> {
 public:
  TimelinePanelViewModel(const ViewParent& parent, Shared::IUser& user, TimelinePanelMails& mails)
      : MultipleViewModel(parent), _user(user), _mails(mails) {}

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void AddRow(const Shared::MailData& mail);
  void ShowActions();
  void OnScrolled(Engine::Vector2 position);
  Awaiter<> ClaimAsync(RewardItemViewModel& gift);
  void UpdateClaimAllButton();

  Shared::IUser& _user;
  TimelinePanelMails& _mails;
  std::vector<std::unique_ptr<ActionItemViewModel>> _actions;
  std::size_t _shownActions = 0;  // how many of _actions have a view
  Ref<Engine::ScrollView> _list;
  std::vector<std::unique_ptr<RewardItemViewModel>> _gifts;
};

}  // namespace Zendrik::Game
