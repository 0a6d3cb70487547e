#pragma once

#include <set>

#include "Zendrik.Scripts/Features/Avatars/PlayerCard.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"

namespace Zendrik::Game {

class CommandManagerModel;
class FacebookSocialFacade;
class FriendsReferalPopUpFacade;

struct AddFriendsListItemModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsResultAwaiting, IsAnswered;
  StringReactivePropertyAsset AvatarId, Nickname;
  StringReactivePropertyAsset Note, AcceptText;  // terms
  VoidCommandAsset Accept, Decline;

  using Self = AddFriendsListItemModel;
  static constexpr Members<&Self::IsActive, &Self::IsResultAwaiting, &Self::IsAnswered, &Self::AvatarId,
                           &Self::Nickname, &Self::Note, &Self::AcceptText, &Self::Accept, &Self::Decline>
      DeclareFields;
};

struct AddFriendsListItemViewModel : MultipleViewModel<AddFriendsListItemModel> {
  using MultipleViewModel::MultipleViewModel;

  std::int64_t PublicId = 0;
};

struct AddFriendsPanelModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsEmpty;
  RectTransformReactivePropertyAsset Content;
  TooltipInstancerReactivePropertyAsset FacebookTooltip, ShareTooltip;
  Int32ReactivePropertyAsset FacebookConnectionState;
  BooleanReactivePropertyAsset FacebookBlocked, InteractableFacebookSync;
  StringReactivePropertyAsset FindText;  // a term
  VoidCommandAsset InviteByDeepLink, InviteByFacebook;

  using Self = AddFriendsPanelModel;
  static constexpr Members<&Self::IsActive, &Self::IsEmpty, &Self::Content, &Self::FacebookTooltip, &Self::ShareTooltip,
                           &Self::FacebookConnectionState, &Self::FacebookBlocked, &Self::InteractableFacebookSync,
                           &Self::FindText, &Self::InviteByDeepLink, &Self::InviteByFacebook>
      DeclareFields;
};

// The two ways to get friends, then those who ask to be one and those whom the server suggests. A suggested player is
// asked in turn. A row that has been answered says what has come of it, and keeps its place until the list is opened
// anew: the next row would move under the finger. So whoever comes while it is open, as a new friend may too, comes
// last.
class AddFriendsPanelViewModel : public MultipleViewModel<AddFriendsPanelModel> {
 public:
  AddFriendsPanelViewModel(const ViewParent& parent, FriendsReferalPopUpFacade& referral, Shared::IUser& user,
                           FacebookSocialFacade& social, CommandManagerModel& commands)
      : MultipleViewModel(parent), _referral(referral), _user(user), _social(social), _commands(commands) {}

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override { _rows.ReleaseAll(); }
  void ShowTooltips();
  // Gives a row to everybody who has none yet, and asks again about those who are listed anew.
  std::vector<AddFriendsListItemViewModel*> TakeIn();
  void ShowNew();
  // Null without one.
  AddFriendsListItemViewModel* RowOf(std::int64_t publicId) const;
  AddFriendsListItemViewModel& AddRow(std::int64_t publicId, const PlayerCard& card);
  template <class TRequest>
  Awaiter<> Answer(AddFriendsListItemViewModel& row);
  Awaiter<> FindFriends();
  Awaiter<> FollowSocialNetwork();

  FriendsReferalPopUpFacade& _referral;
  Shared::IUser& _user;
  FacebookSocialFacade& _social;
  CommandManagerModel& _commands;
  TooltipRewardUpdater _facebookTooltipUpdater{Model().FacebookTooltip}, _shareTooltipUpdater{Model().ShareTooltip};
  ViewModelPool<AddFriendsListItemViewModel> _rows{
      [this] { return std::make_unique<AddFriendsListItemViewModel>(Model().Content); }};
  std::set<std::int64_t> _friends;                // who need no row
  AddFriendsListItemViewModel* _found = nullptr;  // the latest
  bool _hasFoundNobody = true;                    // said until the next search is possible
};

}  // namespace Zendrik::Game
