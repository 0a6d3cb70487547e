#pragma once

#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

// How a feature joins the board's menu and bottom panel, which know none of its screens. The session builds every
// target that is in a Services<>; it needs no row.
//
//   struct FriendsMenuTarget : MenuTarget {
//     explicit FriendsMenuTarget(FriendsScreenViewModel& screen) : MenuTarget("Friends"), _screen(screen) {
//       CoverWhile(screen.IsShown());
//     }
//     void Open(Completion closeMenu) override { _screen.Show(std::move(closeMenu)); }
//
// A button of Content/Menu/Menu.set.json leads there: "MenuTargetButton": { "Target": "Friends" }. A "NotifyBadge" on
// it shows the target's badge.
namespace Zendrik::Game {

class MoreNotifyAggregator;
class NotifyViewModelWithCollector;

class MenuTarget : public virtual Service, protected Bindings {
 public:
  explicit MenuTarget(std::string name) : Name(std::move(name)) {}

  // Has the menu closed as soon as the window covers it. A window that opens over the menu leaves that out.
  virtual void Open(Completion closeMenu) = 0;
  virtual std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator);
  // To the analytics, which otherwise hear of it by the target's name.
  virtual bool ReportsItself() const { return false; }

  const std::string Name;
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
