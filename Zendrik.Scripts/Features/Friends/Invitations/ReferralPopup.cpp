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

// What the last step compares the number of invited friends with; 0 where it does not.
std::int64_t FriendsForLastStep(Shared::IUser& user) {
  const auto counts = [](const Shared::AmountPointer& amount) {
    const auto* const statistic = dynamic_cast<const Shared::StatisticAmount*>(amount.get());
    return statistic && statistic->Statistic == "invited_friends_count";
  };
  const auto* const needed = Shared::TryGet<Shared::AmountRequirement>(
      *InvitationSteps(user).back()->Requirement,
      [&](const auto& one) { return counts(one.First) || counts(one.Second); });
  return needed ? (counts(needed->First) ? needed->Second : needed->First)->GetLong(user) : 0;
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
  if (!ActiveInviteButtonField.Value()) co_return std::nullopt;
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
  // The sign-in may have run out since the account was connected.
  if (!co_await _social.LogIn()) {
    co_return Engine::Logger::LogWarning(
        "FacebookInviteAsync: Failed to generate link: SocialType.Facebook connection is not valid", "facebook");
  }
  if (const std::optional<std::string> link = co_await CreateLink()) co_await _socialSharing.ShareLink(*link);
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

  Follow(ViewModel().ActiveInviteButtonField, [&popup](bool can) { popup.InviteButton->SetInteractable(can); });
  Follow(ViewModel().FbConnectedField, [&popup](bool is) { popup.ConnectedStateGroup->SetState(is ? 1 : 0); });
  Follow(ViewModel().FacebookButtonInteractable, [&popup](bool can) {
    popup.InviteFBButton->SetInteractable(can);
    popup.ConnectButton->SetInteractable(can);
    popup.FacebookBlocked->SetActive(!can);
  });
  ShowSteps();
  Follow(ViewModel().Invited, [this](std::int64_t) { ShowProgress(); });
}

void FriendsReferalPopUpView::Activate() {
  BlurView::Activate();
  Instance().FillImage->SetFillAmount(0);
  ShowProgress();
}

void FriendsReferalPopUpView::ShowSteps() {
  Shared::IUser& user = ViewModel().User;
  const std::vector<const Shared::ActionDescription*> steps = InvitationSteps(user);
  const auto isShown = [](const Shared::CounterReward& one) {
    return one.Counter == "energy" || one.Counter == "supply";
  };
  for (std::size_t i = 0;
       auto* slot : Instance().RewardItems->FindAllInChildren<ReferralRewardItemUIComponent>(Engine::Search::All)) {
    const auto* const reward =
        i < steps.size() ? Shared::TryGet<Shared::CounterReward>(*steps[i]->Reward, isShown) : nullptr;
    slot->Owner().SetActive(reward != nullptr);
    InvitationRewardViewModel& step = _steps.emplace_back(*slot->Owner().Find<UIBindingBrain>());
    Follow(ViewModel().StepsTaken,
           [&step, i](std::int64_t taken) { step.Model().IsAwarded.SetValue(std::cmp_less(i, taken)); });
    ++i;
    if (!reward) continue;
    slot->Icon->SetCounterId(reward->Counter);
    Follow(ViewModel().StepsTaken, slot->Amount,
           [reward, &user](std::int64_t) { return NumberFormatter::AsReward(reward->Amount->GetLong(user)); });
  }
}

void FriendsReferalPopUpView::ShowProgress() {
  const std::int64_t invited = ViewModel().Invited.Value(), target = ViewModel().TargetNumber;
  Instance().ReferalValueInfo->SetText(fmt::format("{0}/{1}", invited, target));
  const auto* const last =
      dynamic_cast<const Shared::CompositeReward*>(InvitationSteps(ViewModel().User).back()->Reward.get());
  if (const auto gains = last ? Shared::TryGetFriendReferralCounters(*last) : nullptr) {
    Instance().TooltipInstancer->GetActiveData<RewardBigTooltipData>()->Initialize(*gains, invited, target);
  }
  _filling.ClearBindings();
  _filling.StartTask(FillTo(target > 0 ? static_cast<float>(invited) / static_cast<float>(target) : 0));
}

Awaiter<> FriendsReferalPopUpView::FillTo(float share) {
  constexpr float duration = 0.4f;
  const Ref<Engine::Image> fill = Instance().FillImage;
  const float start = fill->FillAmount();
  for (float elapsed = 0; fill && elapsed < duration; elapsed += Engine::Time::Delta()) {
    fill->SetFillAmount(std::lerp(start, share, elapsed / duration));
    co_await Engine::NextFrame();
  }
  if (fill) fill->SetFillAmount(share);
}

void FriendsReferalPopUpFacade::Start() {
  Follow(_links.IsLinkOutdated, [this](bool isOutdated) {
    if (!isOutdated) return;
    _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>([this](PopupTriggerEvent) { return OfferOwnLink(); }, 20,
                                                              PopupTriggerEvent::PathIdle, false));
  });
}

Awaiter<> FriendsReferalPopUpFacade::ShowReferralPopup() {
  co_await (co_await _popup.CreatePopUp())->Activate();
  while (_viewModel.IsShown().Value()) co_await Engine::NextFrame();
}

Awaiter<> FriendsReferalPopUpFacade::OfferOwnLink() {
  _links.IsLinkOutdated.SetValue(false);
  UniversalConfirmPopupViewModel* const question = co_await _confirm.CreatePopUp();
  if (co_await UniversalConfirmPopupVariants::AskCreateReferralDeeplink(*question)) co_await _viewModel.Invite();
}

}  // namespace Zendrik::Game
