#pragma once

#include <deque>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Store/Promotions/ReferralPopup.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/Dialogs/UniversalConfirmPopup.h"

namespace DataBinding {
class StateElementBase;
}
namespace Zendrik::Shared {
struct CounterReward;
}

// The popup in which the player can invite friends. Use the FriendsReferalPopUpFacade to open it.
namespace Zendrik::Game {

class AnalyticsModel;
class CounterImage;
class DeepLinkFacebookSharingService;
class FacebookSocialFacade;
class FriendDeepLinkController;
class PopupManager;
class SharingService;
class TooltipInstancer;

// A popup that explains how to invite friends.
struct FriendTipsPopUpViewModel : BackButtonViewModel<> {
  using BackButtonViewModel::BackButtonViewModel;
};

struct FriendTipsPopUpUIComponent : ViewComponent {
  std::vector<Ref<Engine::Button>> CloseButtons;

  static void DeclareFields(Framework::Fields<FriendTipsPopUpUIComponent> fields);
};

struct FriendTipsPopUpView : ActivationView<FriendTipsPopUpViewModel, FriendTipsPopUpUIComponent> {
  using ActivationView::ActivationView;
  void BindViewModel() override;
};

struct FriendTipsPopUpFactory : ViewFactory<FriendTipsPopUpUIComponent, FriendTipsPopUpViewModel, FriendTipsPopUpView> {
};

class FriendsReferalPopUpNViewModel : public BlurViewModel<> {
 public:
  FriendsReferalPopUpNViewModel(BlurController& blur, Shared::IUser& user, FacebookSocialFacade& social,
                                FriendDeepLinkController& links, FriendTipsPopUpFactory& tipsFactory,
                                FriendTipsPopUpViewModel& tips, DeepLinkFacebookSharingService& socialSharing,
                                SharingService& sharing, AnalyticsModel& analytics);

  Shared::IUser& User;
  const std::int64_t TargetNumber;             // how many friends the last reward requires
  Property<std::int64_t> Invited, StepsTaken;  // how many friends have come, and how many rewards were given
  Property<bool> FbConnectedField, FacebookButtonInteractable;
  Property<bool> ActiveInviteButtonField{true};  // false while a link is being made

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  Awaiter<> ShowInfo();
  Awaiter<> FaceBookConnect();
  // Invite copies the player's link to the clipboard, and lets the system share it.
  Awaiter<> Invite();
  Awaiter<> FacebookInvite();

 private:
  void HandleBackButton() override { Close(); }
  Awaiter<std::optional<std::string>> CreateLink();
  void UpdateProgress();

  FacebookSocialFacade& _social;
  FriendDeepLinkController& _links;
  SingletonPopUpNViewModelLifeCycleFacade<FriendTipsPopUpFactory> _tips;
  DeepLinkFacebookSharingService& _socialSharing;
  SharingService& _sharing;
  AnalyticsModel& _analytics;
  std::deque<Shared::SharedDataObserver> _observers;
};

struct InvitationRewardModel : ModelAsset {
  BooleanReactivePropertyAsset IsAwarded;

  static constexpr Members<&InvitationRewardModel::IsAwarded> DeclareFields{};
};

struct InvitationRewardViewModel : ExistingViewModel<InvitationRewardModel> {
  using ExistingViewModel::ExistingViewModel;
};

// The place in the popup that shows the reward for one more invited friend.
struct ReferralRewardItemUIComponent : Engine::Component {
  Ref<CounterImage> Icon;
  Ref<Engine::Text> Amount;

  static void DeclareFields(Framework::Fields<ReferralRewardItemUIComponent> fields);
};

struct FriendsReferalPopUpUIComponent : UIWindowComponent {
  Ref<Engine::Text> ReferalValueInfo;
  Ref<DataBinding::StateElementBase> ConnectedStateGroup;
  Ref<Engine::Button> InfoButton, ConnectButton, InviteFBButton, InviteButton;
  std::vector<Ref<Engine::Button>> CloseButtons;
  Ref<Engine::Object> RewardItems, FacebookBlocked;
  Ref<Engine::Image> FillImage;
  Ref<Game::TooltipInstancer> TooltipInstancer;

  static void DeclareFields(Framework::Fields<FriendsReferalPopUpUIComponent> fields);
};

class FriendsReferalPopUpView : public BlurView<FriendsReferalPopUpNViewModel, FriendsReferalPopUpUIComponent> {
 public:
  using BlurView::BlurView;

 private:
  void BindViewModel() override;
  void Activate() override;
  void ShowSteps();
  void ShowReward(const Shared::CounterReward& reward, const ReferralRewardItemUIComponent& place);
  void ShowProgress();
  void FillTooltip(std::int64_t invited, std::int64_t target);
  Awaiter<> FillTo(float share);

  std::deque<InvitationRewardViewModel> _steps;
  Bindings _filling;
};

struct FriendsReferalPopUpFactory
    : ViewFactory<FriendsReferalPopUpUIComponent, FriendsReferalPopUpNViewModel, FriendsReferalPopUpView> {};

// If the player has used another player's link that isn't valid anymore, a question appears: whether the player wants
// to invite friends by a link of their own.
class FriendsReferalPopUpFacade : public IStartable, public IReferralPopup, Bindings {
 public:
  FriendsReferalPopUpFacade(FriendsReferalPopUpFactory& factory, FriendsReferalPopUpNViewModel& viewModel,
                            FriendDeepLinkController& links, PopupManager& popups, UniversalConfirmPopupFacade& confirm)
      : _viewModel(viewModel), _popup(factory, viewModel), _links(links), _popups(popups), _confirm(confirm) {}

  void Start() override;
  // Completes when the player has closed the popup.
  Awaiter<> ShowReferralPopup() override;
  void Open() { Forget(ShowReferralPopup()); }

 private:
  Awaiter<> OfferOwnLink();

  FriendsReferalPopUpNViewModel& _viewModel;
  SingletonPopUpNViewModelLifeCycleFacade<FriendsReferalPopUpFactory> _popup;
  FriendDeepLinkController& _links;
  PopupManager& _popups;
  UniversalConfirmPopupFacade& _confirm;
};

}  // namespace Zendrik::Game
