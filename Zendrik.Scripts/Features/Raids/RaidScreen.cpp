#include "Zendrik.Scripts/Features/Raids/RaidScreen.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Objects/World.h"
#include "Engine/Text/Localization.h"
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

void RaidAlarmPanel::Play() {
  Start(Owner().Children().size());
}

void RaidAlarmPanel::PlayOne() {
  Start(1);
}

void RaidAlarmPanel::Start(std::size_t count) {
  Clear();
  _run.Start(ShowSirens(count));
}

// Start has hidden all sirens before.
Awaiter<> RaidAlarmPanel::ShowSirens(std::size_t count) {
  std::vector<Engine::Object*> hidden;
  for (const auto& siren : Owner().Children()) hidden.push_back(siren.get());
  co_await Engine::Seconds(StartDelay);

  for (std::size_t shown = 0; shown < count; ++shown) {
    const int next = Engine::Random::Range(0, static_cast<int>(hidden.size()));
    hidden[next]->SetActive(true);
    hidden.erase(hidden.begin() + next);
    co_await Engine::Seconds(Engine::Random::Range(MinDelay, MaxDelay));
  }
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
  OnClick(view.RevengeTab, [this] { ShowTab(OpponentsTab::Revenge); });
  OnClick(view.FriendsTab, [this] { ShowTab(OpponentsTab::Friends); });

  // An aim is a button over a chest. Raid() only raises an event, on which OutgoingRaidController carries out the raid.
  for (std::size_t i = 0; i < view.Aims.size(); ++i) {
    OnClick(view.Aims[i]->Owner().Find<Engine::Button>(), [this, i] { _chests.at(i).Chest->Raid(); });
  }
}

void RaidScreenPresenter::Init(const TargetModel& target, std::vector<RaidChestModel> chests) {
  _chests = std::move(chests);
  const RaidScreenView& view = *View();
  view.Target->Show(target);
  view.Bet->Show(target);  // the player's bet, which multiplies the loot

  // Hide what the previous raid may have left on the screen.
  view.Alarms->Clear();              // the sirens
  view.Opponents->SetActive(false);  // the list of other players whom the player can raid instead
  // Over each chest are the avatar of the last player who has raided it (Raiders), and a button to pick it (Aims).
  for (const auto& raider : view.Raiders) raider->Hide(/*useAnimation=*/false);
  for (const auto& aim : view.Aims) aim->Owner().SetActive(false);

  view.SwitchOpponent->Owner().SetActive(IsTutorialComplete(_user));
  view.SwitchOpponent->SetInteractable(true);

  // `Picking` contains everything that is shown only until the player picks a chest.
  view.Picking->Owner().SetActive(true);
  DataBinding::AnimationExtension::PlayFromStart(*view.Picking, "Show");
}

void RaidScreenPresenter::ShowChests() {
  for (std::size_t i = 0; i < _chests.size(); ++i) {
    const RaidChestModel& model = _chests[i];
    const BuilderChestInteriorPartMono& chest = *model.Chest->BuilderChestObject;

    // The aim is the button with which the player picks the chest. It follows the chest while the camera moves.
    AimWidgetView& aim = *View()->Aims.at(i);
    aim.Owner().SetActive(!model.IsBroken);
    aim.Following.SetFollower(Engine::Rectangle::Of(aim.Owner()))
        .SetTarget(chest.ChestTransform)
        .SetOffset(chest.WidgetOffset)
        .Reposition();

    const bool wasRaided = !model.RaiderAvatar.empty();
    if (wasRaided) ShowRaider(i, model.RaiderAvatar);
  }
}

// Fades out everything that is shown only until the player has picked a chest.
Awaiter<> RaidScreenPresenter::HidePicking() {
  View()->SwitchOpponent->SetInteractable(false);
  for (const auto& raider : View()->Raiders) raider->Hide(/*useAnimation=*/true);
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(View()->Picking, "Hide");
  View()->Picking->Owner().SetActive(false);
}

void RaidScreenPresenter::ShowRaider(std::size_t index, const std::string& avatar) const {
  const BuilderChestInteriorPartMono& chest = *_chests.at(index).Chest->BuilderChestObject;
  View()->Raiders.at(index)->ShowOver(chest.ChestTransform, chest.WidgetRaidedOffset, avatar);
}

// Opponents are players whom the player can raid instead of the present target.
void RaidScreenPresenter::OpenOpponents() {
  ClearOpponents();
  AddItem(*View()->RevengeItems, AnybodyId, Engine::Localization::Translate("random_player"), "");
  AddAttackers();
  AddFriends();
  ShowTab(OpponentsTab::Revenge);
  View()->Opponents->SetActive(true);
}

void RaidScreenPresenter::ClearOpponents() {
  _opponentClicks.ClearBindings();
  for (const Ref<Engine::Object>& list : {View()->RevengeItems, View()->FriendItems}) {
    for (const auto& item : list->Children()) {
      item->SetActive(false);  // because Destroy takes effect only at the end of the frame
      Destroy(*item);
    }
  }
}

void RaidScreenPresenter::AddAttackers() {
  std::vector<const Shared::RevengePlayerStateData*> attackers;
  for (const auto& attacker : _user.ReadOnly().RevengePlayers) attackers.push_back(&attacker);
  // The latest attacks come first.
  std::ranges::stable_sort(attackers, std::greater(), [](const auto* attacker) { return attacker->UpdatedTs.Value(); });

  for (const auto* const attacker : attackers) {
    const Shared::UserInfoData& player = attacker->UserInfo;
    const UserItemView& item = AddItem(*View()->RevengeItems, player.PublicId.Value(), player.Name.Value().value_or(""),
                                       player.Avatar.Value().value_or(""));
    ShowWhen(item, attacker->UpdatedTs.Value());
  }
}

void RaidScreenPresenter::ShowWhen(const UserItemView& item, std::int64_t attackTs) const {
  // The server's clock may be a little ahead, so that the attack seems to lie in the future.
  const std::int64_t millisecondsAgo = _user.Time().CurrentTime.Value() - attackTs;
  item.RaidedAgo->Owner().SetActive(millisecondsAgo > 0);

  const std::string timeAgo = ConvertSecondsToLocalizedTimeAbbreviation(static_cast<double>(millisecondsAgo) / 1000);
  item.RaidedAgo->SetText(Engine::Localization::Translate("raided_you") + " " +
                          Engine::Localization::Translate("time_ago", {{"TIME", timeAgo}}));
}

void RaidScreenPresenter::AddFriends() {
  SearchPanelModel friends;
  for (const auto& [id, entry] : _user.ReadOnly().UserFriends.Friends) {
    const UserItemView& item =
        AddItem(*View()->FriendItems, id, entry.User.Name.Value().value_or(""), entry.User.Avatar.Value().value_or(""));
    friends.SearchItemBehaviours.emplace_back(item.Owner().Find<SearchItemBehaviour>());
  }
  _search.SetModel(std::move(friends));  // lets the player search these rows for a name
}

UserItemView& RaidScreenPresenter::AddItem(Engine::Object& list, std::int64_t id, const std::string& name,
                                           const std::string& avatar) {
  UserItemView& item = *list.AddChild(View()->ItemTemplate->Clone()).Find<UserItemView>();
  item.Name->SetText(name);
  const bool useRandomAvatar = id == AnybodyId;  // this row stands for a random player
  ShowAvatar(*item.Avatar, avatar, useRandomAvatar);
  _opponentClicks.OnClick(item.Go, [this, id] {
    View()->Opponents->SetActive(false);
    OpponentSelected.Raise(id);  // OutgoingRaidController then moves the raid to that player's base
  });
  return item;
}

Awaiter<> RaidScreenPresenter::HideOpponents() {
  // A clip that is started while the list is closed would wait, and close the list as soon as it is opened again.
  const Ref<Engine::Animation> animation = View()->Opponents->Find<Engine::Animation>();
  const bool isOpen = animation->IsActiveInScene();
  if (!isOpen || animation->IsPlaying("Hide")) co_return;

  co_await DataBinding::AnimationExtension::PlayFromStartAsync(animation, "Hide");
  View()->Opponents->SetActive(false);
}

void RaidScreenPresenter::ShowTab(OpponentsTab tab) const {
  const RaidScreenView& view = *View();
  const bool isFriends = tab == OpponentsTab::Friends;
  view.RevengePage->SetActive(!isFriends);
  view.FriendsPage->SetActive(isFriends);

  // The first child of each tab's button is a mark that shows which tab is open.
  view.RevengeTab->Owner().Children().front()->SetActive(!isFriends);
  view.FriendsTab->Owner().Children().front()->SetActive(isFriends);
}

}  // namespace Zendrik::Game
