#pragma once

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Button.h"
#include "Zendrik.Scripts/Features/Base/Repair/RaidedWidget.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/RaidChests.h"
#include "Zendrik.Scripts/Features/Raids/TargetPanel.h"
#include "Zendrik.Scripts/Interface/Dialogs/SearchPanel.h"
#include "Zendrik.Scripts/Interface/Presenters/SingletonUIPresenter.h"

namespace Zendrik::Shared {
class IUser;
}

namespace Zendrik::Game {

// Over a chest that can be raided.
class AimWidgetView : public Engine::Component {
 public:
  FollowingComponent Following;
  void LateUpdate() override { Following.Reposition(); }
};

// Somebody who can be raided instead.
struct UserItemView : Engine::Component {
  Ref<Engine::Image> Avatar;
  Ref<Engine::Text> Name, RaidedAgo;
  Ref<Engine::Button> Go;

  using Self = UserItemView;
  static constexpr Members<&Self::Avatar, &Self::Name, &Self::RaidedAgo, &Self::Go> DeclareFields{};
};

// Its children light up in a random order.
class RaidAlarmPanel : public Engine::Component {
 public:
  float StartDelay = 0, MinDelay = 0, MaxDelay = 0;

  void Clear();
  void Play(bool all);

  using Self = RaidAlarmPanel;
  static constexpr Members<&Self::StartDelay, &Self::MinDelay, &Self::MaxDelay> DeclareFields{};

 private:
  Awaiter<> LightUp(bool all);

  Framework::Tasks _run;
};

struct RaidScreenView : UIView {
  Ref<TargetPanelView> Target;
  Ref<AttackBetView> Bet;
  std::vector<Ref<AimWidgetView>> Aims;  // by chest
  std::vector<Ref<RaidedWidgetView>> Raiders;
  Ref<RaidAlarmPanel> Alarms;
  Ref<Engine::Animation> Picking;  // "Show" and "Hide" what serves the choice of a chest
  Ref<Engine::Button> SwitchOpponent;
  Ref<Engine::Object> Opponents;                      // the panel
  Ref<Engine::Button> Close, RevengeTab, FriendsTab;  // a tab's first child marks it
  Ref<Engine::Object> RevengePage, FriendsPage, RevengeItems, FriendItems, ItemTemplate;
  Ref<SearchPanelView> Search;

  static void DeclareFields(Framework::Fields<RaidScreenView> fields);
};

struct RaidChestModel {
  Ref<RaidChestInformation> Chest;
  bool IsBroken = false;
  std::string RaiderAvatar;  // of the last one, if any
};

// Lies over the raided base. Nothing but the end of the raid closes it.
class RaidScreenPresenter : public SingletonUIPresenter<RaidScreenView> {
 public:
  explicit RaidScreenPresenter(Shared::IUser& user);

  // By public id; 0 for anybody.
  Framework::Event<std::int64_t> OpponentSelected;

  // Once it is shown. The chests are still to come.
  void Init(const TargetModel& target, std::vector<RaidChestModel> chests);
  void ShowChests();
  void ChestSelected() { StartTask(HidePicking()); }
  // Until what serves the choice has faded.
  bool IsPicking() const { return View()->Picking->Owner().IsActive(); }
  void ShowRaider(std::size_t chest, const std::string& avatar) const;

  void HandleBackButton() override { StartTask(HideOpponents()); }

 private:
  void OnSetView() override;
  void Subscribe() override;
  Awaiter<> HidePicking();
  void OpenOpponents();
  Awaiter<> HideOpponents();
  void ShowPage(bool isFriends) const;
  UserItemView& AddItem(Engine::Object& list, std::int64_t id, const std::string& name, const std::string& avatar);

  Shared::IUser& _user;
  SearchPanelPresenter& _search;
  std::vector<RaidChestModel> _chests;
  Bindings _items;
};

}  // namespace Zendrik::Game
