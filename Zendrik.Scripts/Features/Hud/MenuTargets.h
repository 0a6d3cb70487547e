#pragma once

#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

// How a feature joins the board's menu and bottom panel, which know none of its screens. The session builds every
// target that is in a Services<>; it needs no row.
//
//   struct FriendsMenuTarget : MenuTarget {
//     explicit FriendsMenuTarget(FriendsScreenViewModel& screen) : MenuTarget(MenuPanelState::Friends), _screen(screen)
//     {
//       CoverWhile(screen.IsShown());
//     }
//     void Open(Completion shown) override { _screen.Show(std::move(shown)); }
namespace Zendrik::Game {

class MoreNotifyAggregator;
class NotifyViewModelWithCollector;

// The last has its button on the bottom panel itself.
enum class MenuPanelState { Profile, CollectionItems, Progress, Friends, Settings, Shop, CollectionCards, Quests };

class MenuTarget : public virtual Service, protected Bindings {
 public:
  explicit MenuTarget(MenuPanelState entry) : Entry(entry) {}

  // The menu closes once the window is shown; under profile and settings it stays.
  virtual void Open(Completion shown) = 0;
  // That of its entry in the menu, where it has one.
  virtual std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator);

  const MenuPanelState Entry;
  // A window that fills the screen raises these, however it was opened: the bottom panel goes, and comes back.
  Framework::Event<> Covering, Uncovered;

 protected:
  void CoverWhile(const Tools::Property<bool>& isShown);
};

// What the board and the features need of the menu.
struct IMenuPanel {
  virtual ~IMenuPanel() = default;
  // Without bringing the bottom panel back.
  virtual void Dismiss() = 0;
  virtual void SetLayer(const std::string& name) = 0;
};

}  // namespace Zendrik::Game
