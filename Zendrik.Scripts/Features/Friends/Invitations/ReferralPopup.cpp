#include "Zendrik.Scripts/Features/Friends/Invitations/ReferralPopup.h"

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Log/Logger.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/ServerAmounts.h"
#include "Orvane.Local.Shared/Users/UserStatistics.h"
#include "Zendrik.Scripts/Features/Friends/Invitations/FriendLink.h"
#include "Zendrik.Scripts/Features/Friends/Invitations/InvitationRewards.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Interface/ValueViews/CounterIcons.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Links/Invitations.h"

namespace Zendrik::Game {
namespace {

const Register<FriendTipsPopUpUIComponent, ReferralRewardItemUIComponent, FriendsReferalPopUpUIComponent> classes;
const Services<FriendTipsPopUpViewModel, FriendTipsPopUpFactory, FriendsReferalPopUpNViewModel,
               FriendsReferalPopUpFactory, FriendsReferalPopUpFacade>
    services;

Shared::LongData& InvitedFriendsOf(Shared::IUser& user) {
  return user.ReadOnly().Statistics[Shared::UserStatisticDescription::Enum().InvitedFriendsCount];
}

bool IsInvitedFriends(const Shared::AmountPointer& amount) {
  const auto* const statistic = dynamic_cast<const Shared::StatisticAmount*>(amount.get());
  return statistic && statistic->Statistic == "invited_friends_count";
}

// A reward may require that the player has invited, for example, 10 friends. Returns this amount (10), on whichever
// side of the comparison it stands.
const Shared::Amount* RequiredFriends(const Shared::AmountRequirement& comparison) {
  if (IsInvitedFriends(comparison.First)) return comparison.Second.get();
  if (IsInvitedFriends(comparison.Second)) return comparison.First.get();
  return nullptr;
}

std::int64_t FriendsForLastStep(Shared::IUser& user) {
  const std::vector<const Shared::ActionDescription*> steps = InvitationSteps(user);
  if (steps.empty()) return 0;  // there are no rewards
  // The requirement for the reward may have several parts.
  const auto* const comparison = Shared::TryGet<Shared::AmountRequirement>(
      *steps.back()->Requirement, [](const auto& part) { return RequiredFriends(part) != nullptr; });
  return comparison ? RequiredFriends(*comparison)->GetLong(user) : 0;
}

// A reward may consist of several parts, but the popup has room for only one.
const Shared::CounterReward* ShownPartOf(const Shared::Reward& reward) {
  return Shared::TryGet<Shared::CounterReward>(
      reward, [](const Shared::CounterReward& part) { return part.Counter == "energy" || part.Counter == "supply"; });
}

}  // namespace

void FriendTipsPopUpUIComponent::DeclareFields(Framework::Fields<FriendTipsPopUpUIComponent> fields) {
  Members<&FriendTipsPopUpUIComponent::CloseButtons>()(fields);
}

void FriendTipsPopUpView::BindViewModel() {
  for (const Ref<Engine::Button>& button : Instance().CloseButtons) OnClick(button, [this] { ViewModel().Close(); });
}

FriendsReferalPopUpNViewModel::FriendsReferalPopUpNViewModel(
    BlurController& blur, Shared::IUser& user, FacebookSocialFacade& social, FriendDeepLinkController& links,
    FriendTipsPopUpFactory& tipsFactory, FriendTipsPopUpViewModel& tips, DeepLinkFacebookSharingService& socialSharing,
    SharingService& sharing, AnalyticsModel& analytics)
    : BlurViewModel(blur),
      User(user),
      TargetNumber(FriendsForLastStep(user)),
      _social(social),
      _links(links),
      _tips(tipsFactory, tips),
      _socialSharing(socialSharing),
      _sharing(sharing),
      _analytics(analytics) {
  _observers.emplace_back(InvitedFriendsOf(user), [this] { UpdateProgress(); });
  _observers.emplace_back(StepsTakenOf(user), [this] { UpdateProgress(); });
  _observers.emplace_back(user.GetCounter("fb_connected_ts"), [this] { UpdateProgress(); });
}

Awaiter<> FriendsReferalPopUpNViewModel::Activate() {
  UpdateProgress();
  FacebookButtonInteractable.SetValue(_social.IsAvailable());
  return BlurViewModel::Activate();
}

Awaiter<> FriendsReferalPopUpNViewModel::Deactivate() {
  _tips.RemovePopUp();
  return BlurViewModel::Deactivate();
}

void FriendsReferalPopUpNViewModel::UpdateProgress() {
  Invited.SetValue(InvitedFriendsOf(User).Value());
  StepsTaken.SetValue(StepsTakenOf(User).Amount());
  FbConnectedField.SetValue(User.GetCounter("fb_connected_ts").Amount() > 0);
}

Awaiter<> FriendsReferalPopUpNViewModel::ShowInfo() {
  (co_await _tips.CreatePopUp())->Open();
}

Awaiter<> FriendsReferalPopUpNViewModel::FaceBookConnect() {
  co_await _social.LogIn();
}

Awaiter<std::optional<std::string>> FriendsReferalPopUpNViewModel::CreateLink() {
  if (!ActiveInviteButtonField.Value()) co_return std::nullopt;  // another link is being created
  ActiveInviteButtonField.SetValue(false);
  const auto link = co_await _links.CreateLink();
  ActiveInviteButtonField.SetValue(true);
  if (link.IsRight()) co_return link.AsRight();

  Engine::Logger::LogWarning("createLinkResult: '" + link.AsLeft() + "'");
  co_return std::nullopt;
}

Awaiter<> FriendsReferalPopUpNViewModel::Invite() {
  const std::optional<std::string> link = co_await CreateLink();
  if (!link) co_return;
  _analytics.SendDeeplinkGenerate();
  Engine::Application::Current().CopyToClipboard(*link);
  _sharing.ShareText(*link);
  _analytics.SendDeeplinkCopyToClipboard();
}

Awaiter<> FriendsReferalPopUpNViewModel::FacebookInvite() {
  // A sign-in is valid only for some time, so the player may have to sign in again.
  const bool isSignedIn = co_await _social.LogIn();
  if (!isSignedIn) {
    Engine::Logger::LogWarning(
        "FacebookInviteAsync: Failed to generate link: SocialType.Facebook connection is not valid", "facebook");
    co_return;
  }
  const std::optional<std::string> link = co_await CreateLink();
  if (link) co_await _socialSharing.ShareLink(*link);
}

void ReferralRewardItemUIComponent::DeclareFields(Framework::Fields<ReferralRewardItemUIComponent> fields) {
  using Self = ReferralRewardItemUIComponent;
  Members<&Self::Icon, &Self::Amount>()(fields);
}

void FriendsReferalPopUpUIComponent::DeclareFields(Framework::Fields<FriendsReferalPopUpUIComponent> fields) {
  using Self = FriendsReferalPopUpUIComponent;
  MembersAfter<UIWindowComponent, &Self::ReferalValueInfo, &Self::ConnectedStateGroup, &Self::InfoButton,
               &Self::ConnectButton, &Self::InviteFBButton, &Self::InviteButton, &Self::CloseButtons,
               &Self::RewardItems, &Self::FacebookBlocked, &Self::FillImage, &Self::TooltipInstancer>()(fields);
}

void FriendsReferalPopUpView::BindViewModel() {
  FriendsReferalPopUpUIComponent& popup = Instance();
  OnClick(popup.ConnectButton, [this] { Forget(ViewModel().FaceBookConnect()); });
  OnClick(popup.InviteFBButton, [this] { Forget(ViewModel().FacebookInvite()); });
  OnClick(popup.InviteButton, [this] { Forget(ViewModel().Invite()); });
  OnClick(popup.InfoButton, [this] { Forget(ViewModel().ShowInfo()); });
  for (const Ref<Engine::Button>& button : popup.CloseButtons) OnClick(button, [this] { ViewModel().Close(); });

  Follow(ViewModel().ActiveInviteButtonField,
         [&popup](bool canInvite) { popup.InviteButton->SetInteractable(canInvite); });
  Follow(ViewModel().FbConnectedField,
         [&popup](bool isConnected) { popup.ConnectedStateGroup->SetState(isConnected ? 1 : 0); });
  Follow(ViewModel().FacebookButtonInteractable, [&popup](bool isAvailable) {
    popup.InviteFBButton->SetInteractable(isAvailable);
    popup.ConnectButton->SetInteractable(isAvailable);
    popup.FacebookBlocked->SetActive(!isAvailable);
  });
  ShowSteps();
  Follow(ViewModel().Invited, [this](std::int64_t) { ShowProgress(); });
}

void FriendsReferalPopUpView::Activate() {
  BlurView::Activate();
  Instance().FillImage->SetFillAmount(0);
  ShowProgress();
}

// The steps are the rewards for the first invited friend, for the second, and so on.
void FriendsReferalPopUpView::ShowSteps() {
  const std::vector<const Shared::ActionDescription*> steps = InvitationSteps(ViewModel().User);
  Instance().RewardItems->Parent()->SetActive(!steps.empty());  // the card with the rewards and their progress
  const auto places = Instance().RewardItems->FindAllInChildren<ReferralRewardItemUIComponent>(Engine::Search::All);
  for (std::size_t i = 0; i < places.size(); ++i) {
    // A reward may bring both energy and supplies, but its place shows only one of the two.
    const Shared::CounterReward* const reward = i < steps.size() ? ShownPartOf(*steps[i]->Reward) : nullptr;
    places[i]->Owner().SetActive(reward != nullptr);

    // Mark the rewards that the player has already got: StepsTaken is their number. The UIBindingBrain, a component of
    // the place, shows what step.Model() says. _steps is a deque, so `step` stays valid.
    InvitationRewardViewModel& step = _steps.emplace_back(*places[i]->Owner().Find<UIBindingBrain>());
    Follow(ViewModel().StepsTaken,
           [&step, i](std::int64_t stepsTaken) { step.Model().IsAwarded.SetValue(std::cmp_less(i, stepsTaken)); });
    if (reward) ShowReward(*reward, *places[i]);
  }
}

// The amount may depend on the player's progress, so it is calculated again whenever the player has got one of the
// rewards.
void FriendsReferalPopUpView::ShowReward(const Shared::CounterReward& reward,
                                         const ReferralRewardItemUIComponent& place) {
  place.Icon->SetCounterId(reward.Counter);
  Follow(ViewModel().StepsTaken, place.Amount, [&reward, &user = ViewModel().User](std::int64_t) {
    return NumberFormatter::AsReward(Shared::AmountToShow(*reward.Amount, user));
  });
}

void FriendsReferalPopUpView::ShowProgress() {
  const std::int64_t invited = ViewModel().Invited.Value(), target = ViewModel().TargetNumber;
  Instance().ReferalValueInfo->SetText(fmt::format("{0}/{1}", invited, target));
  FillTooltip(invited, target);

  const float share = target > 0 ? static_cast<float>(invited) / static_cast<float>(target) : 0;
  _filling.ClearBindings();  // the bar may still be moving
  _filling.StartTask(FillTo(share));
}

// The tooltip shows the energy and the supplies in the last reward, and how many friends the player has invited, such
// as "2 / 5". They must invite `target` friends to get this reward.
void FriendsReferalPopUpView::FillTooltip(std::int64_t invited, std::int64_t target) {
  const std::vector<const Shared::ActionDescription*> steps = InvitationSteps(ViewModel().User);
  if (steps.empty()) return;
  const auto* const lastReward = dynamic_cast<const Shared::CompositeReward*>(steps.back()->Reward.get());
  const auto counters = lastReward ? Shared::TryGetFriendReferralCounters(*lastReward) : nullptr;
  if (!counters) return;
  Instance().TooltipInstancer->GetActiveData<RewardBigTooltipData>()->Initialize(*counters, invited, target);
}

// The bar may be destroyed in the meantime.
Awaiter<> FriendsReferalPopUpView::FillTo(float share) {
  constexpr float seconds = 0.4f;
  const Ref<Engine::Image> fill = Instance().FillImage;
  const float start = fill->FillAmount();
  for (float elapsed = 0; fill && elapsed < seconds; elapsed += Engine::Time::Delta()) {
    fill->SetFillAmount(std::lerp(start, share, elapsed / seconds));
    co_await Engine::NextFrame();
  }
  if (fill) fill->SetFillAmount(share);
}

// If the player has used a friend's link that isn't valid anymore, a popup offers to invite friends by a link of their
// own. It waits until nothing happens on the board (PathIdle).
void FriendsReferalPopUpFacade::Start() {
  Follow(_links.IsLinkOutdated, [this](bool isOutdated) {
    if (!isOutdated) return;
    constexpr int sortIndex = 20;       // popups with a smaller number are shown first
    constexpr bool overLocked = false;  // another popup may cover this one
    _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>([this](PopupTriggerEvent) { return OfferOwnLink(); },
                                                              sortIndex, PopupTriggerEvent::PathIdle, overLocked));
  });
}

Awaiter<> FriendsReferalPopUpFacade::ShowReferralPopup() {
  co_await (co_await _popup.CreatePopUp())->Activate();
  while (_viewModel.IsShown().Value()) co_await Engine::NextFrame();
}

// Called when the player has used a friend's link that isn't valid anymore.
Awaiter<> FriendsReferalPopUpFacade::OfferOwnLink() {
  _links.IsLinkOutdated.SetValue(false);
  UniversalConfirmPopupViewModel* const question = co_await _confirm.CreatePopUp();
  if (co_await UniversalConfirmPopupVariants::AskCreateReferralDeeplink(*question)) co_await _viewModel.Invite();
}

}  // namespace Zendrik::Game
