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

// A button over a chest that the player can pick. The button follows the chest on the screen while the camera moves.
class AimWidgetView : public Engine::Component {
 public:
  FollowingComponent Following;
  void LateUpdate() override { Following.Reposition(); }
};

// A row in the list of opponents, with a button to raid that player instead of the present target.
struct UserItemView : Engine::Component {
  Ref<Engine::Image> Avatar;
  Ref<Engine::Text> Name, RaidedAgo;
  Ref<Engine::Button> Go;

  using Self = UserItemView;
  static constexpr Members<&Self::Avatar, &Self::Name, &Self::RaidedAgo, &Self::Go> DeclareFields{};
};

// The alarm that goes off when the raider opens a chest. The children of this component's object are the sirens, which
// appear one after the other in a random order.
class RaidAlarmPanel : public Engine::Component {
 public:
  float StartDelay = 0, MinDelay = 0, MaxDelay = 0;  // seconds before the first siren, and between two sirens

  void Clear();
  void Play();  // shows all sirens
  void PlayOne();

  using Self = RaidAlarmPanel;
  static constexpr Members<&Self::StartDelay, &Self::MinDelay, &Self::MaxDelay> DeclareFields{};

 private:
  void Start(std::size_t count);
  Awaiter<> ShowSirens(std::size_t count);

  Framework::Tasks _run;
};

struct RaidScreenView : UIView {
  Ref<TargetPanelView> Target;
  Ref<AttackBetView> Bet;
  std::vector<Ref<AimWidgetView>> Aims;        // one for each chest
  std::vector<Ref<RaidedWidgetView>> Raiders;  // one for each chest: the avatar of the last player who has raided it
  Ref<RaidAlarmPanel> Alarms;
  // The parent of everything that is shown only until the player picks a chest, such as the buttons over the chests. It
  // has the clips "Show" and "Hide".
  Ref<Engine::Animation> Picking;
  Ref<Engine::Button> SwitchOpponent;
  Ref<Engine::Object> Opponents;                      // the window with the list of opponents
  Ref<Engine::Button> Close, RevengeTab, FriendsTab;  // in this window
  // What each tab shows, the list of rows in each tab, and the row that is copied for each player in these lists.
  Ref<Engine::Object> RevengePage, FriendsPage, RevengeItems, FriendItems, ItemTemplate;
  Ref<SearchPanelView> Search;

  using Self = RaidScreenView;
  static constexpr MembersAfter<UIView, &Self::Target, &Self::Bet, &Self::Aims, &Self::Raiders, &Self::Alarms,
                                &Self::Picking, &Self::SwitchOpponent, &Self::Opponents, &Self::Close,
                                &Self::RevengeTab, &Self::FriendsTab, &Self::RevengePage, &Self::FriendsPage,
                                &Self::RevengeItems, &Self::FriendItems, &Self::ItemTemplate, &Self::Search>
      DeclareFields{};
};

struct RaidChestModel {
  Ref<RaidChestInformation> Chest;
  bool IsBroken = false;
  std::string RaiderAvatar;  // the avatar of the last player who has damaged the chest; empty if nobody has
};

// The back key closes the list of opponents, but not the screen, which stays until the raid ends.
class RaidScreenPresenter : public SingletonUIPresenter<RaidScreenView> {
 public:
  explicit RaidScreenPresenter(Shared::IUser& user);

  // Raised with the public id of the player whom the player wants to raid instead, or AnybodyId for a random one.
  Framework::Event<std::int64_t> OpponentSelected;
  static constexpr std::int64_t AnybodyId = 0;

  // Call this after ShowView. The buttons over the chests stay hidden until ShowChests is called.
  void Init(const TargetModel& target, std::vector<RaidChestModel> chests);
  // Shows the buttons with which the player picks a chest.
  void ShowChests();
  void ChestSelected() { StartTask(HidePicking()); }
  // True from Init until the buttons over the chests have faded out.
  bool IsPicking() const { return View()->Picking->Owner().IsActive(); }
  void ShowRaider(std::size_t chest, const std::string& avatar) const;

  void HandleBackButton() override { StartTask(HideOpponents()); }

 private:
  enum class OpponentsTab { Revenge, Friends };

  void OnSetView() override;
  void Subscribe() override;
  Awaiter<> HidePicking();
  void OpenOpponents();
  void ClearOpponents();
  void AddAttackers();
  void ShowWhen(const UserItemView& item, std::int64_t attackTs) const;
  void AddFriends();
  UserItemView& AddItem(Engine::Object& list, std::int64_t id, const std::string& name, const std::string& avatar);
  Awaiter<> HideOpponents();
  void ShowTab(OpponentsTab tab) const;

  Shared::IUser& _user;
  SearchPanelPresenter& _search;
  std::vector<RaidChestModel> _chests;
  Bindings _opponentClicks;
};

}  // namespace Zendrik::Game
