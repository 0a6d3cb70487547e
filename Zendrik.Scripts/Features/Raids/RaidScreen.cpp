#include "Zendrik.Scripts/Features/Raids/RaidScreen.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Objects/World.h"
#include "Engine/Text/Localization.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Raids/RevengePlayersSharedData.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Texts/TimeLocalization.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

const Register<AimWidgetView, UserItemView, RaidAlarmPanel, RaidScreenView> classes;
const Services<RaidScreenPresenter> services;

void RaidAlarmPanel::Clear() {
  _run.Stop();
  for (const auto& alarm : Owner().Children()) alarm->SetActive(false);
}

void RaidAlarmPanel::Play(bool all) {
  Clear();
  _run.Start(LightUp(all));
}

Awaiter<> RaidAlarmPanel::LightUp(bool all) {
  std::vector<Engine::Object*> dark;
  for (const auto& alarm : Owner().Children()) dark.push_back(alarm.get());
  co_await Engine::Seconds(StartDelay);
  do {
    const auto next = dark.begin() + Engine::Random::Range(0, static_cast<int>(dark.size()));
    (*next)->SetActive(true);
    dark.erase(next);
    co_await Engine::Seconds(Engine::Random::Range(MinDelay, MaxDelay));
  } while (all && !dark.empty());
}

void RaidScreenView::DeclareFields(Framework::Fields<RaidScreenView> fields) {
  using Self = RaidScreenView;
  MembersAfter<UIView, &Self::Target, &Self::Bet, &Self::Aims, &Self::Raiders, &Self::Alarms, &Self::Picking,
               &Self::SwitchOpponent, &Self::Opponents, &Self::Close, &Self::RevengeTab, &Self::FriendsTab,
               &Self::RevengePage, &Self::FriendsPage, &Self::RevengeItems, &Self::FriendItems, &Self::ItemTemplate,
               &Self::Search>()(fields);
}

RaidScreenPresenter::RaidScreenPresenter(Shared::IUser& user)
    : _user(user), _search(BindChild(std::make_unique<SearchPanelPresenter>())) {}

void RaidScreenPresenter::OnSetView() {
  SingletonUIPresenter::OnSetView();
  _search.SetView(View()->Search);
}

void RaidScreenPresenter::Subscribe() {
  const RaidScreenView& view = *View();
  OnClick(view.SwitchOpponent, [this] { OpenOpponents(); });
  OnClick(view.Close, [this] { HandleBackButton(); });
  OnClick(view.RevengeTab, [this] { ShowPage(false); });
  OnClick(view.FriendsTab, [this] { ShowPage(true); });
  for (std::size_t i = 0; i < view.Aims.size(); ++i) {
    OnClick(view.Aims[i]->Owner().Find<Engine::Button>(), [this, i] { _chests.at(i).Chest->Raid(); });
  }
}

void RaidScreenPresenter::Init(const TargetModel& target, std::vector<RaidChestModel> chests) {
  _chests = std::move(chests);
  const RaidScreenView& view = *View();
  view.Target->Show(target);
  view.Bet->Show(target);
  view.Alarms->Clear();
  view.Opponents->SetActive(false);
  view.SwitchOpponent->Owner().SetActive(IsTutorialComplete(_user));
  view.SwitchOpponent->SetInteractable(true);
  for (const auto& raider : view.Raiders) raider->Hide(false);
  for (const auto& aim : view.Aims) aim->Owner().SetActive(false);
  view.Picking->Owner().SetActive(true);
  DataBinding::AnimationExtension::PlayFromStart(*view.Picking, "Show");
}

void RaidScreenPresenter::ShowChests() {
  for (std::size_t i = 0; i < _chests.size(); ++i) {
    AimWidgetView& aim = *View()->Aims.at(i);
    aim.Owner().SetActive(!_chests[i].IsBroken);
    const BuilderChestInteriorPartMono& chest = *_chests[i].Chest->BuilderChestObject;
    aim.Following.SetFollower(Engine::Rectangle::Of(aim.Owner()))
        .SetTarget(chest.ChestTransform)
        .SetOffset(chest.WidgetOffset)
        .Reposition();
    if (!_chests[i].RaiderAvatar.empty()) ShowRaider(i, _chests[i].RaiderAvatar);
  }
}

Awaiter<> RaidScreenPresenter::HidePicking() {
  View()->SwitchOpponent->SetInteractable(false);
  for (const auto& raider : View()->Raiders) raider->Hide(true);
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(View()->Picking, "Hide");
  View()->Picking->Owner().SetActive(false);
}

void RaidScreenPresenter::ShowRaider(std::size_t index, const std::string& avatar) const {
  const BuilderChestInteriorPartMono& chest = *_chests.at(index).Chest->BuilderChestObject;
  View()->Raiders.at(index)->ShowOver(chest.ChestTransform, chest.WidgetRaidedOffset, avatar);
}

void RaidScreenPresenter::OpenOpponents() {
  const RaidScreenView& view = *View();
  _items.ClearBindings();
  for (const Ref<Engine::Object>& list : {view.RevengeItems, view.FriendItems}) {
    for (const auto& item : list->Children()) {
      item->SetActive(false);
      Destroy(*item);
    }
  }

  AddItem(*view.RevengeItems, 0, Engine::Localization::Translate("random_player"), "");
  std::vector<const Shared::RevengePlayerStateData*> attackers;
  for (const auto& attacker : _user.ReadOnly().RevengePlayers) attackers.push_back(&attacker);
  std::ranges::stable_sort(attackers, std::greater(), [](const auto* attacker) { return attacker->UpdatedTs.Value(); });
  for (const auto* const attacker : attackers) {
    const Shared::UserInfoData& card = attacker->UserInfo;
    const double secondsAgo =
        static_cast<double>(_user.Time().CurrentTime.Value() - attacker->UpdatedTs.Value()) / 1000;
    Engine::Text& ago = *AddItem(*view.RevengeItems, card.PublicId.Value(), card.Name.Value().value_or(""),
                                 card.Avatar.Value().value_or(""))
                             .RaidedAgo;
    ago.Owner().SetActive(secondsAgo > 0);
    ago.SetText(
        Engine::Localization::Translate("raided_you") + " " +
        Engine::Localization::Translate("time_ago", {{"TIME", ConvertSecondsToLocalizedTimeAbbreviation(secondsAgo)}}));
  }

  SearchPanelModel friends;
  for (const auto& [id, entry] : _user.ReadOnly().UserFriends.Friends) {
    const UserItemView& item =
        AddItem(*view.FriendItems, id, entry.User.Name.Value().value_or(""), entry.User.Avatar.Value().value_or(""));
    friends.SearchItemBehaviours.emplace_back(item.Owner().Find<SearchItemBehaviour>());
  }
  _search.SetModel(std::move(friends));
  ShowPage(false);
  view.Opponents->SetActive(true);
}

Awaiter<> RaidScreenPresenter::HideOpponents() {
  const Ref<Engine::Animation> list = View()->Opponents->Find<Engine::Animation>();
  // A clip of a list that is off would wait, and hide it as soon as it opens.
  if (!list->IsActiveInScene() || list->IsPlaying("Hide")) co_return;
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(list, "Hide");
  View()->Opponents->SetActive(false);
}

void RaidScreenPresenter::ShowPage(bool isFriends) const {
  View()->RevengePage->SetActive(!isFriends);
  View()->FriendsPage->SetActive(isFriends);
  View()->RevengeTab->Owner().Children().front()->SetActive(!isFriends);
  View()->FriendsTab->Owner().Children().front()->SetActive(isFriends);
}

UserItemView& RaidScreenPresenter::AddItem(Engine::Object& list, std::int64_t id, const std::string& name,
                                           const std::string& avatar) {
  UserItemView& item = *list.AddChild(View()->ItemTemplate->Clone()).Find<UserItemView>();
  item.Name->SetText(name);
  ShowAvatar(*item.Avatar, avatar, id == 0);
  _items.OnClick(item.Go, [this, id] {
    View()->Opponents->SetActive(false);
    OpponentSelected.Raise(id);
  });
  return item;
}

}  // namespace Zendrik::Game
