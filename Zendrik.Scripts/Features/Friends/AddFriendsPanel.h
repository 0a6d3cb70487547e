#pragma once

#include "Orvane.DataBinding/Screens/IDataBindingViewAnimation.h"
#include "Zendrik.Scripts/Features/Avatars/PlayerCard.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"

namespace Zendrik::Game {

class CommandManagerModel;
class FacebookSocialFacade;
class FriendsReferalPopUpFacade;

struct AddFriendsListItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsResultAwaiting;
  StringReactivePropertyAsset AvatarId, Nickname;
  StringReactivePropertyAsset Note, AcceptText;  // keys of the texts
  VoidCommandAsset Accept, Decline;

  using Self = AddFriendsListItemModel;
  static constexpr Members<&Self::IsActive, &Self::IsResultAwaiting, &Self::AvatarId, &Self::Nickname, &Self::Note,
                           &Self::AcceptText, &Self::Accept, &Self::Decline>
      DeclareFields;
};

struct AddFriendsListItemViewModel : MultipleViewModel<AddFriendsListItemModel> {
  using MultipleViewModel::MultipleViewModel;

  // Hides the row, but no other row moves up, where the player might press it by mistake.
  void LeavePlace() const { ViewAnimation()->PlayHideAnimation(); }
};

struct AddFriendsPanelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsEmpty;
  RectTransformReactivePropertyAsset Content;
  TooltipInstancerReactivePropertyAsset FacebookTooltip, ShareTooltip;
  Int32ReactivePropertyAsset FacebookConnectionState;
  BooleanReactivePropertyAsset FacebookBlocked, InteractableFacebookSync;
  VoidCommandAsset InviteByDeepLink, InviteByFacebook;

  using Self = AddFriendsPanelModel;
  static constexpr Members<&Self::IsActive, &Self::IsEmpty, &Self::Content, &Self::FacebookTooltip, &Self::ShareTooltip,
                           &Self::FacebookConnectionState, &Self::FacebookBlocked, &Self::InteractableFacebookSync,
                           &Self::InviteByDeepLink, &Self::InviteByFacebook>
      DeclareFields;
};

// The first tab of the friends screen lists the players who want to become friends with this player, and then players
// whom the server suggests. The list isn't updated while the tab is open.
class AddFriendsPanelViewModel : public MultipleViewModel<AddFriendsPanelModel> {
 public:
  AddFriendsPanelViewModel(const ViewParent& parent, FriendsReferalPopUpFacade& referral, Shared::IUser& user,
                           FacebookSocialFacade& social, CommandManagerModel& commands)
      : MultipleViewModel(parent), _referral(referral), _user(user), _social(social), _commands(commands) {}

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override {
    _showing.Stop();
    _rows.ReleaseAll();
  }
  void SetInstanceIsActive(bool isActive) override;
  void ShowTooltips();
  std::vector<std::unique_ptr<IRewardObserver>> RewardsForFriends() const;
  Awaiter<> ShowRows();
  AddFriendsListItemViewModel& AddRow(const PlayerCard& card, bool isSuggestion);
  template <class TRequest>
  Awaiter<> Answer(AddFriendsListItemViewModel& row, std::int64_t publicId);
  void CheckIsEmpty() { Model().IsEmpty.SetValue(_rowsLeft == 0); }
  Awaiter<> FollowSocialNetwork();

  static constexpr double TOTAL_DURATION_SHOW = 1;  // seconds in which the rows of one kind appear

  FriendsReferalPopUpFacade& _referral;
  Shared::IUser& _user;
  FacebookSocialFacade& _social;
  CommandManagerModel& _commands;
  TooltipRewardUpdater _facebookTooltipUpdater{Model().FacebookTooltip}, _shareTooltipUpdater{Model().ShareTooltip};
  ViewModelPool<AddFriendsListItemViewModel> _rows{
      [this] { return std::make_unique<AddFriendsListItemViewModel>(Model().Content); }};
  int _rowsLeft = 0;  // those that the player hasn't answered yet
  Framework::Tasks _showing;
};

}  // namespace Zendrik::Game
